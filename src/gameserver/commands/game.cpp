// A game from its start to its pay. The server remembers the running game and pays it once, whatever the client sends.
#include "engine/value/Convert.h"
#include "engine/value/Json.h"
#include "engine/value/Random.h"
#include "gameserver/commands/Command.h"
#include "gameserver/commands/Handlers.h"
#include "gameserver/rules/Standing.h"

#include <algorithm>
#include <cmath>

namespace gameserver {

using engine::Random;
using engine::Value;
using engine::ValueList;
using engine::ValueMap;

namespace {

constexpr std::int64_t mostPoints = 100'000'000; // nobody gets near it in one game
constexpr int rewardHerds = 10;                  // nor do more of them pass

Row &runningGame(const Command &command) {
    Row &game = command.secret("game");
    Command::require(game.exists(), "no game is running");
    return game;
}

std::vector<Amount> setting(const Command &command, std::string_view name) {
    return readAmounts(command.tables.setting(name));
}

// What the client says it earned, but no more than was to be had.
std::vector<Amount> limited(std::vector<Amount> offered, std::string_view reported, int times = 1) {
    const Value tokens = engine::json::decode(reported);
    Command::require(reported.empty() || tokens.isList(), "broken form: a reward");
    const std::vector<Amount> earned = readAmounts(tokens);
    for (Amount &amount : offered) {
        std::int64_t count = 0;
        for (const Amount &one : earned)
            if (one.isOfSameKind(amount))
                count = std::clamp<std::int64_t>(count + one.count, 0, amount.count * times);
        amount.count = count;
    }
    return offered;
}

bool isCoins(const Amount &amount) {
    return amount.rowSet == "currencies" && amount.rowKey == "2";
}

// Coins that were spent in a game come off its result. A game without one still owes them.
void quit(Command &command) {
    Row &game = command.secret("game");
    Row &coins = command.row("currencies", "2");
    coins.add("amount", -std::clamp<std::int64_t>(game.number("debt"), 0, coins.number("amount")));
    command.user().set("streak", 0);
    command.rows.remove(game);
}

// Players go through the levels in their order, one for each win, and begin anew after the last.
Value nextLevel(const Command &command) {
    ValueList levels;
    for (const auto [id, level] : command.tables.rows("levels"))
        if (level["status"].text() == "Approved")
            levels.add(level["id"]);
    Command::require(!levels.empty(), "there are no levels");
    return levels[std::size_t(command.row("stats", "wins").number("c")) % levels.size()];
}

void start(Command &command) {
    if (command.secret("game").exists())
        quit(command);
    const Value payout = command.tables.setting("fire_mode_payout");
    const Value level = nextLevel(command);
    command.secret("game").set("level", level).set("payout", payout);
    command.answer("level_type", level);
    command.answer("firemodePayout", payout);
    command.answer("collectionPieces", ValueList());
    command.answer("friendsCompleted", ValueList());
    const std::int64_t score = standing::score(command);
    const Value next = standing::describe(command, score)["tiers"]["ahead"][0];
    command.answer("nextId", next.isNone() ? Value(-1) : next["id"]);
    command.answer("pointsToNext", next.isNone() ? Value(0) : Value(next["enter_score"].integer() - score));
}

// The client has lowered its own stock or charged the price already, and reads the true state from the answer.
void usePowerUp(Command &command) {
    Row &game = runningGame(command);
    const std::int64_t type = command.number("powerUpType");
    Row &stock = command.row("power_ups", command.text("powerUpType"));
    if (stock.number("amount") > 0) {
        stock.add("amount", -1);
        return;
    }
    constexpr int undo = 10; // its purchases are counted with this one
    const int purchases = std::max(int(command.number("powerUpUses")) - (type == undo), 0);
    const auto price = readAmounts(command.tables.cell("power_ups", type, "in_game_cost"), purchases);
    Command::require(!price.empty(), "none left");
    // A price in coins alone lowers the coins that the client reports at the end.
    if (price.size() == 1 && isCoins(price[0]))
        game.add("debt", price[0].count);
    else
        command.charge(price);
}

void payPhaseOne(Command &command) {
    Row &game = runningGame(command);
    const std::string card = "phase_one_prize_" + std::to_string(command.number("rewardType"));
    Command::require(!game.number(card), "this prize was paid");
    game.set(card, 1);
    if (command.number("rewardType") == 1)
        command.pay(setting(command, "phase_one_puzzle_reward"));
    if (command.number("rewardType") == 2)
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
    for (std::int64_t i = 0; i < won; ++i) {
        std::vector<Amount> prize = readAmounts(prizes[std::size_t(i)]["payout"]);
        std::erase_if(prize, isCoins);
        command.pay(prize);
    }
}

// A pocket card, or coins instead.
std::int64_t payChest(const Command &command) {
    const std::int64_t rank = Random::global().whole(1, 10);
    if (rank > 1)
        command.row("power_ups", std::to_string(rank)).add("amount", 1);
    else
        command.pay(setting(command, "chest_alt_payout"));
    return rank > 1 ? rank : 0;
}

void payRewards(Command &command, const Row &game) {
    std::vector<Amount> streak = readAmounts(game.text("payout"));
    std::vector<Amount> points;
    for (const Amount &amount : streak)
        if (amount.rowSet == "currencies" && amount.rowKey == "5")
            points.push_back(amount);
    // Tournament points are reported nowhere.
    if (command.name == "GameAfterWin" && command.number("stampedeMode") == 1)
        command.pay(points);
    std::erase_if(streak, [&](const Amount &amount) { return amount.rowSet == "currencies" && amount.rowKey == "5"; });
    command.pay(limited(streak, command.text("streakReward")));

    std::vector<Amount> herds = setting(command, "reward_herd_payout");
    for (const Amount &amount : setting(command, "event_reward_herd_payout"))
        herds.push_back(amount);
    command.pay(limited(herds, command.text("powerupRewards"), rewardHerds));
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
}

void countScore(const Command &command, std::int64_t points) {
    constexpr int day = 24 * 60 * 60;
    Row &highest = command.row("stats", "highest_daily_score");
    const std::int64_t today = command.now / day;
    if (highest.number("day") != today || highest.number("c") < points)
        highest.set("c", points).set("day", today);
    standing::add(command, points);
}

void finish(Command &command) {
    Row &game = runningGame(command);
    const bool isWin = command.name == "GameAfterWin";
    // Found less spent: it may be below 0.
    Row &coins = command.row("currencies", "2");
    coins.add("amount", std::clamp(command.number("coinsFound"), -std::max<std::int64_t>(coins.number("amount"), 0),
                                   command.setting("most_coins_of_a_game")));
    payRewards(command, game);
    command.row("currencies", "3").add("amount", command.setting(isWin ? "win_experience" : "loss_experience"));
    if (isWin)
        countWin(command);
    else
        command.user().set("streak", 0);

    const std::int64_t points = std::clamp<std::int64_t>(command.number("points"), 0, mostPoints);
    const std::int64_t score = standing::score(command);
    command.answer("oldTotalScore", score);
    command.answer("totalScore", score + points);
    command.answer("oldTierInfo", standing::describe(command, score));
    command.answer("tierInfo", standing::describe(command, score + points));
    countScore(command, points);
    command.rows.remove(game);
}

void doublePoints(Command &command) {
    Row &standing = command.secret("standing");
    const std::int64_t points = standing.number("last_points");
    Command::require(points > 0, "no points to double");
    standing.add("score", points).set("last_points", 0);
    command.answer("points", points);
}

void showLeaderboard(Command &command) {
    const std::int64_t score = standing::score(command);
    const auto reported = engine::convert::parseNumber(command.text("pointsEarned")); // a decimal, such as "1.2E+07"
    Command::require(reported && std::isfinite(*reported), "broken form: pointsEarned");
    const auto earned = std::int64_t(std::clamp(*reported, 0.0, double(score)));
    const std::string name = command.user().text("name");
    const std::string id = std::to_string(command.player);
    const Value rank = standing::describe(command, score)["status"]["rank"];
    command.answer(
        "scores",
        ValueList{ValueMap{{"objectid", id}, {"rank", rank}, {"delta", earned}, {"name", name}, {"score", score}}});
    command.answer("prevScore", score - earned);
    command.answer("currentScore", score);
    command.answer("objectId", id);
    command.answer("name", name);
}

// Pocket cards, one of each rank from 2 to 9.
template <class Function> void forEachEmptyPocket(const Command &command, Function function) {
    for (int rank = 2; rank <= 9; ++rank)
        if (Row &pocket = command.row("power_ups", std::to_string(rank)); pocket.number("amount") <= 0)
            function(rank, pocket);
}

void fillPockets(Command &command) {
    Row &cards = command.row("currencies", "10");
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
    const std::int64_t rank = command.number("pocketType");
    Command::require(rank >= 2 && rank <= 9, "no such pocket card");
    command.charge(readAmounts(command.tables.cell("power_ups", rank, "in_game_cost")));
    command.row("power_ups", std::to_string(rank)).add("amount", 1);
    command.answer("pocket", rank);
}

void buyPockets(Command &command) {
    forEachEmptyPocket(command, [&](int rank, Row &pocket) {
        command.charge(readAmounts(command.tables.cell("power_ups", rank, "in_game_cost")));
        pocket.set("amount", 1);
    });
}

} // namespace

const Handlers &gameCommands() {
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
        {"EventAnimatedLeaderboard", showLeaderboard},
        {"EventTierInfo",
         [](Command &command) { command.answer("result", standing::describe(command, standing::score(command))); }},
        {"PocketResolve", fillPockets},
        {"PocketBuy", buyPocket},
        {"PocketBuyAll", buyPockets},
    };
    return handlers;
}

} // namespace gameserver
