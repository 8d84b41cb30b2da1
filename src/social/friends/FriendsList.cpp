/*
 * Merges the player's relations from up to three sources and caches the answer to
 * `FriendListSync`. `Get` goes through `GetRaw`, which answers from the cache or has `UpdateCache`
 * fetch and then tries again; `AfterSync` stores the answer and runs the callbacks that waited.
 * They share `state`, which holds the answer, its time and those callbacks.
 */
#include "social/friends/FriendsList.h"

#include "clubs/membership/Alliance.h"
#include "clubs/membership/AllianceSync.h"
#include "core/contexts/Game.h"
#include "core/states/Continuation.h"
#include "core/time/ServerTime.h"
#include "core/time/StillAhead.h"
#include "data/player/User.h"
#include "data/rows/MarrowenRowSet.h"
#include "engine/base/Static.h"
#include "engine/value/Convert.h"
#include "platform/signin/AuthenticationFacebook.h"
#include "server/commands/catalogue/SessionCommands.h"
#include "server/commands/catalogue/SocialCommands.h"
#include "social/network/FacebookFriendsList.h"

using namespace engine;

namespace {

constexpr int cacheLife = 240; // seconds

struct State {
    ServerRequest::Ref _Cache;
    int _CacheTime = 0;
    std::vector<std::function<void()>> _CacheCallbacks; // not empty while a sync is under way
    bool _FirstCacheUpdate = true;
};
Static<State> state;

void AfterSync(const ServerRequest::Ref &answer) {
    // Stored before the callbacks run, because `GetRaw` looks at the cache again from inside one
    // of them. A failed answer is kept as well, so it isn't asked for again straight away.
    state->_Cache = answer;
    state->_CacheTime = ServerTime::Now();
    // The list is swapped out first: a callback that calls `UpdateCache` finds it empty and starts
    // a new sync, instead of changing the vector that is being walked.
    for (const auto &callback : std::exchange(state->_CacheCallbacks, {}))
        if (callback)
            callback();
}

std::vector<std::string> userIds(const MarrowenRowSet &rowSet) {
    std::vector<std::string> ids;
    for (const auto &row : rowSet.rows())
        ids.push_back(row->getString("userid"));
    return ids;
}

bool maySeeNetworkFriends() {
    return PublishingEngine::AuthenticationFacebook::Connected() && FacebookFriendsList::HasFriendlistPermissions();
}

// Goes on without the members when the context ends before they have come.
void whenClubIsLoaded(const std::function<void()> &next) {
    const auto club = Game::Me()->alliance();
    const auto service = Game::Context<AllianceSync>();
    // With no club, no sync service or club rows that are already there, nothing needs to be
    // fetched and `next` runs at once.
    if (!club || !service || (*club)["alliances"]->count() > 0)
        return next();
    service->getSyncRequest([goOn = Continuation::Make(service->object(), nobody, next)](const auto &) { goOn(); });
}

} // namespace

bool FriendsList::CacheValid() {
    return state->_Cache && Helpers::IsRecent(state->_CacheTime, cacheLife);
}

void FriendsList::UpdateCache(std::function<void()> callback) {
    // The flag makes sure that `InvalidCache` is registered once, at the first update, however
    // many follow.
    if (std::exchange(state->_FirstCacheUpdate, false))
        ServerBase::OnAfterGetMe().listen(nobody, InvalidCache);
    state->_CacheCallbacks.push_back(std::move(callback));
    // A size of 1 means that no sync was under way. Later callers only join the queue and share
    // its answer. An empty callback is queued too, since it has to count here; `AfterSync` skips
    // it.
    if (state->_CacheCallbacks.size() == 1)
        ServerBase::FriendListSync{AfterSync};
}

void FriendsList::InvalidCache() {
    state->_Cache = nullptr;
}

void FriendsList::GetRaw(ServerRequest::Callback callback) {
    if (CacheValid())
        callback(ServerRequest::Ref(state->_Cache));
    else
        UpdateCache([callback] { GetRaw(callback); });
}

void FriendsList::Get(std::function<void(const Relations &)> callback, bool includeInGame, bool includeAlliance,
                      bool includeFacebook) {
    GetRaw([=](const ServerRequest::Ref &sync) {
        const auto merge = [=] {
            Relations known;
            // `try_emplace` leaves an id alone that is already known, so the order of the calls
            // below sets the rank: a club member with a "friends" row stays `InGame`.
            const auto addNew = [&](Source source, const std::vector<std::string> &ids) {
                for (const std::string &id : ids)
                    known.try_emplace(id, Relation{source, id});
            };
            if (includeInGame)
                addNew(Source::InGame, userIds(*(*Game::Me())["friends"]));
            if (includeFacebook && maySeeNetworkFriends())
                addNew(Source::Facebook, NetworkFriends(*sync));
            if (includeAlliance)
                addNew(Source::Alliance, ClubMembers());
            // The player's own id can come in with the club's members.
            known.erase(Game::Me()->id());
            callback(known);
        };
        includeAlliance ? whenClubIsLoaded(merge) : merge();
    });
}

std::vector<std::string> FriendsList::ClubMembers() {
    const auto club = Game::Me()->alliance();
    return club ? userIds(*(*club)["members"]) : std::vector<std::string>();
}

std::vector<std::string> FriendsList::NetworkFriends(const ServerRequest &sync) {
    std::vector<std::string> ids;
    for (const Value &id : sync.parsed()["fb_friends"].list())
        ids.push_back(convert::toText(id));
    return ids;
}
