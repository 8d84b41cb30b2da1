#pragma once

#include "engine/object/Component.h"

#include <map>
#include <optional>

class MarrowenRow;
class ServerRequest;
class TickingTimer;

// Keeps the player's missions fresh, and counts for each group those that are done and wait to be claimed. It asks the
// server for new ones whenever a group's "sync_interval" has passed. The lobby's context carries one; others don't:
//
//     if (const auto missions = Game::Context<MissionSync>())
//         show(missions->claimableCount(MissionSync::DailyGroup));
class MissionSync : public engine::Component {
    REGISTERED;

public:
    using Row = std::shared_ptr<MarrowenRow>;
    using Request = std::shared_ptr<ServerRequest>;

    static constexpr int DailyGroup = 1; // of "mission_groups"

    // Asks the server if a group is due; otherwise the callback, which may be null, runs at once without a request.
    void missionUpdate(std::function<void(const Request &)> callback);
    void autoMissionUpdate() { missionUpdate(nullptr); }

    int claimableCount(int groupId) const;
    int claimableCounts(const std::vector<int> &groups) const;
    int activeMissionCount() const; // live and not claimed

    // The daily rollover, in seconds.
    int resetOffset();  // after midnight UTC
    int lastRollover(); // by the server's clock
    int timeToReset();  // never 0

    engine::Event<int> onActiveMissionCountChange;    // with the number of watched missions
    engine::Event<int> onClaimableMissionCountChange; // with the group's id
    engine::Event<Request> onAfterMissionSync;
    engine::Event<Row> onMissionComplete; // only in groups with "progress_toast"
    engine::Event<Row> onMissionAdded;    // not for those that were there at the start

    void started() override;
    void destroyed() override;

private:
    class MissionListener;

    void afterSyncRequest();
    bool watch(const Row &row);
    void missionAdded(const Row &row);
    void noLongerCandidate(MissionListener &listener);
    void becameClaimable(int groupId);
    void becomeNotClaimable(int groupId);
    void missionComplete(const Row &row) { onMissionComplete.raise(row); }

    std::map<int, int> _claimable;                              // by group
    std::map<int, std::shared_ptr<MissionListener>> _listeners; // by mission
    std::shared_ptr<TickingTimer> _timer;
    std::optional<int> _resetOffset;
};
