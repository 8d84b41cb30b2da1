#pragma once

#include "ui/binding/ITieInReceiver.h"
#include "ui/rewards/MLDisplay.h"

#include <map>

// Spreads one expression over several displays, its trays: those of the highest priority first, and each as far as it
// has room. Equal things add up, and each filling starts afresh.
//
//     <MLDisplayFiller>
//         <_trays><FillTray display="#main" _maxTokens="1" _priority="1"/><FillTray display="#extras"/></_trays>
//     </MLDisplayFiller>
class MLDisplayFiller : public MLDisplayBase, public ITieInReceiver {
    REGISTERED;

public:
    enum class FillMode {
        WaterFall, // token by token; trays of one priority take turns
        First,     // all into the first tray that has room for it; the others are hidden
    };

    struct FillTray : engine::Registered {
        REGISTERED;

        int count() const { return int(_payout->tokens().size()); }
        bool hasRoomFor(int tokens) const { return _maxTokens == -1 || count() + tokens <= _maxTokens; }
        bool isAtPreferred() const { return count() == _preferredTokens; }

        int _maxTokens = -1;       // no limit
        int _preferredTokens = -1; // with so many it waits until the others of its priority have theirs
        int _priority = 0;
        engine::Ref<MLDisplay> display;
        MarrowenML::ML _payout;
    };

    void fillDisplay(const MarrowenML::ML &ml) override;
    void process(const engine::Value &data) override { fillDisplay(expressionOf(data)); }

private:
    using Group = std::vector<FillTray *>;

    void startAfresh();
    FillTray &trayFor(int tokens);
    FillTray *nextInTurn(const Group &group);

    FillMode _fillMode = FillMode::WaterFall;
    std::vector<FillTray> _trays;

    std::map<int, Group> _priorityGroups;
    std::vector<int> _listPriorities; // the highest first
    std::size_t _currentPriorityIndex = 0;
    std::size_t _priorityGroupIndex = 0; // where the next search in that group starts
};
