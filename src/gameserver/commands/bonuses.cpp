// Gifts that a player gets once: for a bonus code, and for allowing notifications.
#include "engine/value/Convert.h"
#include "engine/value/Json.h"
#include "gameserver/commands/Command.h"
#include "gameserver/commands/Handlers.h"
#include "gameserver/town/Schedule.h"

#include <cctype>

namespace gameserver {

using engine::Value;

namespace {

// Letter case and spaces don't count.
std::string spelling(std::string_view code) {
    // "ab 12" and "AB12" both become "AB12". The cast matters because toupper is undefined for
    // negative characters.
    std::string letters;
    for (const char letter : code)
        if (letter != ' ')
            letters += char(std::toupper(static_cast<unsigned char>(letter)));
    return letters;
}

// Blank input matches nothing, not even a row whose code cell is empty.
Value findCode(const Command &command) {
    const std::string typed = spelling(command.text("code"));
    for (const auto [id, code] : command.tables.privateRows("bonus_codes"))
        if (!typed.empty() && spelling(engine::convert::toText(code["code"])) == typed)
            return code;
    throw Refusal("no such code", AnswerCode::BonusCodeUnknown);
}

void redeemCode(Command &command) {
    const Value code = findCode(command);
    const std::string id = std::to_string(code["id"].integer());
    Row &own = command.secret("bonus_codes", id);
    // Player 0 stands for everybody here: this row counts how many players have redeemed the code,
    // while the other marks that this one has.
    Row &all = command.rows.at({"server", 0, "bonus_codes", id});
    // Asked first, so that a player who has had the gift hears that, even when the code has
    // expired or is used up since.
    if (own.exists())
        throw ClaimedAlready("claimed already", AnswerCode::BonusCodeClaimed);
    // An empty cell means no end. The moment itself is already too late.
    if (const std::string until = code["until"].text(); !until.empty() && command.now >= readMoment(until))
        throw Refusal("expired", AnswerCode::BonusCodeExpired);
    // 0 means no limit. With 100, the player who finds 99 counted still gets the gift, and the
    // next is refused.
    if (const std::int64_t most = code["players"].integer(); most > 0 && all.number("players") >= most)
        throw Refusal("used up", AnswerCode::BonusCodeUsedUp);
    // Writing the time makes the row exist, which is the mark that a second attempt meets.
    own.set("time", command.now);
    all.add("players", 1);
    command.pay(readAmounts(code["payout"]));
    command.answer("payout", code["payout"]);
}

void payForNotifications(Command &command) {
    const Value bonus = command.tables.setting("notif_incent");
    Row &paid = command.secret("notification_bonus");
    // Without the setting there is nothing to pay, and the player's mark must not be set for it.
    Command::require(!bonus.isNone(), "there is no such bonus");
    Command::requireUnclaimed(!paid.exists());
    paid.set("time", command.now);
    command.pay(readAmounts(bonus));
    command.answer("payout", engine::json::decode(bonus.text()));
}

} // namespace

static const Handlers handlers{
    {"BonusCode", redeemCode},
    {"IOSNotifBonus", payForNotifications},
};

} // namespace gameserver
