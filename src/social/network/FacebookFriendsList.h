#pragma once

#include "engine/value/ValueMap.h"

#include <functional>
#include <string>
#include <vector>

// The player's friends on the social network. Constructing one fetches them; it needn't be kept.
//
//     FacebookFriendsList(FacebookFriendsList::ListType::Installed, [](const auto &friends) { … });
class FacebookFriendsList {
public:
    // The network names only friends who play: `All` is `Installed`, and `Invitable` is always empty.
    enum class ListType { All, Invitable, Installed };

    struct Friend {
        enum class InstallStatus { NotInstalled, Installed };

        engine::ValueMap asDictionary() const { return {{"name", name}, {"id", id}, {"picture", picture}}; }

        std::string name;
        std::string id;      // on the network
        std::string picture; // a web address
        InstallStatus installStatus = InstallStatus::NotInstalled;
    };
    using Friends = std::vector<Friend>;

    // `ready` runs exactly once, after a failure with those who have come so far; for `Invitable` at once.
    FacebookFriendsList(ListType listType, std::function<void(const Friends &)> ready);

    // Whether the player lets the game read the friends. The fetch doesn't look at it.
    static bool HasFriendlistPermissions();
    // `afterLogin` runs whatever the player answers; not when the question can't be shown.
    static void RequestFriendListPermissions(std::function<void()> afterLogin);
};
