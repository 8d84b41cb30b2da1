/*
 * Fetches the friends page by page into one list and hands it over at the end, and deals with the
 * permission to read them. The constructor keeps nothing in the object: the list is shared by the
 * callbacks, which may outlive it. Checking for the permission and asking for it are left to the
 * caller.
 */
#include "social/network/FacebookFriendsList.h"

#include "core/creation/PlayerPicture.h"
#include "core/reporting/Logging.h"
#include "engine/base/Log.h"
#include "engine/base/StackTrace.h"
#include "engine/services/SocialNetwork.h"
#include "engine/value/Convert.h"
#include "social/network/SocialGraph.h"

using namespace engine;

static constexpr const char *friendsPermission = "user_friends";

FacebookFriendsList::FacebookFriendsList(ListType listType, std::function<void(const Friends &)> ready) {
    if (listType == ListType::Invitable) {
        ready({});
        return;
    }
    const auto friends = std::make_shared<Friends>();
    const auto add = [friends](const ValueMap &entry) {
        const std::string name = convert::toText(entry["name"]), id = convert::toText(entry["id"]);
        // An entry without a name or a usable id is dropped, "0" counting as no id.
        if (!name.empty() && !id.empty() && id != "0")
            friends->push_back({name, id, Helpers::FacebookProfilePic(id), Friend::InstallStatus::Installed});
    };
    SocialGraph::readPages(SocialGraph::Friends, add, [friends, ready = std::move(ready)] { ready(*friends); });
}

bool FacebookFriendsList::HasFriendlistPermissions() {
    const SocialNetwork &network = Service<SocialNetwork>::get();
    if (!network.isLoggedIn())
        return false;
    for (const std::string &permission : network.permissions()) {
        if (permission == friendsPermission)
            return true;
        // Only permissions that come before the wanted one are logged, as the search stops there.
        Helpers::Log(permission);
    }
    return false;
}

void FacebookFriendsList::RequestFriendListPermissions(std::function<void()> afterLogin) {
    try {
        Service<SocialNetwork>::get().logIn({friendsPermission, "public_profile"}, nobody, std::move(afterLogin));
    } catch (const std::exception &error) {
        // The error ends here, so a caller learns of it only by `afterLogin` not running.
        log::write(LogLevel::Error, std::string("Facebook error ") + error.what(), thrownStack());
    }
}
