/*
 * Asks the social network about friends and requests and reshapes its entries into rows that a
 * list can show. Nested values, such as a sender's name, are copied to the top level under keys of
 * their own. Rows are gathered in shared storage where several answers add to them.
 */
#include "social/network/FacebookHelpers.h"

#include "core/creation/PlayerPicture.h"
#include "data/player/User.h"
#include "engine/net/WebAddress.h"
#include "engine/value/Convert.h"
#include "platform/signin/AuthenticationFacebook.h"
#include "social/network/SocialGraph.h"

using namespace engine;

void FacebookHelpers::IsFriendsWithMe(const std::shared_ptr<User> &other, std::function<void(bool)> callback) {
    // A missing user, or one without a default row, gets an empty id and is answered with false,
    // without asking the network.
    const std::string id = other && other->defaultRow() ? other->defaultRow()->getString("fb_id") : "";
    if (!PublishingEngine::AuthenticationFacebook::Connected() || id.empty() || id == "0")
        return callback(false);
    // The network answers with a list, and an empty one means no friend.
    SocialGraph::get("/me/friends/" + urlEncode(id),
                     [callback](const ValueMap &answer) { callback(!answer["data"].list().empty()); });
}

void FacebookHelpers::GetFriendsList(ListType listType, std::function<void(const Rows &)> callback) {
    const auto rows = std::make_shared<Rows>();
    // Counts the lists still being read. It is 2 for `All` before either starts, so the callback
    // waits for the second even if the first ends at once.
    const auto openLists = std::make_shared<int>(listType == ListType::All ? 2 : 1);
    const auto read = [&](const char *path, bool installed) {
        const auto add = [rows, installed](ValueMap entry) {
            entry.set("picture", installed ? Value(Helpers::FacebookProfilePic(convert::toText(entry["id"])))
                                           : entry["picture"]["data"]["url"]);
            entry.set("installed", int(installed));
            rows->emplace_back(entry);
        };
        // Copies its captures, because the pages may end after this function has returned.
        SocialGraph::readPages(path, add, [=] {
            if (--*openLists == 0)
                callback(*rows);
        });
    };
    if (listType != ListType::Invitable)
        read(SocialGraph::Friends, true);
    if (listType != ListType::Installed)
        read(SocialGraph::InvitableFriends, false);
}

void FacebookHelpers::GetPendingRequests(std::function<void(const Rows &)> callback) {
    SocialGraph::get(SocialGraph::Requests, [callback](const ValueMap &answer) {
        Rows rows;
        for (const Value &entry : answer["data"].list()) {
            ValueMap request = entry.map();
            request.set("send_name", entry["from"]["name"]);
            request.set("recipient_name", entry["to"]["name"]);
            request.set("picture", Helpers::FacebookProfilePic(convert::toText(entry["from"]["id"])));
            request.set("sender_facebook_id", entry["from"]["id"]);
            rows.emplace_back(request);
        }
        callback(rows);
    });
}
