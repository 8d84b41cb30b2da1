/*
 * Asks the server for missions when a group is due, and counts the claimable ones by group. After
 * the first update `afterSyncRequest` starts the periodic check and gives each open mission a
 * `MissionListener`. A listener reports when its goal becomes met or unmet, which changes
 * `_claimable` and raises the event that displays follow. When the mission is claimed, closed or
 * deleted, its listener takes itself out again.
 */
#include "progression/missions/MissionSync.h"

#include "core/config/Settings.h"
#include "core/contexts/Game.h"
#include "core/time/ServerTime.h"
#include "core/time/TickingTimer.h"
#include "data/markup/MarrowenMLNode.h"
#include "data/player/User.h"
#include "data/tables/TypeSelect.h"
#include "engine/object/Register.h"
#include "server/commands/catalogue/EventCommands.h"

using namespace engine;

namespace {

constexpr float secondsBetweenChecks = 30;
constexpr int secondsOfDay = 86400;

Static<bool> firstInit([] { return true; });

bool isOpen(const MissionSync::Row &mission) {
    return mission->getInt("active") == 1 && mission->getInt("claimed") == 0;
}

// Also after a reset in the future: the server inside the game has the device's clock, which may have been wrong.
bool isDue(const std::shared_ptr<TypeRow> &group) {
    const auto own = (*Game::Me())["mission_groups"]->getOrCreate({group->id()});
    const int sinceReset = ServerTime::Now() - own->getInt("last_reset_time");
    // With an interval of 3600, a reset 3600 seconds ago isn't due yet, and one 3601 seconds ago
    // is.
    return sinceReset < 0 || sinceReset > group->getInt64("sync_interval");
}

} // namespace

// Watches the goal of one mission, for as long as that is live and not claimed.
class MissionSync::MissionListener final : public Expiring, public std::enable_shared_from_this<MissionListener> {
public:
    MissionListener(MissionSync &sync, Row row)
        : _sync(&sync), _row(std::move(row)), _groupId(_row->type()->getInt("group")) {}

    int missionId() const { return _row->getInt("type"); }
    bool expired() const override { return !_sync; }

    void start() {
        _row->onUpdate.listen(this, [this](const Row &) { onUpdate(); });
        _row->onBeforeDelete.listen(this, [this](const Row &) { leave(); });
        // The answer that brought the mission may still bring the rows that its goal counts from.
        Game::WaitOneFrame([this, owner = Owner(this)] {
            // The mission may have left within that frame; its goal is then not opened.
            if (const auto held = owner.hold(); owner.exists())
                progressListeners();
        });
    }

    void dispose() {
        // Still null if the mission leaves before its first frame has passed.
        if (_ml)
            _ml->dispose();
        // The flag is cleared as it is read, so a second call doesn't lower the group's count
        // again.
        if (std::exchange(claimable, false))
            _sync->becomeNotClaimable(_groupId);
    }

    bool claimable = false; // the goal is met, and counted

private:
    void progressListeners() {
        _ml = _row->type()->getMML("requires");
        _ml->onProgress.listen(this, [this](const auto &) { mlProgress(); });
        _ml->activateEvents(0);
        // Catches a goal that was met from the start. If `activateEvents` has already reported it,
        // this call changes nothing.
        mlProgress();
    }

    void mlProgress() {
        // Lets through changes between met and unmet alone, which keeps the count right: for a
        // goal of 10, going from 9 to 10 adds one, 11 adds nothing, and falling back to 9 takes
        // one off.
        if (_ml->canAfford() == claimable)
            return;
        claimable = !claimable;
        if (!claimable)
            return _sync->becomeNotClaimable(_groupId);
        // The count is raised first, so whoever hears of the completed mission already reads the
        // new number.
        _sync->becameClaimable(_groupId);
        if (const auto group = TypeSelect::Select("mission_groups", _groupId);
            group && group->getInt("progress_toast") == 1)
            _sync->missionComplete(_row);
    }

    void onUpdate() {
        if (!isOpen(_row))
            leave();
    }

    // Erases the listener from the map, which may destroy it, so callers must not touch its
    // members afterwards.
    void leave() { _sync->noLongerCandidate(*this); }

    Ref<MissionSync> _sync;
    Row _row;
    int _groupId;
    MarrowenML::ML _ml;
};

REGISTER(MissionSync, Component) {}

void MissionSync::started() {
    // The flag is shared by all instances and is used up even if the setting is off, so a later
    // `MissionSync` doesn't ask for the cleanup again.
    if (std::exchange(*firstInit, false) && Helpers::settingBool("mission_cleanup"))
        ServerBase::MissionCleanUp(nullptr);
    missionUpdate([this](const Request &) { afterSyncRequest(); });
}

