/*
 * One walk serves the whole process, however often the component starts. It picks the row after
 * the player's stored count, watches that row's condition, and reports the row once the condition
 * holds. A successful answer leads back to picking the next row; a refusal starts a pause in which
 * nothing is sent.
 */
#include "platform/analytics/PlayerMilestonesSync.h"

#include "core/contexts/Game.h"
#include "core/reporting/MarketingEvents.h"
#include "data/markup/MarrowenMLNode.h"
#include "data/player/User.h"
#include "data/rows/MarrowenRow.h"
#include "data/tables/TypeSelect.h"
#include "engine/base/Static.h"
#include "engine/object/Register.h"
#include "engine/services/Service.h"
#include "engine/services/SocialNetwork.h"
#include "server/commands/catalogue/EventCommands.h"
#include "server/commands/catalogue/SessionCommands.h"

using namespace engine;

namespace {

constexpr float secondsAfterRefusal = 10;

// It lives as long as the process, so its callbacks belong to nobody.
class Walk {
public:
    void begin() {
        if (std::exchange(_active, true))
            return;
        // Fresh player data can carry another count, so the row is chosen anew whenever it
        // arrives.
        ServerBase::OnAfterGetMe().listen(nobody, [this] { watchNext(); });
        watchNext();
    }

private:
    void watchNext() {
        // The old subscription ends before its node is disposed of, so no progress reaches the
        // callback while `_ml` is being replaced.
        _watching.end();
        if (_ml)
            _ml->dispose();
        // With a stored count of 4 this asks for row 5. If there is none, the walk rests until the
        // player's data comes again.
        _next = TypeSelect::Select("player_milestones", Game::Me()->personal()->getInt("player_milestone") + 1);
        _ml = _next ? _next->getMML("ml") : nullptr;
        if (!_ml)
            return;
        if (_ml->canAfford())
            return submit();
        _ml->activateEvents(0);
        _watching = _ml->onProgress.add(nobody, [this](const auto &) {
            if (_ml->canAfford())
                submit();
        });
    }

    void submit() {
        // The order matters: during the pause `_submitting` is left untouched. Were it set first,
        // no answer would follow to clear it.
        if (_cooldown || std::exchange(_submitting, true))
            return;
        Service<SocialNetwork>::get().logEvent(_next->getString("name"), 0, {});
        Helpers::AttributionEventOf(*_next);
        ServerBase::PlayerMilestone([this](const ServerRequest::Ref &answer) {
            _submitting = false;
            if (answer->succeeded())
                return watchNext();
            _cooldown = true;
            // The end of the pause sends nothing by itself; the next progress or the next player
            // data does.
            Game::DelayedCallback([this] { _cooldown = false; }, secondsAfterRefusal);
        });
    }

    std::shared_ptr<TypeRow> _next; // null after the last, and at a gap in the ids
    MarrowenML::Node _ml;
    Subscription _watching;
    bool _active = false;
    bool _submitting = false;
    bool _cooldown = false;
};

Static<Walk> walk;

} // namespace

REGISTER(PlayerMilestonesSync, Component) {}

void PlayerMilestonesSync::started() {
    walk->begin();
}
