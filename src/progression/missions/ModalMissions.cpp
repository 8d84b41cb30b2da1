/*
 * Opens the board of daily missions and keeps it current while it is open. One ticking timer
 * rewrites the time left each second, while the tray is rebuilt from the player's mission rows:
 * once shortly after opening, and again when the mission groups change. Both paths read the live
 * rows and the server's clock, so the dialog itself holds no copy of a mission.
 */
#include "progression/missions/ModalMissions.h"

#include "core/contexts/Game.h"
#include "core/time/ServerTime.h"
#include "core/time/TickingTimer.h"
#include "core/values/Formatting.h"
#include "data/markup/MarrowenMLNode.h"
#include "data/player/User.h"
#include "engine/object/Register.h"
#include "engine/object/Waiting.h"
#include "engine/text/Text.h"
#include "progression/missions/MissionSync.h"
#include "ui/lists/MonoTray.h"

using namespace engine;

REGISTER(ModalMissions, StackableModal) {
    field("_timeLeftText", &ModalMissions::_timeLeftText).required();
    field("_tray", &ModalMissions::_tray).required();
    method("Make", &ModalMissions::Make);
}

Ref<ModalMissions> ModalMissions::Make() {
    const auto modal = open<ModalMissions>("modal/modalMissions");
    Game::Me()->getLobby(); // refreshes the player's lobby style
    TickingTimer::Make(modal.get(), 1, [modal] { modal->tick(); });
    // Sets the text at once, so that it needn't wait for the timer's first tick.
    modal->tick();
    // The wall has the first frames to itself; then the notices come, one a frame.
    modal->_tray->setFilling(true);
    after(0.04f, modal.get(), [modal] { modal->populateTray(); });
    // A new day's missions may come while the board is open.
    (*Game::Me())["mission_groups"]->OnFrameAfterChange.listen(modal.get(), [modal] { modal->populateTray(); });
    return modal;
}

void ModalMissions::tick() {
    _timeLeftText->setText(Helpers::TimeToHuman(ServerTime::TimeToEndOfDay(), 2, true));
}

// The lowest number comes first: 0 for a mission whose "requires" is met, 1 for one still under
// way, 2 for one already claimed. The claim is looked at first, because a claimed mission may
// still meet its condition and would otherwise land at 0.
static int placeOnBoard(const std::shared_ptr<MarrowenRow> &mission) {
    if (mission->getInt("claimed") == 1)
        return 2;
    return mission->type()->getMML("requires")->canAfford() ? 0 : 1;
}

void ModalMissions::populateTray() {
    auto missions =
        (*Game::Me())["missions"]->where("active", "=", 1)->where("group", "=", MissionSync::DailyGroup)->rows();
    // A row whose type isn't in the tables must go before the sorting, since placeOnBoard reads
    // the type without a check.
    std::erase_if(missions, [](const auto &mission) { return !mission->type(); });
    // The sort is stable: missions with the same place keep the order of the rows from one refill
    // to the next.
    std::ranges::stable_sort(missions, {}, placeOnBoard);
    _tray->clear();
    _tray->fillWith(MonoTray::DataSources(missions.begin(), missions.end()));
}