void MissionSync::destroyed() {
    if (_timer)
        _timer->dispose();
    for (const auto &[id, listener] : std::exchange(_listeners, {})) {
        // Cleared first so that `dispose` doesn't lower counts and raise events on a component
        // that is going away.
        listener->claimable = false;
        listener->dispose();
    }
}

void MissionSync::missionUpdate(std::function<void(const Request &)> callback) {
    // One due group is enough for a request, and a single request serves them all.
    if (const auto groups = TypeSelect::Select("mission_groups"); groups && std::ranges::any_of(*groups, isDue))
        ServerBase::MissionSync({this, [sync = Ref(this), callback](const Request &request) {
                                     // The callback runs before the event, and the component is
                                     // tested after it, since it may be gone by then.
                                     if (callback)
                                         callback(request);
                                     if (sync)
                                         sync->onAfterMissionSync.raise(request);
                                 }});
    else if (callback)
        callback(nullptr);
}

// --- Watching ---

void MissionSync::afterSyncRequest() {
    _timer = TickingTimer::Make(this, secondsBetweenChecks, [this] { autoMissionUpdate(); });
    const auto missions = (*Game::Me())["missions"];
    missions->onAdd.listen(this, [this](const Row &row) { missionAdded(row); });
    // Updates count as well, because a row can become open after it was added; `watch` passes over
    // those that already have a listener.
    missions->onUpdate.listen(this, [this](const Row &row) { missionAdded(row); });
    for (const Row &row : *missions)
        watch(row);
    // Raised once with the total, not for each mission found at the start.
    if (!_listeners.empty())
        onActiveMissionCountChange.raise(int(_listeners.size()));
}

// False for a mission that needs no new listener.
bool MissionSync::watch(const Row &row) {
    const int id = row->getInt("type");
    // A row whose mission is no longer in the table is skipped, as the listener reads its group
    // and goal from there.
    if (!isOpen(row) || _listeners.contains(id) || !TypeSelect::Select("missions", id))
        return false;
    (_listeners[id] = std::make_shared<MissionListener>(*this, row))->start();
    return true;
}

void MissionSync::missionAdded(const Row &row) {
    if (!watch(row))
        return;
    onActiveMissionCountChange.raise(int(_listeners.size()));
    onMissionAdded.raise(row);
}

void MissionSync::noLongerCandidate(MissionListener &listener) {
    // Disposing comes first, while the listener still exists, and takes a claimable mission out of
    // its group's count. After the erase the reference may be dead, so the last line uses the map
    // alone.
    listener.dispose();
    _listeners.erase(listener.missionId());
    onActiveMissionCountChange.raise(int(_listeners.size()));
}

void MissionSync::becameClaimable(int groupId) {
    ++_claimable[groupId];
    onClaimableMissionCountChange.raise(groupId);
}

void MissionSync::becomeNotClaimable(int groupId) {
    --_claimable[groupId];
    onClaimableMissionCountChange.raise(groupId);
}

// --- Queries ---

int MissionSync::claimableCount(int groupId) const {
    // Looks the group up without adding an entry; an unknown group counts as 0.
    const auto found = _claimable.find(groupId);
    return found == _claimable.end() ? 0 : found->second;
}

int MissionSync::claimableCounts(const std::vector<int> &groups) const {
    int sum = 0;
    for (const int group : groups)
        sum += claimableCount(group);
    return sum;
}

int MissionSync::activeMissionCount() const {
    // Counts the rows themselves, so it can exceed the number of listeners when a row's mission is
    // missing from the table.
    return int(std::ranges::count_if((*Game::Me())["missions"]->rows(), isOpen));
}

int MissionSync::resetOffset() {
    // Read from the settings at the first call and kept from then on.
    if (!_resetOffset)
        _resetOffset = Helpers::settingInt("daily_mission_reset_offset");
    return *_resetOffset;
}

int MissionSync::lastRollover() {
    const int today = ServerTime::getDay() * secondsOfDay + resetOffset();
    // With an offset of 36000 the rollover is at 10:00. At 09:00 today's still lies ahead, so
    // yesterday's is returned; from 10:00 on it is today's.
    return today > ServerTime::Now() ? today - secondsOfDay : today;
}

int MissionSync::timeToReset() {
    // In the same example 09:00 gives 3600, and 10:00 exactly gives a whole day, 86400.
    return lastRollover() - ServerTime::Now() + secondsOfDay;
}
