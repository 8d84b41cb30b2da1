#pragma once

#include "engine/motion/Tween.h"
#include "engine/motion/clips/Animated.h"
#include "engine/object/Component.h"

namespace engine {

// A tween that a template describes: <AuthoredTween change="scale" to="1.1" duration="0.8" loops="-1"
// loopKind="BackAndForth"/>. It begins by itself, or when it is told to play.
class AuthoredTween : public Component {
    REGISTERED;

public:
    void started() override;
    void destroyed() override { _tween.kill(); }

    // From where it is; from the beginning when it has ended.
    void play();
    void pause() { _tween.pause(); }
    bool isPlaying() const { return _tween.isRunning(); }

    // Why it can't play; empty when it can.
    std::string problem() const;

    bool autoPlay() const { return _autoPlay; }
    void setAutoPlay(bool autoPlay) { _autoPlay = autoPlay; }

private:
    Tween make();
    std::optional<glm::vec4> goal() const;

    Animated _change = Animated::Scale;
    std::string _to; // one to three numbers, or a colour
    float _duration = 1;
    float _delay = 0;
    Ease _ease = Ease::OutQuad;
    int _loops = 1;
    LoopKind _loopKind = LoopKind::Restart;
    bool _relative = false;
    bool _from = false; // comes from there
    bool _unscaled = false;
    bool _autoPlay = true;

    Tween _tween;
};

} // namespace engine
