/*
 * Runs an endless round of moving an image a little, waiting, and letting it fade in, rise and
 * fade out. started draws the pace once and remembers the origin, then place and twinkle call each
 * other by turns. Without an image on the object nothing starts.
 */
#include "ui/effects/AnimatedSparkle.h"

#include "core/values/Chance.h"
#include "engine/motion/Sequence.h"
#include "engine/motion/Tween.h"
#include "engine/object/Register.h"
#include "engine/object/Waiting.h"

using namespace engine;

REGISTER(AnimatedSparkle, Component) {
    field("floatHeightMin", &AnimatedSparkle::floatHeightMin);
    field("floatHeightMax", &AnimatedSparkle::floatHeightMax);
    field("fadeTimeMin", &AnimatedSparkle::fadeTimeMin);
    field("fadeTimeMax", &AnimatedSparkle::fadeTimeMax);
    field("showTimeMin", &AnimatedSparkle::showTimeMin);
    field("showTimeMax", &AnimatedSparkle::showTimeMax);
    field("rotationMin", &AnimatedSparkle::rotationMin);
    field("rotationMax", &AnimatedSparkle::rotationMax);
    field("startDelayMin", &AnimatedSparkle::startDelayMin);
    field("startDelayMax", &AnimatedSparkle::startDelayMax);
    field("delayMin", &AnimatedSparkle::delayMin);
    field("delayMax", &AnimatedSparkle::delayMax);
}

void AnimatedSparkle::started() {
    _image = object().component<Image>();
    if (!_image)
        return;
    _floatHeight = Helpers::RandomFloat(floatHeightMin, floatHeightMax);
    _fadeTime = Helpers::RandomFloat(fadeTimeMin, fadeTimeMax);
    _showTime = Helpers::RandomFloat(showTimeMin, showTimeMax);
    _rotationSpeed = Helpers::RandomFloat(rotationMin, rotationMax);
    _origin = object().transform().anchoredPosition();
    // A speed of 100 gives a turn in 3.6 seconds, and a negative one turns the other way. A speed
    // of 0 is left out, since it would divide by zero.
    if (_rotationSpeed != 0)
        spin(this, std::copysign(360.0f, _rotationSpeed), 360 / std::abs(_rotationSpeed)).ease(Ease::Linear).loops(-1);
    after(Helpers::RandomFloat(startDelayMin, startDelayMax), this, [this] { place(); });
}

// Five steps come before the first return to the origin and four between later ones, as the return
// itself counts as a place. A step goes down by about 10 on average, against the rise that each
// twinkle leaves behind.
void AnimatedSparkle::place() {
    Transform &transform = object().transform();
    if (_counter > 4) {
        transform.setAnchoredPosition(_origin);
        _counter = 0;
    } else {
        const glm::vec2 step{Helpers::Random(-10, 10), -10 - Helpers::Random(-20, 20)};
        transform.setAnchoredPosition(transform.anchoredPosition() + step);
    }
    ++_counter;
    after(Helpers::RandomFloat(delayMin, delayMax), this, [this] { twinkle(); });
}

void AnimatedSparkle::twinkle() {
    Sequence::make()
        .append(fade(_image, 1, _fadeTime))
        .wait(_showTime)
        .append(fade(_image, 0, _fadeTime))
        .insert(0, moveLocalY(this, _floatHeight, 2 * _fadeTime + _showTime).relative())
        .onComplete(this, [this] { place(); });
}
