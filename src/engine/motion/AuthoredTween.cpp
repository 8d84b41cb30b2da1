/*
 * Lets a template set up a tween through registered fields. The tween is made at the first play,
 * from the target that findAnimated gives and the goal read out of the text, and is then kept in
 * _tween for pausing, going on and restarting. Settings are read while it is made, so a later
 * change of a field doesn't reach a tween that is still active.
 */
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

// An inactive tween is made anew, one that has ended restarts, and any other goes on from where it
// is. If make fails, the tween stays empty and the next call tries again.
void AuthoredTween::play() {
    if (!_tween.isActive())
        _tween = make();
    else if (_tween.isComplete())
        _tween.restart();
    else
        _tween.play();
}

// Checks both halves that make relies on: a target for the change and a readable goal.
std::string AuthoredTween::problem() const {
    if (findAnimated(object(), _change).target && goal())
        return {};
    return "the tween on " + std::string(object().name()) + " can't change its " + std::string(enumName(_change)) +
           " to \"" + _to + '"';
}

Tween AuthoredTween::make() {
    if (const std::string why = problem(); !why.empty()) {
        log::error(why);
        return {};
    }
    const AnimatedValue changed = findAnimated(object(), _change);
    Tween tween(Movements::all().makeTween(changed.value, changed.target, changed.axes, *goal(), _duration));
    // Kept, because a movement that isn't is over once it finishes, and play could not restart it.
    tween.ease(_ease).delay(_delay).loops(_loops, _loopKind).keep();
    if (_unscaled)
        tween.unscaled();
    // Set ahead of from, since Movement::turnRound reads this flag to work out the starting value.
    if (_relative)
        tween.relative();
    if (_from)
        tween.from();
    return tween;
}

// Empty when the text can't be read, so make may use the result only after problem has found
// nothing.
std::optional<glm::vec4> AuthoredTween::goal() const {
    if (_change == Animated::Colour) {
        if (const auto colour = Colour::parse(_to))
            return glm::vec4(colour->red, colour->green, colour->blue, colour->alpha);
        return {};
    }
    glm::vec3 numbers{0};
    // "3 4" becomes (3, 4, 0, 0): what isn't given stays 0.
    if (readNumbers(_to, {&numbers.x, 3}) || readNumbers(_to, {&numbers.x, 2}))
        return glm::vec4(numbers, 0);
    // One number stands for all axes, the angle or the alpha.
    if (readNumbers(_to, {&numbers.x, 1}))
        return glm::vec4(numbers.x);
    return {};
}

} // namespace engine
