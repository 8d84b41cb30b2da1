#pragma once

// The player's scores in the leaderboards of the phone's games service. The table "leaderboards" names them, and says
// what each measures.
class PublishingLeaderboards {
public:
    // Once a process; nobody waits for the service's answers.
    static void Submit();
};
