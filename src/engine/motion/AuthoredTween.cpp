#include "engine/motion/AuthoredTween.h"

#include "engine/motion/Movements.h"
#include "engine/object/Register.h"

namespace engine {

REGISTER(AuthoredTween, Component) {
    field("change", &AuthoredTween::_change);
    field("to", &AuthoredTween::_to);
    field("duration", &AuthoredTween::_duration);
    field("delay", &AuthoredTween::_delay);
    field("ease", &AuthoredTween::_ease);
    field("loops", &AuthoredTween::_loops);
    field("loopKind", &AuthoredTween::_loopKind);
    field("relative", &AuthoredTween::_relative);
    field("from", &AuthoredTween::_from);
    field("unscaled", &AuthoredTween::_unscaled);
    field("autoPlay", &AuthoredTween::_autoPlay);
    method("play", &AuthoredTween::play);
    method("pause", &AuthoredTween::pause);
    method("setAutoPlay", &AuthoredTween::setAutoPlay);
}

void AuthoredTween::started() {
    if (_autoPlay)
        play();
}

void AuthoredTween::play() {
    if (!_tween.isActive())
        _tween = make();
    else if (_tween.isComplete())
        _tween.restart();
    else
        _tween.play();
}

Tween AuthoredTween::make() {
    const AnimatedValue changed = findAnimated(object(), _change);
    glm::vec4 goal{0};
    if (!changed.target || !readGoal(goal)) {
        log::error("The tween on \"" + std::string(object().name()) + "\" can't change its " +
                   std::string(enumName(_change)) + " to \"" + _to + "\"");
        return {};
    }
    Tween tween(Movements::all().makeTween(changed.value, changed.target, changed.axes, goal, _duration));
    tween.ease(_ease).delay(_delay).loops(_loops, _loopKind).keep();
    if (_unscaled)
        tween.unscaled();
    if (_relative)
        tween.relative();
    if (_from)
        tween.from();
    return tween;
}

bool AuthoredTween::readGoal(glm::vec4 &goal) const {
    if (_change == Animated::Colour) {
        const auto colour = Colour::parse(_to);
        if (colour)
            goal = {colour->red, colour->green, colour->blue, colour->alpha};
        return colour.has_value();
    }
    glm::vec3 numbers{0};
    if (readNumbers(_to, {&numbers.x, 3}) || readNumbers(_to, {&numbers.x, 2})) {
        goal = {numbers, 0};
        return true;
    }
    // One number stands for all axes, the angle or the alpha.
    const bool one = readNumbers(_to, {&numbers.x, 1});
    goal = glm::vec4(numbers.x);
    return one;
}

} // namespace engine
