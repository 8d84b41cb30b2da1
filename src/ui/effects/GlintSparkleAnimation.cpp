/*
 * Plays a sweep of the glint and then a flash of the sparkle, once or in a loop. animateSparkle
 * puts both parts back and builds one sequence, whose end runs the callback and, when looping,
 * plans the next play through playLater.
 */
#include "ui/effects/GlintSparkleAnimation.h"

#include "core/values/Chance.h"
#include "engine/motion/Sequence.h"
#include "engine/motion/Tween.h"
#include "engine/object/Register.h"
#include "engine/object/Waiting.h"

using namespace engine;

REGISTER(GlintSparkleAnimation, Component) {
    field("_randomizeDelay", &GlintSparkleAnimation::_randomizeDelay);
    field("_delayRandomOffset", &GlintSparkleAnimation::_delayRandomOffset);
    field("_playAtStart", &GlintSparkleAnimation::_playAtStart);
    field("_looping", &GlintSparkleAnimation::_looping);
    field("_delay", &GlintSparkleAnimation::_delay);
    field("_glint", &GlintSparkleAnimation::_glint);
    field("_sparkle", &GlintSparkleAnimation::_sparkle);
    method("animateSparkle", &GlintSparkleAnimation::animateSparkle);
}

void GlintSparkleAnimation::started() {
    if (_playAtStart)
        playLater();
}

// A delay of 1 with an offset of 0.5 gives 0.5 to 1.5 seconds.
float GlintSparkleAnimation::randomDelay() const {
    return _delay + Helpers::RandomFloat(-_delayRandomOffset, _delayRandomOffset);
}

void GlintSparkleAnimation::playLater() {
    after(delay(), this, [this] { animateSparkle(); });
}

void GlintSparkleAnimation::putBack() {
    if (_glint) {
        // Remembers the place at the first call alone; later the glint may stand at the far end.
        _glintPos = _glintPos.value_or(glm::vec2(_glint->transform().localPosition()));
        _glint->transform().setLocalPosition({*_glintPos, 0});
    }
    if (_sparkle)
        _sparkle->transform().setLocalAngles({0, 0, 0});
}

void GlintSparkleAnimation::animateSparkle() {
    putBack();
    Sequence sequence = Sequence::make();
    // putBack has set _glintPos by now. From (-120, 40) the glint goes to (120, -40), mirrored at
    // its parent's origin.
    if (_glint)
        sequence.append(moveLocal(_glint, -*_glintPos, 0.5f));
    if (_sparkle)
        sequence.append(scale(_sparkle, 1, 0.1f))
            .append(scale(_sparkle, 2, 0.2f))
            .append(scale(_sparkle, 1, 0.2f))
            .append(scale(_sparkle, 0, 0.1f))
            .insert(_glint ? 0.6f : 0.1f, rotate(_sparkle, {0, 0, 90}, 0.4f));
    // The glint is put back before the delay, so it waits at its start. The callback runs as that
    // wait begins, from a copy that stays whole if it sets another.
    sequence.onComplete(this, [this] {
        if (_looping) {
            putBack();
            playLater();
        }
        if (const auto callback = _callback) // it may set another
            callback();
    });
}
