#pragma once

#include "ui/modals/StackableModal.h"

class ListLoader;
class MonoTray;
class TierStanding;

namespace engine {
class Button;
class ScrollView;
class Text;
} // namespace engine

// The daily tournament's screen: the player's tier, rank and way to the next tier, beside the leaders of today or of
// an earlier day. When the tournament ends it goes on to the next. The top bar and the lobby push it.
class ModalTournamentInfo : public StackableModal {
    REGISTERED;

public:
    static engine::Ref<ModalTournamentInfo> Make();

    void tapPrizes();
    // Shows the leaders of the tournament that lies so many further back; a negative number leads towards today.
    void tapWeekChange(int increment);

    void toBackground() override;
    void toTop() override;

private:
    struct StateLoading;
    struct StateActive;
    struct StateBackground : MonoState {};
    struct ParentStateNextTierContainer : MonoState {};
    struct StateNotMaxTier : ParentStateNextTierContainer {};
    struct StateMaxTier : ParentStateNextTierContainer {};

    void loadToday();
    ListLoader &leaderList() const;
    // The answer is dropped once that state was left.
    void askForLeaders(MonoState &asker, std::function<void(const engine::Value &)> gotLeaders);
    void showLeaders(const engine::Value &answer);
    void showHistory(const engine::Value &answer);
    TieInDataSource describe(const TierStanding &standing);

    engine::Ref<MonoStateMachine> _nextTierContainer;
    engine::Ref<engine::Text> _tournamentTimeLeft;
    engine::Ref<MonoTray> _leaderGrid; // with a `ListLoader` beside it
    Object _tierIcon;
    int _tounryOffset = 0; // how many tournaments back the leaders are from
    engine::Ref<engine::Button> _buttonLeft;
    engine::Ref<engine::Button> _buttonRight;
    engine::Ref<engine::Text> _currentText;
    engine::Ref<engine::ScrollView> _leaderTray;
};
