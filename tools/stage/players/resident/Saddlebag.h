#pragma once

#include "engine/object/Ref.h"

class Driver;
class PlayArea;
class PlayState;

namespace engine {
class Random;
}

namespace stage {

struct Habit;

// How a sensible player uses power-ups at the table: those of the bar at once, the others when the deck has run out and
// few cards are left. By taps, and never with what isn't in stock; only a few more cards may be bought for gems.
class Saddlebag {
public:
    Saddlebag(Driver &driver, engine::Random &chance, const Habit &habit)
        : _driver(driver), _chance(chance), _habit(habit) {}

    // Says whether a tap was made. For `CardPlayer::onOccasion`.
    bool help();

private:
    bool pickStreakReward();
    bool takeBackAMistake();
    bool useTheBar();
    bool playPocketCard(int kept);
    bool isPocketAccepted(int rank) const;
    int worthOfBridge(int rank, int kept) const;
    bool helpOutOfCards();
    bool tap(const char *path);

    Driver &_driver;
    engine::Random &_chance;
    const Habit &_habit;
    engine::Ref<PlayState> _game;
    bool _hasMistaken = false;
};

} // namespace stage
