// Gifts that travel as requests of the social network. The server can't ask the network whether a request is genuine:
// it pays each one once, and only so many a day.
#include "engine/value/Random.h"
#include "gameserver/Limits.h"
#include "gameserver/commands/Command.h"
#include "gameserver/commands/Handlers.h"

#include <ranges>

namespace gameserver {

using engine::Value;

namespace {

constexpr std::int64_t daysOfMemory = 30; // the game offers a request for seven

// The player's notes of that kind, without those that are too old to matter, or from a clock that was ahead.
std::vector<Row *> recent(const Command &command, std::string_view rowSet, std::int64_t seconds) {
    std::vector<Row *> kept;
    for (Row *note : command.rows.all("server", command.player, rowSet))
        if (std::abs(command.now - note->number("time")) < seconds)
            kept.push_back(note);
        else
            command.rows.remove(*note);
    return kept;
}

std::vector<Row *> recipients(const Command &command) {
    return recent(command, "network_gifts_sent", command.setting("fb_gift_cooldown"));
}

void tellRecipients(Command &command) {
    engine::ValueList who;
    for (const Row *recipient : recipients(command))
        who.add(recipient->place().key);
    command.answer("who", who);
}

void noteRecipients(Command &command) {
    const std::int64_t most = limits::rowsOfRowSet - std::ssize(recipients(command));
    // The whole list is read before anybody is noted: a refusal would take each note back, and that is dear.
    std::vector<std::string> who;
    for (const auto piece : std::views::split(command.text("who"), ',')) {
        const std::string &id = who.emplace_back(piece.begin(), piece.end());
        Command::require(!id.empty() && id.size() <= limits::wordLength, "broken form: who");
        Command::require(std::ssize(who) <= most, "too much to keep");
    }
    for (const std::string &id : who)
        command.secret("network_gifts_sent", id).set("time", command.now);
}

void accept(Command &command) {
    const std::string_view request = command.word("requestId");
    std::int64_t today = 0;
    for (const Row *gift : recent(command, "network_gifts", daysOfMemory * secondsOfDay)) {
        if (gift->place().key == request)
            throw ClaimedAlready("accepted already", AnswerCode::NetworkGiftAccepted);
        today += gift->number("time") / secondsOfDay == command.now / secondsOfDay;
    }
    if (today >= command.setting("fb_gifts_of_day"))
        throw Refusal("enough for today", AnswerCode::NetworkGiftsEnough);

    std::vector<Value> gifts;
    for (const auto [id, gift] : command.tables.rows("facebook_gifts"))
        gifts.push_back(gift);
    Command::require(!gifts.empty(), "there are no gifts");
    const Value gift = engine::Random::global().pick(gifts);
    command.pay(readAmounts(gift["payout"]));
    command.secret("network_gifts", request).set("time", command.now);
    command.answer("reward_id", gift["id"]);
}

} // namespace

static const Handlers handlers{
    {"FacebookGiftsSync", tellRecipients, Effect::Reads},
    {"FacebookGiftSent", noteRecipients},
    {"FacebookGiftAccept", accept},
};

} // namespace gameserver
