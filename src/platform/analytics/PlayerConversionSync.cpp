#include "platform/analytics/PlayerConversionSync.h"

#include "core/contexts/Game.h"
#include "core/reporting/MarketingEvents.h"
#include "data/markup/MarrowenMLNode.h"
#include "data/player/User.h"
#include "data/rows/MarrowenRow.h"
#include "data/rows/MarrowenRowSet.h"
#include "data/tables/TypeSelect.h"
#include "data/tables/TypeTable.h"
#include "engine/base/Static.h"
#include "engine/object/Register.h"
#include "server/commands/catalogue/EventCommands.h"
#include "social/lobby/MainQueue.h"

#include <list>

using namespace engine;

namespace {

// Watches one conversion. It lives as long as the process, so its callbacks belong to nobody.
class PlayerConversion {
public:
    explicit PlayerConversion(std::shared_ptr<TypeRow> type)
        : _type(std::move(type)), _row(_me->getRowSet("player_conversions")->getOrCreate({_type->id()})) {
        if (isUsedUp())
            return;
        _ml = _row->getMML("req_ml", _row->getInt("conversion_count"));
        _ml->activateEvents(0);
        _watching = _ml->onProgress.add(nobody, [this](const auto &) { check(); });
        check();
    }

private:
    bool isUsedUp() const {
        const int most = _type->getInt("max_conversions");
        return most != -1 && _row->getInt("conversion_count") >= most;
    }

    void check() {
        if (isUsedUp())
            stop();
        else if (_ml->canAfford())
            claim();
    }

    void claim() {
        if (std::exchange(_processing, true))
            return;
        ServerBase::PlayerConversionClaim(_type->id(), [this](const ServerRequest::Ref &answer) {
            _processing = false;
            if (!answer->succeeded())
                return;
            stop();
            Helpers::AttributionEventOf(*_type);
        });
    }

    void stop() {
        _watching.end();
        _ml->dispose();
    }

    std::shared_ptr<User> _me = Game::Me(); // keeps the row alive when somebody else signs in
    std::shared_ptr<TypeRow> _type;
    std::shared_ptr<MarrowenRow> _row;
    MarrowenML::Node _ml;
    Subscription _watching;
    bool _processing = false; // a claim is on its way
};

Static<bool> Active;
Static<std::list<PlayerConversion>> conversions;

// Active only from here on: a lobby that is left before its pop-ups end leaves the work to the next.
void setUp() {
    const auto types = TypeSelect::Select("player_conversions");
    if (!std::exchange(*Active, true) && types)
        for (const auto &type : types->rows())
            conversions->emplace_back(type);
}

} // namespace

REGISTER(PlayerConversionSync, Component) {}

void PlayerConversionSync::created() {
    if (const auto queue = object().component<MainQueue>())
        queue->whenCompleted(this, setUp);
    else
        setUp();
}
