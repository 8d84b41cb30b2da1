#pragma once

// The player's scores in the leaderboards of the phone's games service.
// Stand-in: it submits nothing.
class PublishingLeaderboards {
public:
    static void Submit() {}
};
