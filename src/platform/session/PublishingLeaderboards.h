#pragma once

// The player's scores in the leaderboards of the phone's games service.
class PublishingLeaderboards {
public:
    static void Submit() {}
};
