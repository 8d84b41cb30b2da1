/*
 * Declares a component whose tap methods each start an effect, with Refs to the parts of the scene
 * they play on.
 */
#pragma once

#include "engine/object/SceneObject.h"

namespace engine {
class Text;
} // namespace engine
class MonoTray;
class PolishingImageFill;
class PolishingScrollParallaxTray;
class PolishingTransition;
class SharedConfetti;

// Answers the buttons of the page "dev/animation".
class AnimationPage : public engine::Component {
    REGISTERED;

public:
    void started() override;

private:
    void tapCoins();
    void tapFlight();
    void tapFireworks();
    void tapConfetti();
    void tapPopcorn();
    void tapAgain();
    void countCoin();

    engine::Ref<PolishingTransition> _board;
    engine::Ref<PolishingTransition> _buttons;
    engine::Ref<engine::SceneObject> _purse;
    engine::Ref<engine::Text> _amount;
    engine::Ref<PolishingImageFill> _bar;
    engine::Ref<engine::Text> _caption;
    engine::Ref<MonoTray> _cards;
    engine::Ref<PolishingScrollParallaxTray> _scenery;
    engine::Ref<engine::SceneObject> _sky; // in front of all else

    // Set by tapConfetti, which also reads it to tell whether to start or to stop.
    engine::Ref<SharedConfetti> _confetti;
    // Coins landed so far; the amount shows it whole, the bar its remainder.
    int _coins = 0;
    // Counts the taps on tapFlight; the remainder picks the kind.
    std::size_t _flights = 0;
};
