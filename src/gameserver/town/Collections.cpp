/*
 * Runs the collection events, from items laid in a game to payouts, and the goal that all players
 * share. layItems notes the laid items in the game's row, creditItems checks the client's report
 * against that note and fills the stock, and a full set leaves the stock through takeItems, paid
 * at once by turnIn or sent as a letter. Stock and turn-in counts are kept per run. For the shared
 * goal, countWinForAll marks the run that the player helped, and settleGoals clears the mark and
 * rewards once the run is over.
 */
#include "gameserver/town/Collections.h"

#include "engine/value/Json.h"
#include "engine/value/Random.h"
#include "gameserver/commands/Command.h"
#include "gameserver/people/Letter.h"
#include "gameserver/people/Neighbours.h"
#include "gameserver/protocol/Form.h"
#include "gameserver/rules/Condition.h"
#include "gameserver/town/Entry.h"

#include <algorithm>

namespace gameserver::collections {

using engine::Value;
using engine::ValueList;

namespace {

std::vector<Value> itemsOf(const Command &command, const Run &run) {
    std::vector<Value> items;
    for (const auto [id, item] : command.tables.rows("collection_items"))
        if (item["collection_id"].integer() == run.subtype)
            items.push_back(item);
    return items;
}

// The key joins item and run: item 12 in run 345 has the row "12|345", so what is left from one
// run doesn't count for the next.
Row &stockOf(const Command &command, const Run &run, const Value &itemId) {
    return command.row("collection_items", std::to_string(itemId.integer()) + "|" + std::to_string(run.id));
}

bool isLacking(const Command &command, const Run &run, const Value &item) {
    return stockOf(command, run, item["id"]).number("amount") < item["amount_required"].integer();
}

bool hasAllItems(const Command &command, const Run &run) {
    const std::vector<Value> items = itemsOf(command, run);
    // none_of is true for an empty list, so without this check a collection that has no items
    // would count as complete and pay out up to the limit.
    return !items.empty() &&
           std::ranges::none_of(items, [&](const Value &item) { return isLacking(command, run, item); });
}

Row &progressOf(const Command &command, const Run &run) {
    return command.row("collections", std::to_string(run.subtype));
}

// The player's own row has the count of one run only, and a game may bring items of the run before.
Row &turnInsOf(const Command &command, const Run &run) {
    return command.secret("turn_ins", std::to_string(run.id));
}

// What was taken away of an item stands beside that count.
std::string leftColumn(std::int64_t item) {
    return "left_" + std::to_string(item);
}

bool isAtLimit(const Command &command, const Run &run) {
    return turnInsOf(command, run).number("count") >=
           command.tables.cell("collections", run.subtype, "event_max").integer();
}

// Gives the payout, which is still to be paid.
Value takeItems(const Command &command, const Run &run) {
    // Callers check hasAllItems first, since nothing here keeps an amount from going below 0.
    // Surplus stays: 5 held with 3 required leaves 2.
    for (const Value &item : itemsOf(command, run))
        stockOf(command, run, item["id"]).add("amount", -item["amount_required"].integer());
    const std::int64_t turnIns = turnInsOf(command, run).add("count", 1).number("count");
    // The event count is copied from the per-run row, not added to the old one here, which may
    // belong to another run.
    progressOf(command, run)
        .add("completions", 1)
        .set("event_completion_count", turnIns)
        .set("last_completion_event", run.id);
    return command.tables.cell("collections", run.subtype, "payout");
}

bool laysItems(const Command &command, const Run &run) {
    return run.type == EventType::PlayerCollection && !isAtLimit(command, run) &&
           Condition(command.tables.cell("events", int(run.type), "join_req")).isMet(command);
}

// The id of each item; several times for one that the player still lacks.
std::vector<Value> lotsOf(const Command &command, const Run &run) {
    // With a weight of 3, a lacking item A and a complete item B give A, A, A, B, so A has three
    // of the four lots. The minimum of 1 keeps lacking items in the draw when the setting is 0 or
    // less.
    const auto ofLacking = std::size_t(std::max<std::int64_t>(1, command.setting("collection_lacking_item_weight")));
    std::vector<Value> lots;
    for (const Value &item : itemsOf(command, run))
        lots.insert(lots.end(), isLacking(command, run, item) ? ofLacking : 1, item["id"].integer());
    return lots;
}

} // namespace

// --- In a game, whose row notes each item as [collection, item, run] ---

void layItems(Command &command, Row &game) {
    ValueList noted, told;
    for (const Run &run : command.calendar.running(command.now)) {
        // The lots are made once per run, so items drawn in this game don't change the weights.
        // Only the game's note keeps the run id, which creditItems needs to find the right stock.
        const std::vector<Value> lots = laysItems(command, run) ? lotsOf(command, run) : std::vector<Value>();
        for (int i = 0; !lots.empty() && i < command.setting("collection_items_of_a_game"); ++i) {
            const Value item = lots[std::size_t(engine::Random::global().whole(0, int(lots.size())))];
            noted.add(ValueList{run.subtype, item, run.id});
            told.add(ValueList{run.subtype, item});
        }
    }
    game.set("items", engine::json::encode(noted));
    command.answer("collectionPieces", told);
}

void creditItems(const Command &command, const Row &game) {
    if (!command.has("collectedItems"))
        return;
    std::vector<std::int64_t> found;
    for (const Value &pair : readJson(command.text("collectedItems")).list())
        found.push_back(pair[1].integer());
    for (const Value &laid : readJson(game.text("items")).list()) {
        const auto find = std::ranges::find(found, laid[1].integer());
        const auto run = command.calendar.find(laid[2].integer());
        if (find == found.end() || !run)
            continue;
        // A reported item is used up by one laid item: laid 5, 5, 7 and reported 5, 7, 7 credit
        // one 5 and one 7.
        found.erase(find);
        stockOf(command, *run, laid[1]).add("amount", 1);
        if (!run->isOn(command.now)) // it ended during the game
            sendUnclaimedPayouts(command, *run);
    }
}

// --- Turning in ---

void turnIn(Command &command, const Run &run) {
    Command::requireUnclaimed(!isAtLimit(command, run));
    Command::requireUnclaimed(hasAllItems(command, run), "items are missing");
    const Value payout = takeItems(command, run);
    command.pay(readAmounts(payout));
    command.answer("paid", readJson(payout.text()));
}

// A wrong clock may have put the player before a run's start, or have had its end settled too early.
void scrapItems(Command &command) {
    for (Row *item : command.rows.all("user", command.player, "collection_items")) {
        const auto run = command.calendar.find(item->number("event_id"));
        if (run && command.now < run->end)
            continue;
        // Full sets go first, as they lower the amount that is then noted as left: if one set can
        // be paid, 5 held with 3 required leave 2, which resume can bring back.
        if (run) {
            sendUnclaimedPayouts(command, *run);
            turnInsOf(command, *run).add(leftColumn(item->number("type")), item->number("amount"));
        }
        command.rows.remove(*item);
    }
    command.answer("paid", ValueList());
}

void begin(const Command &command, const Run &run) {
    if (Row &progress = progressOf(command, run); progress.exists())
        progress.set("event_completion_count", 0);
}

void resume(const Command &command, const Run &run) {
    Row &turnIns = turnInsOf(command, run);
    if (Row &progress = progressOf(command, run); progress.exists())
        progress.set("event_completion_count", turnIns.number("count"));
    for (const Value &item : itemsOf(command, run))
        if (const std::string left = leftColumn(item["id"].integer()); turnIns.number(left) > 0) {
            stockOf(command, run, item["id"]).add("amount", turnIns.number(left));
            // Emptied so that another resume doesn't add the same items again.
            turnIns.set(left, 0);
        }
}

void sendUnclaimedPayouts(const Command &command, const Run &run) {
    // Each round lowers the stock and raises the count through takeItems, so the loop ends at the
    // limit or at the first missing item. With a limit of 3 and five full sets, three letters go
    // out.
    while (!isAtLimit(command, run) && hasAllItems(command, run))
        Letter{.body = keyOf(LetterText::Collection), .attachment = takeItems(command, run), .time = run.end}.post(
            command);
}

// --- The goal of all players ---

void countWinForAll(const Command &command) {
    if (const auto run = command.calendar.running(EventType::GlobalGoal, command.now)) {
        Entry(command, *run).add(1);
        command.secret("goals_helped", std::to_string(run->id)).set("run", run->id);
    }
}

// A run can end twice for a player whose clock was put right in between.
static void sendTiersReached(const Command &command, const Run &run) {
    const Entry entry(command, run);
    const std::int64_t sum = command.rows.sumOfScores(run.id) + neighbours::total(entry);
    Row &sent = command.secret("goal_tiers_sent", std::to_string(run.id));
    for (const auto [id, tier] : command.tables.rows("tiered_rewards")) {
        // All tiers up to the sum are sent, not just the highest: a sum of 2500 reaches tiers at
        // 1000 and 2000 but not 3000. The row of sent ids stays when settleGoals removes its mark,
        // so a second end sends only tiers that are new.
        if (tier["group_id"] != entry.type["reward_id"] || tier["cohort_min"].integer() > sum || sent.number(id))
            continue;
        sent.set(id, 1);
        Letter{.body = keyOf(LetterText::GlobalGoal),
               .words = {{"goal", tier["cohort_min"]}},
               .attachment = tier["payout"],
               .time = run.end}
            .post(command);
    }
}

void settleGoals(const Command &command) {
    for (Row *helped : command.rows.all("server", command.player, "goals_helped")) {
        const auto run = command.calendar.find(helped->number("run"));
        // The mark waits until the run is over; if the calendar doesn't find the run, it is
        // removed without a letter.
        if (run && command.now < run->end)
            continue;
        command.rows.remove(*helped);
        if (run)
            sendTiersReached(command, *run);
    }
}

} // namespace gameserver::collections
