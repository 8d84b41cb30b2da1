#pragma once

#include "engine/value/ValueList.h"
#include "game/levels/PlayLevel.h"
#include "game/table/CardGame.h"

// Turns a level's layout into table cards, one round after another. A layout is JSON:
//
//     {"rounds": [[{"x": -90, "y": 0, "z": 3, "cardNum": 0, "face_down": 1}, …], …], "stacks": […]}
//
// A larger "z" lies on top, and a "cardNum" of 0 is taken from the deck. A card may also have "rot" (degrees), "suit"
// (a `Suit`; else a random one), "trap" (a `Trap`), "name" (for tutorials) and "chest" (whatever its value). "stacks"
// and a card's "stack" are the editor's.
class LevelLayoutCreator {
public:
    explicit LevelLayoutCreator(CardGame &game = CardGame::InPlayContext()) : _game(game) {}

    // The number of rounds. It is 0 when any part of the layout can't be played, and `problem` then tells why.
    int init(std::string_view layout);
    const std::string &problem() const { return _problem; }

    int getCardCount(int round) const; // 0 beyond the last round
    // Makes the next round's cards, with ranks from the deck.
    void setUpCards(int round);
    // Lets them join the game, ready to be dealt.
    PlayLevel::Round createLayout(int round);
    // Above every card of the round that was set up last.
    int highestZindex() const { return _highestZindex; }

private:
    CardGame &_game;
    engine::ValueList _roundObjects;
    std::string _problem;
    PlayLevel _level;
    int _highestZindex = 0;
};
