#pragma once

#include <cstdint>
#include <vector>

namespace gameserver {

class Command;
class Row;

// A player's four stacks of club cards, one for each suit, from the Ace up to the King. They stay from week to week. A
// card that a club mate plays lies on its stack at once, and is noted in the personal "pending_draws" until the game
// has shown it.
class ClubStacks {
public:
    ClubStacks(const Command &command, std::int64_t player) : _command(command), _player(player) {}

    std::int64_t top(int stack) const; // stacks count from 1
    std::vector<int> unfinished() const;

    std::int64_t raise(int stack) const; // gives the new top card
    void raiseFor(int stack, std::int64_t clubMate) const;
    void forgetFriendlyDraws() const;
    void restart() const;

    // The game gets the stacks and the friendly draws, which others may have changed.
    void send() const;

    // Neighbours in the player's club play a card for the player now and then. This plays those that are due; call it
    // only where the club's screen can't be in the middle of a draw.
    static void letNeighboursDraw(const Command &command);

private:
    Row &row(int stack) const;
    Row &personal() const;

    const Command &_command;
    std::int64_t _player;
};

} // namespace gameserver
