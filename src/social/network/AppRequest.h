#pragma once

#include <functional>
#include <string>
#include <vector>

// A request to friends on the social network: an invitation, or a gift. The network's dialog takes fifty recipients at
// a time, so the player may see several. The sending belongs to no screen, and goes on when the caller's has closed.
struct AppRequest {
    using Ids = std::vector<std::string>;

    // A chunk that fails is passed over; one that the player cancels ends the run.
    void sendTo(Ids recipients, int sentBefore = 0) const;

    std::string message;
    std::string data; // for the recipient's game
    std::string title;
    std::function<void(const Ids &)> onChunkSent;
    std::function<void()> onChunkFailed;
    std::function<void(int sent)> onEnd; // at once without recipients
};
