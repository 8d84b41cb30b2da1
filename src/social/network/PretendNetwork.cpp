/*
 * Answers the paths of a social network from a local table and the device's preferences. `call`
 * leaves a path to the base class when an answer is set for it or nobody is logged in; otherwise a
 * DELETE first edits the stored requests, and `read` then builds the reply from the path's prefix.
 * The requests are kept as one JSON list in a preference: `Deliver` appends entries with a due
 * time, and `arrivedRequests` shows an entry once that time has come. What `granted` holds decides
 * whether there are friends to see.
 */
#include "social/network/PretendNetwork.h"

#include "core/creation/PlayerPicture.h"
#include "data/tables/TypeSelect.h"
#include "engine/base/Time.h"
#include "engine/device/Folder.h"
#include "engine/device/Preferences.h"
#include "engine/net/Network.h"
#include "engine/net/WebAddress.h"
#include "engine/value/Convert.h"
#include "engine/value/Json.h"

#include <algorithm>
#include <ctime>

using namespace engine;

namespace {

constexpr const char *requestsPreference = "pretendRequests", *countPreference = "pretendRequestCount";
constexpr const char *friendsPreference = "pretendFriendsPermission";
constexpr const char *friendsPermission = "user_friends";
constexpr std::size_t pageSize = 5; // a network may send fewer than were asked for

// Text that is no number is looked up as id 0, and the row may be null, so callers check it before
// use.
std::shared_ptr<TypeRow> account(std::string_view id) {
    return TypeSelect::Select("network_friends", convert::parseInteger(id).value_or(0));
}

ValueMap personOf(const TypeRow &account) {
    return {{"id", std::to_string(account.id())}, {"name", account.getString("name")}};
}

// For "/ID/picture".
HttpAnswer picture(const HttpMessage &request) {
    // For "/12/picture" the second slash is at 3, so two characters are taken from position 1:
    // "12".
    const auto owner = account(request.path.substr(1, request.path.find('/', 1) - 1));
    // An id without a row gets the general picture, and a file that can't be read gives an empty
    // body.
    const std::string file = owner ? "neighbours/" + owner->getString("player") + ".png" : "avatar.png";
    return {.content = Folder::resources().read("gameserver/clients/art/" + file).value_or("")};
}

ValueList storedRequests() {
    return json::decode(Preferences::text(requestsPreference)).list();
}

void store(const ValueList &requests) {
    Preferences::set(requestsPreference, json::encode(requests));
}

// Writes the whole list anew without that id; an id that isn't stored leaves the entries as they
// were.
void removeRequest(std::string_view id) {
    ValueList others;
    for (const Value &request : storedRequests())
        if (request["id"].text() != id)
            others.add(request);
    store(others);
}

std::string dateOf(std::time_t time) {
    std::tm parts;
    char text[32];
    // `strftime` returns the number of characters written, here 24 of the 32, and this becomes the
    // string's length. The "+0000" is fixed text, which holds because `gmtime_r` gives UTC.
    return {text, std::strftime(text, sizeof text, "%Y-%m-%dT%H:%M:%S+0000", gmtime_r(&time, &parts))};
}

ValueList arrivedRequests() {
    ValueList arrived;
    // An entry whose sender has no row or whose time still lies ahead is passed over but stays
    // stored, so a later read can show it.
    for (const Value &request : storedRequests())
        if (const auto sender = account(request["from"].text()); sender && request["time"].number() <= Time::utc())
            arrived.add(ValueMap{{"id", request["id"]},
                                 {"from", personOf(*sender)},
                                 {"data", request["data"]},
                                 {"created_time", dateOf(request["time"].integer())}});
    return arrived;
}

// A cursor is the number of entries that lie before its page.
ValueMap pageOf(const ValueList &all, std::string_view path) {
    constexpr std::string_view after = "&after=";
    const std::size_t cursor = path.find(after);
    // A path without a cursor, or with one that is no number, starts at the first entry.
    std::size_t next = cursor == path.npos ? 0 : convert::parseInteger(path.substr(cursor + after.size())).value_or(0);
    ValueList entries;
    // Of 12 entries, "&after=5" gives those at 5 to 9 and leaves `next` at 10; the page after it
    // gives 10 and 11 and ends at 12.
    while (next < all.size() && entries.size() < pageSize)
        entries.add(all[next++]);
    ValueMap paging{{"cursors", ValueMap{{"after", std::to_string(next)}}}};
    // "next" is present only while entries remain, and `SocialGraph` stops reading when it is
    // missing. Without a cursor in the path, `substr` keeps the path whole.
    if (next < all.size())
        paging.set("next", std::string(path.substr(0, cursor)) + std::string(after) + std::to_string(next));
    return {{"data", entries}, {"paging", paging}};
}

} // namespace

