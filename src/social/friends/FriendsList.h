#pragma once

#include "server/requests/ServerRequest.h"

#include <map>

// Everybody whom the player knows: by a row of the row set "friends", from the club, or from the social network. The
// server's last word on it is kept for four minutes, or until the player's rows are fetched anew.
//
//     FriendsList::Get([](const FriendsList::Relations &known) { … }, true, true, true);
//
// Callbacks belong to nobody, and run in the order in which they were given.
namespace FriendsList {

enum class Source { InGame, Alliance, Facebook };

struct Relation {
    Source source = Source::InGame;
    std::string userId;
};
using Relations = std::map<std::string, Relation>; // by user id

bool CacheValid();
// Asks the server even when the cache is valid, unless a request is under way already.
void UpdateCache(std::function<void()> callback);
void InvalidCache();

// The answer to `FriendListSync`, whatever its code.
void GetRaw(ServerRequest::Callback callback);
// A row counts in any state, blocked too, and goes before the social network, which goes before the club. The player is
// never among them. Calls back at once when nothing has to be fetched.
void Get(std::function<void(const Relations &)> callback, bool includeInGame, bool includeAlliance,
         bool includeFacebook);

// The user ids that each source has now; `sync` is an answer to `FriendListSync`.
std::vector<std::string> ClubMembers();
std::vector<std::string> NetworkFriends(const ServerRequest &sync);

} // namespace FriendsList
