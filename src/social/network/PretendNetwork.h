#pragma once

#include "engine/services/SocialNetwork.h"
#include "engine/value/ValueList.h"

// A social network that lives on this device, for a desktop and the stage. The player's friends there are the
// neighbours of the table "network_friends"; some of them answer a request with the same. Requests and permissions last
// from one start to the next. Nothing leaves the device, and the friends' pictures come from it too.
class PretendNetwork : public engine::SocialNetwork {
public:
    PretendNetwork();

    void logIn(const std::vector<std::string> &wanted, engine::Owner owner, Done done) override;
    void call(const std::string &method, const std::string &path, engine::Owner owner,
              std::function<void(engine::ValueMap)> answer) override;
    void request(const std::string &message, const std::vector<std::string> &friends, const std::string &data,
                 const std::string &title, engine::Owner owner, std::function<void(Outcome)> ended) override;

    // A request of that friend reaches the player, after so many seconds.
    static void Deliver(int friendId, const std::string &data, double delay = 0);

private:
    engine::ValueMap read(const std::string &path) const;
    engine::ValueList visibleFriends() const;
};
