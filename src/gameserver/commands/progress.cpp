// What waits for the player in the lobby. The client repeats each of these commands until the rows say that it is done.
#include "engine/value/Json.h"
#include "engine/value/Random.h"
#include "engine/value/ValueList.h"
#include "gameserver/commands/Command.h"
#include "gameserver/commands/Handlers.h"
#include "gameserver/rules/Condition.h"
#include "gameserver/rules/Statistics.h"
#include "gameserver/town/Schedule.h"
#include "gameserver/town/Seasons.h"
#include "gameserver/town/Tournament.h"

#include <algorithm>
#include <random>

namespace gameserver {

using engine::Random;
using engine::Value;

namespace {

// One point of experience that the player has collected.
void collectExperience(Command &command) {
    // Two counts in one row: "amount" is what was earned, "amount_c" what was collected of it.
    // With 12 earned and 9 collected, three calls pass and the fourth is refused, which ends the
    // client's repeating. Levels go by the collected count.
    Row &experience = command.row(Currency::Experience);
    Command::require(experience.number("amount_c") < experience.number("amount"), "no experience is waiting");
    experience.add("amount_c", 1);
}

// Hands over the whole purse at once and then empties it, so a repeated command adds 0 points.
void collectTournamentPoints(Command &command) {
    Row &points = command.row(Currency::TournamentPoints);
    tournament::addPoints(command, points.number("amount"));
    points.set("amount", 0);
}

// A level whose "card_back" is 0 brings none. The mark is set, not added to, so gaining the same
// one twice changes nothing.
void ownCardBack(const Command &command, const Value &cardBack) {
    if (cardBack.integer() > 0)
        command.row("card_backs", std::to_string(cardBack.integer())).set("owned", 1);
}

void reachLevel(Command &command) {
    // A player whose row still says 0 counts as level 1, so the first step leads to level 2. Each
    // command climbs one level, even if the experience would do for several.
    const std::int64_t next = std::max<std::int64_t>(command.user().number("level"), 1) + 1;
    const Value level = command.tables.rows("player_levels")[std::to_string(next)];
    Command::require(level.isMap(), "there is no higher level");
    // Experience is compared, not spent: "xp_required" is measured against everything collected so
    // far, not against what came since the last level.
    Command::requireUnclaimed(command.row(Currency::Experience).number("amount_c") >= level["xp_required"].integer(),
                              "not enough experience");
    command.user().set("level", next);
    command.pay(readAmounts(level["payout"]));
    ownCardBack(command, level["card_back"]);
}

// One possible content of a pack, and its weight in the draw against the other lots of the same
// list.
struct Lot {
    PowerupId powerUp;
    std::int64_t weight;
};

// What a pack of that rarity may hold.
std::vector<Lot> lotsOf(const Command &command, Rarity rarity) {
    std::vector<Lot> lots;
    // Weights of 0 or less stay out, so the sum in openPacks is above zero whenever there is a lot
    // to divide by it.
    for (const auto [id, powerUp] : command.tables.rows("power_ups"))
        if (const std::int64_t weight = powerUp["draw_weight"].integer();
            weight > 0 && powerUp["active"].integer() == 1 &&
            (rarity == Rarity::Any || Rarity(powerUp["rarity"].integer()) == rarity))
            lots.push_back({PowerupId(powerUp["id"].integer()), weight});
    return lots;
}

// With more, the standard library's binomial distribution may never come to an end.
constexpr std::int64_t mostPacksAtOnce = 1'000'000'000'000'000;

// Packs of one power-up each: any, or one of that rarity, as often as its weight says. A player may have hoarded
// millions, so they aren't opened one by one: each power-up takes its share of those that the ones before it have left.
void openPacks(Command &command) {
    std::mt19937_64 chance(Random::global().bits());
    for (const auto &[currency, rarity] : {std::pair{Currency::Packs, Rarity::Any},
                                           {Currency::CommonPacks, Rarity::Common},
                                           {Currency::RarePacks, Rarity::Rare},
                                           {Currency::EpicPacks, Rarity::Epic}}) {
        Row &packs = command.row(currency);
        const std::int64_t amount = packs.number("amount");
        // A negative amount opens nothing. What exceeds the limit stays in the purse for the next
        // command.
        std::int64_t closed = std::clamp<std::int64_t>(amount, 0, mostPacksAtOnce), weights = 0;
        const std::vector<Lot> lots = lotsOf(command, rarity);
        for (const Lot &lot : lots)
            weights += lot.weight;
        // Example with 10 packs and weights 1, 3 and 6: the first lot draws from 10 packs with
        // chance 1/10. If it gets 2, the second draws from the other 8 with chance 3/9, and the
        // third takes what remains. Together this gives the same odds as opening the packs singly.
        for (const auto &[powerUp, weight] : lots) {
            std::binomial_distribution<std::int64_t> share(closed, double(weight) / double(weights));
            // Only the last lot has a weight equal to the weights left. It takes the remaining
            // packs without a draw, so the shares add up exactly to the number of packs.
            const std::int64_t opened = weight == weights ? closed : share(chance);
            if (opened > 0)
                command.row(powerUp).add("amount", opened);
            // Packs and weights must shrink together: the next chance is a share of the lots still
            // to come, not of the full list.
            closed -= opened;
            weights -= weight;
        }
        // An empty purse isn't written to. Up to the limit the amount ends at 0, and so does a
        // negative one.
        if (amount != 0)
            packs.set("amount", std::max<std::int64_t>(amount - mostPacksAtOnce, 0));
    }
}

void payPrize(Command &command, std::string_view setting) {
    // The setting is JSON text and is used twice: read as amounts for the payment, and decoded for
    // the client to show. The callers record the claim before they come here.
    const Value prize = command.tables.setting(setting);
    command.pay(readAmounts(prize));
    command.answer("payout", engine::json::decode(prize.text()));
}

void claimMobileBonus(Command &command) {
    // Both counts must be above zero, so a single session on each kind of device is enough.
    for (const char *sessions : {"mobile_sessions", "desktop_sessions"})
        Command::require(command.row("stats", sessions).number("c") > 0, "played on one kind of device only");
    Command::requireUnclaimed(command.personal().number("mobile_reward") == 0);
    command.personal().set("mobile_reward", 1);
    payPrize(command, "mobile_install_bonus");
}

void collectWinPrize(Command &command) {
    Command::requireUnclaimed(command.personal().number("periodic_wins") >= command.setting("wins_between_prizes"),
                              "not enough wins");
    // Wins beyond the needed number don't carry over: with 5 needed and 7 won, the count goes back
    // to 0, not to 2.
    command.personal().set("periodic_wins", 0);
    payPrize(command, "win_prize");
}

void collectTimePrize(Command &command) {
    // The wait runs from the last collection, not from when the prize fell due. Collected at 1000
    // with 600 seconds between prizes, the next is open from 1600 on, and coming at 5000 still
    // brings just one.
    Command::requireUnclaimed(command.personal().number("periodic_time") + command.setting("seconds_between_prizes") <=
                                  command.now,
                              "too early");
    command.personal().set("periodic_time", command.now);
    count(command, Statistic::TimePrizes);
    payPrize(command, "time_prize");
}

void claimLevelGift(Command &command) {
    const Value gift = tournament::takeLevelGift(command, command.running(EventType::SoloTournament));
    // No gift comes back as none, and that is refused before anything is paid.
    Command::requireUnclaimed(!gift.isNone(), "no gift is waiting");
    command.pay(readAmounts(gift));
    command.answer("paid", engine::json::decode(gift.text()));
}

void reachMilestone(Command &command) {
    // Milestones are numbered in the table and passed one by one: number 3 is tested only once the
    // row says 2. Nothing is paid here; only the number moves on.
    const std::int64_t next = command.personal().number("player_milestone") + 1;
    const Value milestone = command.tables.rows("player_milestones")[std::to_string(next)];
    Command::require(milestone.isMap() && Condition(milestone["ml"]).isMet(command), "not reached");
    command.personal().set("player_milestone", next);
}

void countConversion(Command &command) {
    const Value conversion = command.offer("player_conversions", "conversionId");
    Row &own = command.row("player_conversions", command.text("conversionId"));
    // A limit of -1 means no limit. With 2, the command passes at counts 0 and 1 and is refused at
    // 2.
    const std::int64_t most = conversion["max_conversions"].integer();
    Command::require(most == -1 || own.number("conversion_count") < most, "counted already");
    // The condition is also given how often this conversion was counted before, so the count may
    // be raised only after this test.
    Command::require(Condition(conversion["req_ml"], int(own.number("conversion_count"))).isMet(command),
                     "not reached");
    own.add("conversion_count", 1);
}

// The client names its own statistics; those that the server counts are out of its reach.
void countStatistic(Command &command) {
    const std::string_view name = command.word("stat");
    // The statistics of a new player's row serve as the list of refused names. A statistic that is
    // added there is closed to this command from then on.
    Command::require(!command.tables.newPlayer()["stats"].map().has(name), "no such statistic");
    command.row("stats", name).add("c", command.number("statAmount"));
}

} // namespace

// Season commands go straight to the functions of seasons; those that merely store a mark or a
// time are written in place.
static const Handlers handlers{
    {"PlayerConvertXP", collectExperience},
    {"PlayerConvertTournamentPoints", collectTournamentPoints},
    {"PlayerLevelUp", reachLevel},
    {"PowerupConvert", openPacks},
    {"ClaimMobileBonus", claimMobileBonus},
    {"PeriodicCollect", collectWinPrize},
    {"PeriodicTimeCollect", collectTimePrize},
    {"GameLevelGroupClaim", claimLevelGift},
    {"PlayerMilestone", reachMilestone},
    {"PlayerConversionClaim", countConversion},
    {"StatsLog", countStatistic},
    {"AchievementToasted",
     [](Command &command) {
         command.offer("achievements", "typeId");
         command.row("achievements", command.text("typeId")).set("toasted", 1);
     },
     Effect::Notes},
    {"AdventStart", seasons::start},
    {"AdventPayout", seasons::payStage},
    {"AdventDone", seasons::finish},
    {"AdventPushNotif", [](Command &command) { command.personal().set("notif_time", command.number("notifTime")); }},
    {"GameLowPowerupPopup", [](Command &command) { command.personal().set("last_low_powerup_seen", command.now); },
     Effect::Notes},
    {"GameLowCurrencyPopup", [](Command &command) { command.personal().set("last_low_currency_seen", command.now); },
     Effect::Notes},
};

} // namespace gameserver
