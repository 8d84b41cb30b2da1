/*
 * Holds a level's layout between reading and writing its JSON. The constructor splits it into
 * rounds and stack records, then gives an id to each card that has no record. Those ids live
 * beside the cards in Round::stackIds and not in the cards themselves, so layout() writes
 * untouched cards back unchanged. stacksOf joins both halves again for one round, while addStack
 * and saveRound take over what was edited.
 */
#include "editor/levels/Level.h"

#include "editor/cards/CardStack.h"
#include "engine/value/Json.h"
#include "engine/value/ValueList.h"

#include <algorithm>
#include <set>

using namespace engine;

namespace {

int stackOf(const ValueMap &card) {
    return int(card["stack"].integer());
}

Level::Cards getCards(const ValueList &cardObjects) {
    Level::Cards cards;
    for (const Value &card : cardObjects)
        cards.push_back(card.map());
    return cards;
}

// Spaced like a new stack, for the cards that it may get.
ValueMap plainStack(int id) {
    return {{"id", id},           {"offsetX", 0},   {"offsetY", 20},       {"accelerationX", 0},
            {"accelerationY", 0}, {"rotOffset", 0}, {"rotAcceleration", 0}};
}

} // namespace

Level::Level(std::string_view layout) : _layout(json::decode(layout).map()) {
    int index = 0;
    // Index 0 replaces the empty round that _rounds starts with; each later index is one past the
    // end and adds a round.
    for (const Value &round : _layout["rounds"].list())
        saveRound(getCards(round.list()), index++);
    for (const Value &stack : _layout["stacks"].list())
        _stacks.emplace_back(stack.map());
    // Has to come last, as it compares the cards of all rounds with all the records.
    giveLooseCardsStacks();
}

// Their ids are set aside at once, also in rounds that are shown later or never, so that no new stack gets one of them.
void Level::giveLooseCardsStacks() {
    std::set<int> recorded;
    for (const SaveStack &stack : _stacks)
        recorded.insert(stack.id);
    const std::vector<int> named = stackIds();
    int free = 0;
    for (Round &round : _rounds)
        for (std::size_t i = 0; i < round.cards.size(); ++i) {
            // Without the check for the key, a card that names no stack could land in the record
            // whose id equals the number read from the missing value.
            if (round.cards[i].has("stack") && recorded.contains(round.stackIds[i]))
                continue;
            // With records 1 and 3 and a card naming 2, which has no record, the first id given is
            // 4. The counter never goes back, so two such cards get 4 and 5 even if both name 2.
            do
                ++free;
            while (recorded.contains(free) || std::ranges::count(named, free) > 0);
            round.stackIds[i] = free;
        }
}

bool Level::hasEmptyRound() const {
    return std::ranges::any_of(_rounds, [](const Round &round) { return round.cards.empty(); });
}

std::vector<Level::Stack> Level::stacksOf(int index) const {
    if (!hasRound(index))
        return {};
    const Round &round = _rounds[std::size_t(index)];
    std::set<int> waiting(round.stackIds.begin(), round.stackIds.end());
    std::vector<Stack> stacks;
    const auto add = [&](int id, const ValueMap &record) {
        // Each id is used up by its first call. That skips records without cards in this round,
        // and keeps the second loop below to ids that have no record.
        if (waiting.erase(id) == 0)
            return;
        Stack &stack = stacks.emplace_back(Stack{{}, record});
        for (std::size_t i = 0; i < round.cards.size(); ++i)
            if (round.stackIds[i] == id)
                stack.cards.emplace_back(round.cards[i].deepCopy()).set("stack", id);
    };
    for (const SaveStack &stack : _stacks)
        add(stack.id, stack.stack);
    for (const int id : round.stackIds)
        add(id, plainStack(id));
    return stacks;
}

std::vector<int> Level::stackIds() const {
    std::vector<int> ids;
    std::set<int> known;
    for (const Round &round : _rounds)
        for (std::size_t i = 0; i < round.cards.size(); ++i)
            for (const int id : {stackOf(round.cards[i]), round.stackIds[i]})
                if (known.insert(id).second)
                    ids.push_back(id);
    return ids;
}

std::string Level::layout() const {
    ValueList rounds, stacks;
    for (const Round &round : _rounds)
        rounds.add(ValueList(std::vector<Value>(round.cards.begin(), round.cards.end())));
    for (const SaveStack &stack : _stacks)
        stacks.add(stack.stack);
    ValueMap layout{{"rounds", rounds}, {"stacks", stacks}};
    // Rounds and stacks are already set, so the old ones in _layout are passed over and just the
    // other keys are carried along.
    for (const auto [key, value] : _layout)
        if (!layout.has(key))
            layout.set(key, value);
    return json::encode(layout);
}

void Level::addStack(const CardStack &stack) {
    if (const auto known = std::ranges::find(_stacks, stack.id(), &SaveStack::id); known != _stacks.end())
        known->updateStack(stack);
    else
        _stacks.emplace_back(stack);
}

void Level::saveRound(Cards cards, int index) {
    // An index that is not in use adds the round at the end, not at that index: with two rounds, 7
    // makes the third.
    Round &round = hasRound(index) ? _rounds[std::size_t(index)] : _rounds.emplace_back();
    round = {std::move(cards), {}};
    for (const ValueMap &card : round.cards)
        round.stackIds.push_back(stackOf(card));
}

void Level::deleteRound(int index) {
    if (hasRound(index))
        _rounds.erase(_rounds.begin() + index);
}
