// The weekly club event: cards are drawn onto four stacks, full stacks become an item, and five items a prize and the
// club's points. Items belong to their week.
#include "contract/Rank.h"
#include "engine/value/Random.h"
#include "gameserver/commands/Handlers.h"
#include "gameserver/people/ClubStacks.h"
#include "gameserver/people/Friends.h"
#include "gameserver/people/Neighbours.h"
#include "gameserver/protocol/Form.h"
#include "gameserver/rules/Statistics.h"
#include "gameserver/town/ClubWeek.h"
#include "gameserver/town/Leaderboard.h"

#include <algorithm>

namespace gameserver {

using engine::Random;
using engine::Value;
using engine::ValueList;

namespace {

// The neighbours have their turn before the stacks and the leaderboard are read, so that the
// answer is made after their moves.
void sendInfo(Command &command) {
    const ClubWeek week(command);
    week.updateNeighbours();
    week.club.send();
    ClubStacks::letNeighboursDraw(command);
    ClubStacks(command, command.player).send();
    command.rows.refresh("user", command.player, "club_collection_items");

    const Leaderboard board(week.entry);
    command.answer("rank", board.show(board.own()));
    command.answer("leader", ValueList{board.show(board.all().front())});
}

// --- Drawing ---

// The club mates who need just that card next. Neighbours, who have no stacks, do by chance, and come after people.
std::vector<std::int64_t> findMatches(const ClubWeek &week, int stack, std::int64_t card) {
    // A mate fits whose stack stands one below the drawn card: after a 5, those with a 4 on top.
    // Neighbours roll a card for this instead. The player's own stack is left out.
    const Command &command = week.command;
    std::vector<std::int64_t> mates;
    for (const Row *member : week.club.members()) {
        const std::int64_t mate = member->number("userid");
        if (mate <= neighbours::highestId ? Random::global().whole(Rank::Ace, Rank::King) + 1 == card
                                          : mate != command.player && ClubStacks(command, mate).top(stack) + 1 == card)
            mates.push_back(mate);
    }
    // Shuffled before the people are moved to the front: the stable partition keeps the chance
    // order within both groups.
    Random::global().shuffle(mates);
    std::ranges::stable_partition(mates, [](std::int64_t mate) { return mate > neighbours::highestId; });
    // The cut falls on neighbours first. With 2 people, 3 neighbours and a limit of 3, both people
    // stay and one neighbour, chosen by chance.
    mates.resize(std::min(mates.size(), std::size_t(command.setting("club_draw_matches_most"))));
    return mates;
}

void draw(Command &command) {
    const ClubWeek week(command);
    const ClubStacks stacks(command, command.player);
    Row &cards = command.row(Currency::ClubDraws);
    // Taken before the card is raised, so that only a stack with room can be picked.
    std::vector<int> open = stacks.unfinished();
    Command::require(cards.number("amount") > 0, "none left");
    Command::require(!open.empty(), "the stacks are full");
    cards.add("amount", -1);
    count(command, Statistic::ClubCardsDrawn);
    week.counters(command.player).add("draws", 1);

    // Each unfinished stack is equally likely, however far it has come.
    const int stack = Random::global().pick(open);
    const std::int64_t card = stacks.raise(stack);
    ValueList matches;
    for (const std::int64_t mate : findMatches(week, stack, card)) {
        // Only people have a stack to raise. The player earns one of the match currency for every
        // match, neighbours included.
        if (mate > neighbours::highestId)
            ClubStacks(command, mate).raiseFor(stack, command.player);
        command.row(Currency(command.setting("match_currency"))).add("amount", 1);
        friends::show(command, mate);
        matches.add(mate);
    }
    // Sent after the matches are settled, with the card just drawn on its stack.
    stacks.send();
    command.answer("stack", stack);
    command.answer("value", card);
    command.answer("matches", matches);
}

void confirmFriendlyDraws(Command &command) {
    // The friendly draws are those that mates' matches have put on the player's stacks. They are
    // forgotten first, so that the stacks go out without them.
    const ClubStacks stacks(command, command.player);
    stacks.forgetFriendlyDraws();
    stacks.send();
}

// --- Turning in ---

// A developer may try another one than the run's.
std::int64_t collectionOf(const Command &command, const Run &run) {
    // Items and prize both ask here, so that a forced collection is used for both.
    const std::int64_t forced = command.user().number("dev") == 1 ? command.user().number("force_club") : 0;
    return forced > 0 ? forced : run.subtype;
}

// The player's row of each item.
std::vector<Row *> itemsOf(const Command &command, const Run &run) {
    // The key joins the item and the run, such as "7|12" for item 7 in run 12. That keeps the
    // weeks apart. Items that the player has none of are listed too, and count as lacking.
    std::vector<Row *> items;
    for (const auto [id, item] : command.tables.rows("club_collection_items"))
        if (item["collection"].integer() == collectionOf(command, run))
            items.push_back(&command.row("club_collection_items", std::string(id) + "|" + std::to_string(run.id)));
    return items;
}

bool isLacking(const Row *item) {
    return item->number("amount") <= 0;
}

// Takes as many of each item as make whole collections, at most so many, and tells how many those were.
std::int64_t takeCollections(const Command &command, const Run &run, std::int64_t most) {
    const std::vector<Row *> items = itemsOf(command, run);
    // Without items nothing would lower the limit below, and the caller would be told of as many
    // collections as it allowed.
    if (items.empty() || std::ranges::any_of(items, isLacking))
        return 0;
    // The scarcest item decides: of 3, 5 and 2 pieces two collections are taken, which leaves 1, 3
    // and 0.
    for (const Row *item : items)
        most = std::min(most, item->number("amount"));
    for (Row *item : items)
        item->add("amount", -most);
    return most;
}

Value prizeOf(const Command &command, const Run &run) {
    return command.tables.cell("club_collections", collectionOf(command, run), "payout");
}

void turnInStacks(Command &command) {
    const ClubWeek week(command);
    const ClubStacks stacks(command, command.player);
    // Thrown as claimed already, since another device may have turned the same stacks in.
    Command::requireUnclaimed(stacks.unfinished().empty(), "the stacks aren't full");
    // At least 1, or else a player who lacks every item would have no lots to draw from.
    const auto ofLacking = std::size_t(std::max<std::int64_t>(1, command.setting("club_lacking_item_weight")));
    std::vector<Row *> lots;
    // An item that is lacking gets more lots. With a weight of 3 and two of five items lacking,
    // there are 2 * 3 + 3 = 9 lots, and each lacking item wins with 3 of them.
    for (Row *item : itemsOf(command, week.entry.run))
        lots.insert(lots.end(), isLacking(item) ? ofLacking : 1, item);
    Command::require(!lots.empty(), "the collection has no items");
    // Emptied only after the checks. The stacks are then unfinished again, so a second request is
    // refused.
    stacks.restart();
    count(command, Statistic::ClubItems);
    command.answer("item_type", Random::global().pick(lots)->add("amount", 1).number("type"));
}

void turnInCollection(Command &command) {
    const ClubWeek week(command);
    // This call does the taking, not just a test: with a limit of 1 it returns 1 when it has
    // removed one of each item, and 0 when it has touched nothing.
    Command::requireUnclaimed(takeCollections(command, week.entry.run, 1) == 1, "items are missing");
    week.countCompletion();
    count(command, Statistic::ClubCollections);
    const Value prize = prizeOf(command, week.entry.run);
    command.pay(readAmounts(prize));
    command.answer("paid", readJson(prize.text()));
}

// --- The items of other weeks ---

// Adds a reward so many times to the tokens, of which each kind stands once.
void addTokens(engine::ValueMap &tokens, const Value &reward, std::int64_t times) {
    for (const Value &token : readJson(reward.text()).list())
        for (const Amount &amount : readAmounts(ValueList{token})) {
            // Row set, row and column together tell where an amount goes, so rewards for the same
            // place share one token.
            const std::string kind = amount.rowSet + "|" + amount.rowKey + "|" + amount.column;
            // Adds to what the kind has so far: 40 coins three times and then 10 coins twice give
            // 120 and then 140.
            token.map().set("target", tokens[kind]["target"].integer() + amount.count * times);
            tokens.set(kind, token);
        }
}

// A whole collection still pays its prize, though no points. A wrong clock may have put the player before a week's
// start: its items stay.
void scrap(Command &command) {
    engine::ValueMap tokens;
    for (Row *item : command.rows.all("user", command.player, "club_collection_items")) {
        // A run that the calendar no longer knows has no collection to complete, so its items all
        // go piece by piece.
        const auto run = command.calendar.find(item->number("schedule_id"));
        if (run && command.now < run->end)
            continue;
        constexpr auto all = std::numeric_limits<std::int64_t>::max();
        // The first row of a run takes the whole collections out of all its items. After that at
        // least one item is at 0, so the run's later rows find no collection and it isn't paid
        // twice.
        if (const std::int64_t whole = run ? takeCollections(command, *run, all) : 0)
            addTokens(tokens, prizeOf(command, *run), whole);
        // What is left over is paid by the piece. The amount is read only now, after the
        // collections have been taken from it.
        if (!isLacking(item))
            addTokens(tokens, command.tables.setting("club_item_scrap_payout"), item->number("amount"));
        // Rows at 0 go too, so that the next scrapping doesn't meet them again.
        command.rows.remove(*item);
    }
    ValueList paid;
    for (const auto [kind, token] : tokens)
        paid.add(token);
    // Paid from the same list that the answer shows, so that the two agree.
    command.pay(readAmounts(paid));
    command.answer("paid", paid);
}

} // namespace

static const Handlers handlers{
    {"ClubInfo", sendInfo, Effect::Notes},
    {"ClubCollectionDraw", draw},
    {"ClubCollectionConfirm", confirmFriendlyDraws, Effect::Notes},
    {"ClubCollectionComplete", turnInStacks},
    {"ClubCollectionCompleteAll", turnInCollection},
    {"ClubCollectionScrap", scrap},
};

} // namespace gameserver
