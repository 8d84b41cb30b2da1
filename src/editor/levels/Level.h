#pragma once

#include "editor/levels/SaveStack.h"

#include <string>
#include <string_view>
#include <vector>

// A level's layout as records, the way its JSON holds them: the cards of each round, and the stacks of all rounds.
// What nobody replaces is written back as it was read, with the keys that the editor doesn't know.
class Level {
public:
    using Cards = std::vector<engine::ValueMap>;
    // All that it takes to put a stack on the table.
    struct Stack {
        Cards cards;
        engine::ValueMap record;
    };

    // One empty round; so has a text that is no layout.
    Level() = default;
    explicit Level(std::string_view layout);

    int roundCount() const { return int(_rounds.size()); }
    bool hasEmptyRound() const;
    // A card without a stack record is a stack of one, under an id of its own.
    std::vector<Stack> stacksOf(int round) const;
    // All that cards name or are given, in the order in which they come.
    std::vector<int> stackIds() const;
    std::string layout() const;

    // Updates the record with its id, or adds one. No record is ever removed.
    void addStack(const CardStack &stack);
    // An index past the last round adds a round.
    void saveRound(Cards cards, int index);
    void deleteRound(int index);

private:
    struct Round {
        Cards cards;
        std::vector<int> stackIds; // under which each card is shown
    };

    bool hasRound(int index) const { return index >= 0 && index < roundCount(); }
    void giveLooseCardsStacks();

    std::vector<Round> _rounds{1};
    std::vector<SaveStack> _stacks;
    engine::ValueMap _layout; // as it was read
};
