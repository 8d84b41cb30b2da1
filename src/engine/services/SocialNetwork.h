#pragma once

#include "engine/services/Service.h"
#include "engine/value/ValueMap.h"

#include <map>
#include <string>
#include <vector>

namespace engine {

// The social network where players find their friends.
class SocialNetwork {
public:
    using Done = std::function<void()>;
    enum class Outcome { Sent, Cancelled, Failed };

    virtual ~SocialNetwork() = default;

    // Comes before everything else, once a process.
    virtual void start(Owner owner, Done done) { answerLater(std::move(owner), std::move(done)); }

    virtual bool isLoggedIn() const { return loggedIn; }
    virtual std::string userId() const { return loggedIn ? id : ""; }
    virtual std::string accessToken() const { return loggedIn ? token : ""; }
    virtual std::vector<std::string> permissions() const { return granted; }
    // Shows the network's own dialog. Whether the player went along is seen by `isLoggedIn` and `permissions`.
    virtual void logIn(const std::vector<std::string> &wanted, Owner owner, Done done) {
        loggedIn = loggedIn || allows;
        if (allows)
            granted.insert(granted.end(), wanted.begin(), wanted.end());
        answerLater(std::move(owner), std::move(done));
    }
    virtual void logOut() { loggedIn = false; }

    // One call to the network's data, such as "GET" "/me/friends?limit=500".
    virtual void call(const std::string &, const std::string &path, Owner owner, std::function<void(ValueMap)> answer) {
        answerLater(std::move(owner), std::move(answer), answers[path]);
    }
    // Asks friends to come, in one dialog: with a message, the friends' ids, data for their game, and a title.
    virtual void request(const std::string &, const std::vector<std::string> &friends, const std::string &,
                         const std::string &, Owner owner, std::function<void(Outcome)> ended) {
        if (allows)
            requested.insert(requested.end(), friends.begin(), friends.end());
        answerLater(std::move(owner), std::move(ended), allows ? Outcome::Sent : Outcome::Cancelled);
    }
    // Posts a link with its name on the player's own feed.
    virtual void share(const std::string &address, const std::string &, Owner owner, Done done) {
        shared.push_back(address);
        answerLater(std::move(owner), std::move(done));
    }

    virtual void logEvent(const std::string &name, double, const ValueMap &) { events.push_back(name); }
    virtual void logPurchase(double, const std::string &, const ValueMap &) { events.push_back("purchase"); }
    virtual void allowAdvertiserTracking(bool) {}

    // The address that opened the game, and the one that led to its installation; often empty.
    virtual void appLink(Owner owner, std::function<void(std::string)> answer) {
        answerLater(std::move(owner), std::move(answer), link);
    }
    virtual void deferredAppLink(Owner owner, std::function<void(std::string)> answer) {
        answerLater(std::move(owner), std::move(answer), deferredLink);
    }

    // The stand-in's answers.
    bool allows = false; // whether the player goes along with every dialog
    bool loggedIn = false;
    std::string id = "1000";
    std::string token = "token";
    std::vector<std::string> granted;
    std::map<std::string, ValueMap> answers; // by path
    std::string link;
    std::string deferredLink;
    // What it was asked.
    std::vector<std::string> requested, shared, events;
};

} // namespace engine
