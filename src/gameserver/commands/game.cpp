// A game from its start to its pay. The server remembers the running game and pays it once, whatever the client sends.
#include "contract/PhaseOnePrize.h"
#include "engine/value/Convert.h"
#include "engine/value/Random.h"
#include "gameserver/Limits.h"
#include "gameserver/commands/Command.h"
#include "gameserver/commands/Handlers.h"
#include "gameserver/people/ClubStacks.h"
#include "gameserver/people/Friends.h"
#include "gameserver/people/Neighbours.h"
#include "gameserver/protocol/Form.h"
#include "gameserver/rules/GameDebt.h"
#include "gameserver/rules/Statistics.h"
#include "gameserver/store/EditedLevels.h"
#include "gameserver/town/Collections.h"
#include "gameserver/town/Missions.h"
#include "gameserver/town/Tournament.h"
#include "gameserver/town/Tracks.h"

#include <algorithm>
#include <iterator>
#include <span>
#include <utility>
#include <vector>

namespace gameserver {

using engine::Random;
using engine::Value;
using engine::ValueList;

namespace {

constexpr int herdsOfDeveloper = 10; // whose game doesn't report its power-ups

// Remembers the newest games that were counted.
void noteCounted(const Command &command, const Row &game) {
    constexpr std::int64_t most = 10;
    Row &written = command.secret("games_counted");
    command.secret("counted_games", std::to_string(written.number("c") % most)).set("started", game.value("started"));
    written.add("c", 1);
}

bool wasCounted(const Command &command, std::string_view started) {
    return std::ranges::any_of(command.rows.all("server", command.player, "counted_games"),
                               [&](const Row *game) { return game->text("started") == started; });
}

// The game that a report names may be over: it comes from another window of the game, or from one that was killed, and
// has been reported or given up since.
Row &runningGame(const Command &command) {
    Row &game = command.secret("game");
    const bool isOver = command.has("started") && command.text("started") != game.text("started");
    if (isOver && wasCounted(command, command.text("started")))
        throw ClaimedAlready("this game was counted");
    Command::require(game.exists(), "no game is running");
    Command::require(!isOver, "this game is over");
    return game;
}

std::vector<Amount> setting(const Command &command, std::string_view name) {
    return readAmounts(command.tables.setting(name));
}

// What the client says it earned, but no more than was to be had.
std::vector<Amount> limited(std::vector<Amount> offered, std::string_view reported) {
    Command::require(reported.size() <= limits::rowSize, "broken form: a reward");
    const Value tokens = readJson(reported);
    Command::require(reported.empty() || tokens.isList(), "broken form: a reward");
    std::vector<Amount> earned = readAmounts(tokens);
    for (Amount &amount : offered) {
        const std::int64_t most = std::exchange(amount.count, 0);
        for (Amount &one : earned)
            if (one.isOfSameKind(amount)) {
                const std::int64_t taken = std::max<std::int64_t>(std::min(one.count, most - amount.count), 0);
                amount.count += taken;
                one.count -= taken;
            }
    }
    return offered;
}

// The columns of the running game that count how often a power-up was used in it, and how often bought.
std::string usesOf(PowerupId powerUp) {
    return "used_" + keyOf(powerUp);
}

std::string purchasesOf(PowerupId powerUp) {
    return "bought_" + keyOf(powerUp);
}

std::vector<Amount> priceOf(const Command &command, PowerupId powerUp, int level = 1) {
    return readAmounts(command.tables.cell("power_ups", int(powerUp), "in_game_cost"), level);
}

// Coins that were spent in a game come off its result. A game without one still owes them.
void quit(Command &command) {
    settleGameDebt(command);
    command.user().set("streak", 0);
    command.rows.remove(command.secret("game"));
}

// The order in which the player meets the levels in a lap after the first. The two halves are mixed each for itself, so
// that no level comes back before half a lap has gone by.
void mixForLap(std::vector<Value> &levels, std::int64_t player, std::size_t lap) {
    Random chance(std::uint64_t(player) << 32 | lap);
    const std::span all(levels);
    for (std::span half : {all.first(all.size() / 2), all.subspan(all.size() / 2)})
        chance.shuffle(half);
}

// Players go through the levels in their order, one for each win; after the last the old ones return in another order.
// Whoever runs the server can put another level before them, which stays until it is won.
Value nextLevel(const Command &command) {
    if (const Row &chosen = command.secret("chosen_level"); chosen.exists())
        return chosen.value("level");
    std::vector<Value> levels;
    for (const auto [id, level] : command.tables.rows("levels"))
        if (level["status"].text() == "Approved")
            levels.push_back(level["id"]);
    Command::require(!levels.empty(), "there are no levels");
    const auto wins = std::size_t(command.row("stats", "wins").number("c"));
    if (wins < levels.size())
        return levels[wins];
    const std::size_t later = wins - levels.size();
    if (constexpr std::size_t firstChapter = 12; levels.size() > firstChapter) // too easy by now
        levels.erase(levels.begin(), levels.begin() + firstChapter);
    mixForLap(levels, command.player, 1 + later / levels.size());
    return levels[later % levels.size()];
}

std::int64_t winsOf(const Command &command, std::int64_t player) {
    return player <= neighbours::highestId ? neighbours::statistic(command, player, "wins")
                                           : command.rows.at({"user", player, "stats", "wins"}).number("c");
}

// A few of those who are past the player's next level.
ValueList friendsAhead(const Command &command) {
    constexpr std::size_t most = 4;
    const std::int64_t wins = command.row("stats", "wins").number("c");
    ValueList ahead;
    for (const Row *friendship : command.rows.all("user", command.player, "friends")) {
        const std::int64_t other = engine::convert::toInt64(friendship->place().key);
        if (ahead.size() == most || friendship->text("state") != "Friend" || winsOf(command, other) <= wins)
            continue;
        friends::show(command, other);
        ahead.add(other);
    }
    return ahead;
}

// Only the device knows whether the cards of the last game ever lay on the table.
bool wasLeftBeforeTheDeal(const Command &command, const Row &game) {
    return command.has("dealt") && command.text("dealt") != game.text("started") && game.number("debt") == 0;
}

void start(Command &command) {
    if (Row &left = command.secret("game"); left.exists()) {
        if (wasLeftBeforeTheDeal(command, left))
            command.rows.remove(left);
        else
            quit(command);
    }
    missions::renew(command); // for a player who rides past midnight without seeing the lobby
    const Value payout = command.tables.setting("fire_mode_payout");
    const Value level = nextLevel(command);
    command.secret("game").set("level", level).set("payout", payout).set("started", command.now);
    command.answer("level_type", level);
    command.answer("started", command.now);
    command.editedLevels.send(level.integer(), command.rows);
    command.answer("firemodePayout", payout);
    collections::layItems(command, command.secret("game"));
    command.answer("friendsCompleted", friendsAhead(command));
    tournament::tellGoal(command);
}

// How far the price has risen in this game.
int priceLevel(const Row &game, PowerupId powerUp) {
    if (powerUp == PowerupId::WildCard)
        return int(game.number(usesOf(powerUp)));
    return powerUp == PowerupId::Undo || powerUp == PowerupId::ExtraCards ? int(game.number(purchasesOf(powerUp))) : 1;
}

// The client has lowered its own stock or charged the price already, and reads the true state from the answer.
void payForUse(const Command &command, Row &game, PowerupId powerUp) {
    const std::vector<Amount> price = priceOf(command, powerUp, priceLevel(game, powerUp));
    game.add(usesOf(powerUp), 1);
    if (Row &stock = command.row(powerUp); stock.number("amount") > 0) {
        stock.add("amount", -1);
        return;
    }
    // Pocket cards are sold before a game, and those of the bar only in the shop.
    Command::require(powerUp == PowerupId::WildCard || powerUp == PowerupId::Undo || powerUp == PowerupId::ExtraCards,
                     "none left");
    game.add(purchasesOf(powerUp), 1);
    // A price in coins alone lowers the coins that the client reports at the end.
    if (price.size() == 1 && price[0].isOf(Currency::Coins))
        game.add("debt", price[0].count);
    else
        command.charge(price);
}

void usePowerUp(Command &command) {
    Row &game = runningGame(command);
    const auto powerUp = PowerupId(command.number("powerUpType"));
    payForUse(command, game, powerUp);
    count(command, Statistic::PowerUps);
    if (powerUp == PowerupId::WildCard)
        count(command, Statistic::Wilds);
    if (powerUp >= PowerupId::FirstPocketCard && powerUp <= PowerupId::LastPocketCard)
        count(command, Statistic::Pockets);
}

void payPhaseOne(Command &command) {
    const std::int64_t prize = command.number("rewardType");
    Command::require(prize >= PhaseOnePrize::CoinBonus && prize <= PhaseOnePrize::GunShot, "no such prize");
    Row &game = runningGame(command);
    const std::string card = "phase_one_prize_" + std::to_string(prize);
    Command::require(!game.number(card), "this prize was paid");
    game.set(card, 1);
    if (prize == PhaseOnePrize::PuzzlePiece)
        command.pay(setting(command, "phase_one_puzzle_reward"));
    if (prize == PhaseOnePrize::ClubStack)
        command.pay(setting(command, "phase_one_stack_reward"));
}

// The coins and points of these prizes are in the game's own.
void payQuickDraws(const Command &command) {
    std::vector<Value> prizes;
    for (const auto [id, prize] : command.tables.rows("quick_draw_prizes"))
        if (prize["active"].integer() == 1)
            prizes.push_back(prize);
    std::stable_sort(prizes.begin(), prizes.end(), [](const Value &left, const Value &right) {
        return left["sort_order"].integer() < right["sort_order"].integer();
    });
    const auto won = std::clamp<std::int64_t>(command.number("quickDrawRewards"), 0, std::int64_t(prizes.size()));
    count(command, Statistic::GalleryPrizes, won);
    for (std::int64_t i = 0; i < won; ++i) {
        std::vector<Amount> prize = readAmounts(prizes[std::size_t(i)]["payout"]);
        std::erase_if(prize, [](const Amount &amount) {
            return amount.isOf(Currency::Coins) || amount.isOf(Currency::TournamentPoints);
        });
        command.pay(prize);
    }
}

// A pocket card, or coins instead.
std::int64_t payChest(const Command &command) {
    if (Random::global().whole(0, 100) >= command.setting("chests_with_pocket_card")) {
        command.pay(setting(command, "chest_alt_payout"));
        return 0;
    }
    const auto pocket =
        PowerupId(Random::global().whole(int(PowerupId::FirstPocketCard), int(PowerupId::LastPocketCard) + 1));
    command.row(pocket).add("amount", 1);
    return int(pocket);
}

// All that the herds of this game have laid on the cards.
std::vector<Amount> herdRewards(const Command &command, const Row &game) {
    std::vector<Amount> laid;
    for (const auto &[herd, payout] :
         {std::pair{PowerupId::RewardHerd, "reward_herd_payout"}, {PowerupId::EventHerd, "event_reward_herd_payout"}})
        for (Amount amount : setting(command, payout)) {
            amount.count *= command.user().number("dev") == 1 ? herdsOfDeveloper : game.number(usesOf(herd));
            if (amount.count > 0)
                laid.push_back(amount);
        }
    return laid;
}

void payRewards(Command &command, const Row &game) {
    const auto arePoints = [](const Amount &amount) { return amount.isOf(Currency::TournamentPoints); };
    std::vector<Amount> streak = readAmounts(game.text("payout"));
    std::vector<Amount> points;
    std::ranges::copy_if(streak, std::back_inserter(points), arePoints);
    std::erase_if(streak, arePoints);
    // Tournament points are reported nowhere. Half of them lay on the cards, and are in the score.
    for (Amount &amount : points)
        amount.count /= 2;
    if (command.name == "GameAfterWin" && command.number("stampedeMode") == 1)
        command.pay(points);
    command.pay(limited(streak, command.text("streakReward")));
    command.pay(limited(herdRewards(command, game), command.text("powerupRewards")));
    if (command.name == "GameAfterWin")
        payQuickDraws(command);
    command.answer("chestPocket", command.number("chest") > 0 ? payChest(command) : 0);
}

void countWin(const Command &command) {
    Row &user = command.user();
    const std::int64_t streak = user.number("streak_ends") > command.now ? user.number("streak") : 0;
    user.set("streak", streak + 1).set("streak_ends", command.now + command.setting("win_streak_time"));
    command.personal().add("periodic_wins", 1);
    command.row("stats", "wins").add("c", 1);
    keepBest(command, Statistic::BestStreak, streak + 1);
    count(command, Statistic::Stampedes, command.number("stampedeMode") == 1);
    tournament::climbDailyLevel(command);
    collections::countWinForAll(command);
    if (user.number("alliance"))
        command.pay(setting(command, "club_win_reward"));
    if (Row &chosen = command.secret("chosen_level"); chosen.exists())
        command.rows.remove(chosen);
}

// The most points or coins that a game's report can claim: one limit holds for any game, the other grows with the
// seconds since its begin.
std::int64_t mostOfGame(const Command &command, std::string_view ofGame, std::string_view ofSecond) {
    const std::int64_t most = command.setting(ofGame);
    const std::int64_t seconds = command.now - command.secret("game").number("started");
    const bool isClockSetBack = seconds < 0; // by a player whose device is the server
    return isClockSetBack ? most : std::min(most, seconds * command.setting(ofSecond));
}

void countScore(Command &command) {
    const std::int64_t most = mostOfGame(command, "most_points_of_a_game", "most_points_of_a_second");
    const std::int64_t points =
        tournament::countGame(command, std::clamp<std::int64_t>(command.number("points"), 0, most));
    count(command, Statistic::Points, points);
    command.secret("last_game").set("points", points).set("ad_watched", 0);
}

void finish(Command &command) {
    Row &game = runningGame(command);
    // Nobody plays a game within a second. A program that reports a thousand of them gets nothing for any.
    if (game.number("started") == command.now) {
        countScore(command);
        return quit(command);
    }
    const bool isWin = command.name == "GameAfterWin";
    // Found less spent: it may be below 0.
    Row &coins = command.row(Currency::Coins);
    const std::int64_t coinsBefore = coins.number("amount");
    const std::int64_t found = std::clamp(command.number("coinsFound") + game.number("settled"),
                                          -std::max<std::int64_t>(coins.number("amount"), 0),
                                          mostOfGame(command, "most_coins_of_a_game", "most_coins_of_a_second"));
    coins.add("amount", found);
    count(command, Statistic::Games);
    payRewards(command, game);
    // All that the game's result lists: what was spent in the game was found, too.
    count(command, Statistic::CoinsFound, coins.number("amount") - coinsBefore + game.number("debt"));
    collections::creditItems(command, game);
    command.row(Currency::Experience).add("amount", command.setting(isWin ? "win_experience" : "loss_experience"));
    if (isWin)
        countWin(command);
    else
        command.user().set("streak", 0);
    countScore(command);
    tracks::countGame(command, isWin);
    ClubStacks::letNeighboursDraw(command);
    noteCounted(command, game);
    command.rows.remove(game);
}

void doublePoints(Command &command) {
    Row &game = command.secret("last_game");
    const std::int64_t points = game.number("points");
    Command::require(points > 0, "no points to double");
    Command::require(game.number("ad_watched"), "no advertisement was watched");
    tournament::addPoints(command, points);
    count(command, Statistic::Points, points);
    command.rows.remove(game);
    command.answer("points", points);
}

template <class Function> void forEachEmptyPocket(const Command &command, Function function) {
    for (int rank = int(PowerupId::FirstPocketCard); rank <= int(PowerupId::LastPocketCard); ++rank)
        if (Row &pocket = command.row(PowerupId(rank)); pocket.number("amount") <= 0)
            function(rank, pocket);
}

void fillPockets(Command &command) {
    Row &cards = command.row(Currency::PocketRefills);
    ValueList filled;
    forEachEmptyPocket(command, [&](int rank, Row &pocket) {
        if (cards.number("amount") <= 0)
            return;
        cards.add("amount", -1);
        pocket.set("amount", 1);
        filled.add(rank);
    });
    command.answer("converted", filled);
}

void buyPocket(Command &command) {
    const auto pocket = PowerupId(command.number("pocketType"));
    Command::require(pocket >= PowerupId::FirstPocketCard && pocket <= PowerupId::LastPocketCard,
                     "no such pocket card");
    Command::require(command.row(pocket).number("amount") <= 0, "this pocket isn't empty");
    command.charge(priceOf(command, pocket));
    command.row(pocket).add("amount", 1);
    command.answer("pocket", int(pocket));
}

void buyPockets(Command &command) {
    std::vector<Amount> price;
    forEachEmptyPocket(command, [&](int rank, Row &pocket) {
        std::ranges::copy(priceOf(command, PowerupId(rank)), std::back_inserter(price));
        pocket.set("amount", 1);
    });
    command.charge(price);
}

} // namespace

static const Handlers handlers{
    {"GameBefore", start},
    {"GamePowerupUse", usePowerUp},
    {"GamePhase1Prize", payPhaseOne},
    {"GameAfterWin", finish},
    {"GameAfterLoss", finish},
    {"GameQuit",
     [](Command &command) {
         runningGame(command);
         quit(command);
     }},
    {"GamePointsDoubled", doublePoints},
    {"PocketResolve", fillPockets},
    {"PocketBuy", buyPocket},
    {"PocketBuyAll", buyPockets},
};

} // namespace gameserver
