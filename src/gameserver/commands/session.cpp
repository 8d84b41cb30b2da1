// Start-up, and what a player decides about the own account.
#include "engine/base/Log.h"
#include "engine/value/Digest.h"
#include "engine/value/Unicode.h"
#include "gameserver/Limits.h"
#include "gameserver/commands/Command.h"
#include "gameserver/commands/Handlers.h"
#include "gameserver/people/Avatars.h"
#include "gameserver/people/Club.h"
#include "gameserver/people/ClubStacks.h"
#include "gameserver/people/Neighbours.h"
#include "gameserver/protocol/Form.h"
#include "gameserver/rules/GameDebt.h"
#include "gameserver/rules/PlainText.h"
#include "gameserver/store/Accounts.h"
#include "gameserver/town/Buckets.h"
#include "gameserver/town/WrongClock.h"

namespace gameserver {

using engine::Value;
using engine::ValueList;
using engine::ValueMap;

namespace {

// The tables that the client doesn't have as they are now. All hashes, or the client would forget the other tables.
void sendTables(Command &command) {
    // The descriptions of objects have no hash to compare, so they go out at each request, unlike
    // the tables further down.
    for (const auto [object, rowSets] : command.tables.objects())
        command.rows.instruct("object " + std::string(object),
                              {{"0", "ObjDef"}, {"object", object}, {"rowSets", rowSets}});
    command.rows.instruct("device", {{"0", "DeviceObjDef"},
                                     {"object", "user"},
                                     {"rowSets", ValueMap{{"users", ValueList()}, {"personal", ValueList()}}}});
    ValueMap hashes;
    for (const auto &[name, table] : command.tables.all()) {
        hashes.set(name, table.hash);
        // A table is left out only if the client names exactly the server's hash. For a table
        // "items" the client would send its own as "items_hash"; when that is missing or differs,
        // the rows of the whole table go out.
        if (!command.has(name + "_hash") || command.text(name + "_hash") != table.hash)
            command.rows.instruct("table " + name, {{"0", "TypeSet"}, {"table", name}, {"data", table.rows}});
    }
    command.answer("hashes", hashes);
}

void sendPlayer(Command &command) {
    // Both calls stand before the refresh, so that whatever they change in the player's rows goes
    // out with the same answer.
    joinBucketTests(command);
    ClubStacks::letNeighboursDraw(command);
    command.rows.refresh("user", command.player);
    if (const Club club = Club::of(command, command.player); club.id)
        club.send();
}

void logSession(Command &command) {
    pullBackWaits(command);
    settleGameDebt(command);
    const std::string_view store = command.text("distro");
    // Compared letter by letter: a name other than these three counts as a desktop session below.
    const bool isPhone = store == "GooglePlay" || store == "AppleAppStore" || store == "AmazonApps";
    command.user().set("last_request", command.now);
    // "sessions" are those before this one: the game knows a first session by its 0.
    if (command.row("stats", "mobile_sessions").number("c") + command.row("stats", "desktop_sessions").number("c") > 0)
        command.row("stats", "sessions").add("c", 1);
    // Counted last, as the sum above must not include this session. The first on a phone leaves
    // "sessions" at 0 and "mobile_sessions" at 1; the second makes them 1 and 2.
    command.row("stats", isPhone ? "mobile_sessions" : "desktop_sessions").add("c", 1);
}

void printError(Command &command) {
    // The row belongs to the server and not to a player, so all senders share one allowance for
    // each hour.
    const std::int64_t count = command.rows.at({"server", 0, "error_reports", ""}).countInHour(command.now);
    if (count > limits::errorReportsOfHour)
        return;
    // The three fields are joined before oneLine sees them, so the length limit holds for the
    // report as a whole and not for each field.
    const std::string report = std::string(command.text("command")) + " (" + std::string(command.text("value")) + ") " +
                               std::string(command.text("details"));
    engine::log::plain("player " + std::to_string(command.player) + " reports " +
                       oneLine(report, limits::errorReportLength));
    // The report that reaches the limit is still logged, and this notice follows it. Those with a
    // higher count have returned above, so the notice isn't repeated for each of them.
    if (count == limits::errorReportsOfHour)
        engine::log::plain("further reports of this hour aren't logged");
}

void clearCache(Command &command) {
    command.personal().set("version", command.text("version")).set("last_cleared_cache", command.now);
}

void renewChatKey(Command &command) {
    // The new key overwrites the former one in the same column, so a player has one key at a time,
    // with the time it was made.
    command.personal().set("chat_key", Accounts::makeSecret()).set("chat_key_time", command.now);
}

void acceptTerms(Command &command) {
    // At least 1 is stored, since 0 is what "TermsOptOut" writes for terms that aren't accepted.
    // With a tos_version of 0 the result is 1, with 3 it is 3.
    command.personal().set("tos_accepted", std::max<std::int64_t>(command.setting("tos_version"), 1));
}

void noteNewsSeen(Command &command) {
    command.personal().set("alliance_news_seen", command.now);
}

// What the player chose is never replaced by what the game found, perhaps on another device that doesn't know yet.
void noteMethod(const Command &command, Row &row, std::string_view column) {
    // The methods are ranked by their number. With 2 stored, 1 is refused, while 2 and 3 pass: the
    // same method may therefore change its choice again.
    Command::require(command.number("method") >= row.number(column), "the player has chosen another");
    row.set(column, command.number("method"));
}

void setName(Command &command) {
    const std::string name = plainText(oneLine(command.text("name"), limits::nameLength));
    // Tested after the cleaning, which may itself take everything away. trimmed() serves the test
    // alone: what is stored further down is the name with the blanks that oneLine and plainText
    // left.
    Command::require(!engine::unicode::trimmed(name).empty(), "nothing is left of the name");
    // Comes before the name is set, so that a refused method leaves both the name and its method
    // as they were.
    noteMethod(command, command.user(), "name_method");
    command.user().set("name", name);
}

void setImage(Command &command) {
    // An address that is too long is refused and not shortened like a name, because a shortened
    // one would lead somewhere else.
    Command::require(command.text("url").size() <= limits::pictureAddressLength, "broken form: url");
    Command::require(avatars::isHarmless(command.tables, command.text("url")), "no picture from there");
    noteMethod(command, command.user(), "image_method");
    command.user().set("image", command.text("url"));
}

void setContactInfo(Command &command) {
    // One method stands for all three columns, so they are replaced together or, after a refusal,
    // not at all.
    noteMethod(command, command.personal(), "contact_info_method");
    for (const char *column : {"email", "first_name", "last_name"})
        command.personal().set(column, command.text(column));
}

// Kept where only the server reads it. Who writes from the loading screen may not have signed in yet.
void createTicket(Command &command) {
    Row &written = command.secret("tickets_written");
    // A signed-in player passes on the left side of the "or", so countInHour isn't even called:
    // the hourly limit concerns newcomers only, whose player is 0.
    Command::require(command.player || written.countInHour(command.now) <= limits::ticketsOfNewcomersAndHour,
                     "too many letters");
    const std::int64_t most = command.player ? limits::ticketsOfPlayer : limits::ticketsOfNewcomers;
    // The tickets form a ring. If there were room for 5, a count of 7 would give slot 2, where the
    // ticket with the count 2 stood. The count is read before it grows, so the first ticket takes
    // slot 0.
    Row &ticket = command.secret("tickets", std::to_string(written.number("c") % most));
    written.add("c", 1);
    ticket.set("time", command.now).set("category", command.number("supportCategoryTypeId"));
    ticket.set("reported", command.number("reportedId"));
    ticket.set("message", oneLine(command.text("message"), limits::ticketLength));
    // The slot may hold an older ticket, so the same columns are written each time. A column left
    // out here would show the old ticket's value beside the new message.
    for (const char *column : {"subject", "replyEmail", "platform", "device", "version", "operatingSystem"})
        ticket.set(column, oneLine(command.text(column), limits::nameLength));
}

// The social network's token isn't kept: nothing here uses it, and it would sign the player in there.
void saveKeys(Command &command) {
    // The payload is JSON wrapped in Base64. What can't be decoded goes on as empty text, so that
    // the one check for a map below serves both steps.
    const Value keys = readJson(engine::digest::base64Decode(command.text("payload")).value_or(""));
    Command::require(keys.isMap(), "broken form: payload");
    // Other keys of the payload are dropped. One of these three that wasn't sent keeps the value
    // stored earlier.
    for (const char *key : {"fb_uid", "android_notif_token", "android_notif_id"})
        if (keys.map().has(key))
            command.secret("foreign_keys").set(key, oneLine(keys[key].text(), limits::pictureAddressLength));
}

// Shares the row that saveKeys fills, in a column of its own, so neither overwrites the other.
void keepAdvertisingId(Command &command) {
    command.secret("foreign_keys").set("advertising_id", oneLine(command.text("adId"), limits::nameLength));
}

void keepAttributionId(Command &command) {
    command.secret("foreign_keys").set("attribution_id", oneLine(command.text("attributionId"), limits::nameLength));
}

void setLanguage(Command &command) {
    // The player's own row and the neighbours are given the same word, so that a change of
    // language reaches both.
    command.user().set("lang", command.word("lang"));
    neighbours::speak(command, command.word("lang"));
}

// "disable" says 1 when the player wants notifications.
void switchNotifications(Command &command) {
    // The column has the opposite sense of the field: a "disable" of 1 stores 0, and a "disable"
    // of 0 stores 1.
    command.personal().set("notifs_disabled", command.number("disable") ? 0 : 1);
}

void optOutOfNotifications(Command &command) {
    // Stored as the number comes, without the reversal that switchNotifications needs.
    command.personal().set("optout_notif", command.number("optStatus"));
}

void setToasts(Command &command) {
    command.personal().set("enabled_toast", command.number("auto"));
}

void optOutOfTargetedAds(Command &command) {
    command.personal().set("targeted_ads_opted_out", command.number("optedOut"));
}

void setRating(Command &command) {
    Row &personal = command.personal();
    personal.set("rating_state", command.number("state")).set("rating_time", command.now);
    // A negative rating stands for none: the state and its time are still noted, and a rating
    // given earlier stays.
    if (command.number("rating") >= 0)
        personal.set("rating", command.number("rating"));
}

} // namespace

// Sender::Anybody stands at the commands that may come before the player has signed in. Their
// handlers must cope with a player of 0, as createTicket does.
static const Handlers handlers{
    {"TypesGetCachable", sendTables, Effect::Reads, Sender::Anybody},
    {"GetMe", sendPlayer, Effect::Reads},
    {"LogSession", logSession, Effect::Notes},
    {"ErrorLog", printError, Effect::Notes, Sender::Anybody},
    {"ClearCache", clearCache, Effect::Notes},
    {"ChatKeyReset", renewChatKey, Effect::Notes},
    {"TermsAccept", acceptTerms, Effect::Notes},
    {"TermsOptOut", [](Command &command) { command.personal().set("tos_accepted", 0); }, Effect::Notes},
    {"AllianceSeenNews", noteNewsSeen, Effect::Notes},
    {"AttributionReferralCheck", [](Command &command) { command.personal().set("attribution", 1); }, Effect::Notes},
    {"SetName", setName, Effect::Notes},
    {"SetImage", setImage, Effect::Notes},
    {"SetContactInfo", setContactInfo, Effect::Notes},
    {"SupportTicketCreate", createTicket, Effect::Notes, Sender::Anybody},
    {"PESaveKeys", saveKeys, Effect::Notes},
    {"LogAdvertisingId", keepAdvertisingId, Effect::Notes},
    {"InstallAttributionMap", keepAttributionId, Effect::Notes},
    {"LangSet", setLanguage, Effect::Notes},
    {"RatingStateUpdate", setRating, Effect::Notes},
    {"NotifToggle", switchNotifications, Effect::Notes},
    {"NotifOptStatus", optOutOfNotifications, Effect::Notes},
    {"ToastsSet", setToasts, Effect::Notes},
    {"VideoAdPermission", optOutOfTargetedAds, Effect::Notes},
    {"SchedulerSync", [](Command &command) { command.answer("schedule", ValueList()); }, Effect::Notes},
};

} // namespace gameserver
