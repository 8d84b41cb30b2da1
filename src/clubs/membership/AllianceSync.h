#pragma once

#include "engine/object/Component.h"

#include <functional>
#include <memory>
#include <vector>

class Alliance;
class ServerRequest;

// Keeps the player's club in order, and its rows fresh, and tells a player who was sent away, if need be after the game
// in which that happened. A service of the context:
// `Game::Context<AllianceSync>()`.
class AllianceSync : public engine::Component {
    REGISTERED;

public:
    using Answered = std::function<void(const std::shared_ptr<ServerRequest> &)>;

    // The player's own wish. A refusal is told in a message box.
    static void LeaveClub();

    std::shared_ptr<Alliance> myAlliance() const; // null without a club

    // Asks the server, one after the other, for whatever is due: to send idle members away, to demote them, to fill
    // ranks that are short of members, to promote by time. The callback runs at the end, whatever the answers were.
    void maintain(std::function<void()> callback = nullptr);
    // Calls back with an answer to `AllianceSync`: at once when the last one is still fresh.
    void getSyncRequest(Answered callback);

private:
    void started() override;
    void meUpdated();
    void maintainFrom(std::size_t first, std::function<void()> callback);

    // The steps of the maintenance. Each sends its command if something is due, and says whether it did.
    static bool autoKick(const Alliance &club, const Answered &answered);
    static bool autoDemote(const Alliance &club, const Answered &answered);
    static bool autoPromote(const Alliance &club, const Answered &answered);
    static bool timedAutoPromote(const Alliance &club, const Answered &answered);

    void fireSync();
    void afterSync(const std::shared_ptr<ServerRequest> &request);

    std::shared_ptr<ServerRequest> _req;
    int lastRequestTime = 0;
    std::vector<Answered> _callbacks; // of all who wait for the one request that is under way
};