PretendNetwork::PretendNetwork() {
    // Brings back the permission that `logIn` stored in an earlier run.
    if (Preferences::has(friendsPreference))
        granted.emplace_back(friendsPermission);
    // The id "0" only serves to form an address: its host name is all that is used, and requests
    // to that host go to `picture`.
    Network::serve(WebAddress::parse(Helpers::FacebookProfilePic("0"), {"https"})->hostName(), picture);
}

void PretendNetwork::logIn(const std::vector<std::string> &wanted, Owner owner, Done done) {
    SocialNetwork::logIn(wanted, std::move(owner), std::move(done));
    // Looks at `granted` after the base class has run, so that a permission given during that call
    // counts. The constructor only asks whether the preference exists, not for its value.
    if (std::ranges::count(granted, friendsPermission))
        Preferences::set(friendsPreference, 1);
}

void PretendNetwork::call(const std::string &method, const std::string &path, Owner owner,
                          std::function<void(ValueMap)> answer) {
    if (answers.contains(path) || !loggedIn)
        return SocialNetwork::call(method, path, std::move(owner), std::move(answer));
    // The path of a DELETE is the bare id of the request. `read` knows no such path, so the answer
    // is an empty map.
    if (method == "DELETE")
        removeRequest(path);
    answerLater(std::move(owner), std::move(answer), read(path));
}

// "/me/friends?" asks for the paged list, "/me/friends/ID" for one person, who comes as a list of
// one entry or none. An unknown path gives a map without "data", which `SocialGraph` takes for a
// failure.
ValueMap PretendNetwork::read(const std::string &path) const {
    if (path.starts_with("/me/apprequests?"))
        return {{"data", arrivedRequests()}};
    if (path.starts_with("/me/invitable_friends?"))
        return {{"data", ValueList()}};
    if (path.starts_with("/me/friends?"))
        return pageOf(visibleFriends(), path);
    if (!path.starts_with("/me/friends/"))
        return {};
    ValueList found;
    for (const Value &person : visibleFriends())
        if (path == "/me/friends/" + person["id"].text())
            found.add(person);
    return {{"data", found}};
}

// Without the permission the list is empty, which looks the same as having no friends and is not a
// failure.
ValueList PretendNetwork::visibleFriends() const {
    ValueList friends;
    if (const auto accounts = TypeSelect::Select("network_friends");
        accounts && std::ranges::count(granted, friendsPermission))
        for (const auto &one : *accounts)
            friends.add(personOf(*one));
    return friends;
}

void PretendNetwork::request(const std::string &message, const std::vector<std::string> &friends,
                             const std::string &data, const std::string &title, Owner owner,
                             std::function<void(Outcome)> ended) {
    // A friend whose "answers_after" is 0 or less, or whose id has no row, sends nothing back.
    for (const std::string &id : friends)
        if (const auto recipient = account(id); allows && recipient && recipient->getInt("answers_after") > 0)
            Deliver(recipient->id(), data, recipient->getInt("answers_after"));
    SocialNetwork::request(message, friends, data, title, std::move(owner), std::move(ended));
}

// The time is cut to whole seconds: 1000.7 with a delay of 5 gives 1005. The stored count goes up
// with each delivery, so two requests due in the same second still get different ids, such as
// "1005_3" and "1005_4".
void PretendNetwork::Deliver(int friendId, const std::string &data, double delay) {
    const auto time = std::int64_t(Time::utc() + delay);
    const int number = Preferences::integer(countPreference) + 1;
    Preferences::set(countPreference, number);
    ValueList requests = storedRequests();
    requests.add(ValueMap{{"id", std::to_string(time) + "_" + std::to_string(number)},
                          {"from", std::to_string(friendId)},
                          {"data", data},
                          {"time", time}});
    store(requests);
}
