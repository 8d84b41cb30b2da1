#pragma once

#include "engine/object/Ref.h"

#include <functional>

class Driver;
class PlayState;

namespace stage {

// Plays the card game on the screen by real taps, for the line `play`. It waits for the deal and through every pause,
// closes dialogs that stay in its way, and spends a wild or pocket card only where the level's rule demands it. It
// throws a Failure when there is no game, or when the game doesn't go on.
class CardPlayer {
public:
    explicit CardPlayer(Driver &driver) : _driver(driver) {}

    // Fewer when the game ends, or when nothing fits and nothing is left to draw.
    void play(int moves);
    // For as long as each move gets rid of a card. Never fails, and does nothing unless a table awaits a move.
    void playOn();
    // Gives up when there is no move, and waits for the result.
    void playToEnd();
    // Goes through all that follows a game, without a video, until the last dialog is open or the scene has changed.
    void awaitResult();
    // The one in front, if there is any, by its close button or the back key.
    void closeDialog();

    // Asked before each move, when there is none left, and once a second while the game doesn't go on. It says whether
    // it did something, such as using a power-up.
    std::function<bool()> onOccasion = [] { return false; };

private:
    bool isTurn() const;
    bool awaitTurn(); // false once the game is over
    bool makeMove();  // false when there is none
    void draw();
    void tap(const char *path);

    Driver &_driver;
    engine::Ref<PlayState> _game;
};

} // namespace stage
