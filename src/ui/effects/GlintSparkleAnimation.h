#pragma once

#include "engine/object/SceneObject.h"

#include <optional>

// A stripe of light that sweeps across a card or sign, from its place to the opposite one, and a star that flashes up
// after it. Either may be left out. The template "effects/glint" has both.
class GlintSparkleAnimation : public engine::Component {
    REGISTERED;

public:
    // Once; with `_looping` again and again, the delay apart.
    void animateSparkle();
    // Runs after each play.
    void setCallback(std::function<void()> callback) { _callback = std::move(callback); }
    float delay() const { return _randomizeDelay ? randomDelay() : _delay; }
    float randomDelay() const;

    void started() override;

private:
    void playLater();
    void putBack();

    bool _randomizeDelay = false;
    float _delayRandomOffset = 0; // either way
    bool _playAtStart = false;
    bool _looping = false;
    float _delay = 1;
    engine::Ref<engine::SceneObject> _glint;
    engine::Ref<engine::SceneObject> _sparkle;

    std::optional<glm::vec2> _glintPos; // where it begins
    std::function<void()> _callback;
};
