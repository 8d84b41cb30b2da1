#pragma once

#include "engine/object/Ref.h"

class Driver;
class PlayArea;
class PlayState;

namespace engine {
class Random;
}

namespace stage {

// How a sensible player uses power-ups at the table: those of the bar at once, the others when the deck has run out and
// few cards are left. By taps, and never with what isn't in stock; only a few more cards may be bought for gems.
class Saddlebag {
public:
    Saddlebag(Driver &driver, engine::Random &chance, bool savesPocketCards)
        : _driver(driver), _chance(chance), _savesPocketCards(savesPocketCards) {}

    // Says whether a tap was made. For `CardPlayer::onOccasion`.
    bool help();

private:
    bool pickStreakReward();
    bool takeBackAMistake();
    bool useTheBar();
    bool playPocketCard(int kept);
    bool helpOutOfCards();
    bool tap(const char *path);

    Driver &_driver;
    engine::Random &_chance;
    const bool _savesPocketCards;
    engine::Ref<PlayState> _game;
    bool _hasMistaken = false;
};

} // namespace stage
