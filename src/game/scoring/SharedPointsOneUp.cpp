/*
 * Shows the points of a play as a number that rises, swells, shakes and shrinks away, the more
 * wildly the higher its intensity. `Make` creates the view and starts it through `make` and
 * `animate`. The view destroys itself, either when its sequence ends or, sooner, after `giveWay`.
 */
#include "game/scoring/SharedPointsOneUp.h"

#include "core/creation/Creation.h"
#include "data/tables/TypeSelect.h"
#include "engine/base/Static.h"
#include "engine/object/Register.h"
#include "engine/text/Text.h"
#include "ui/text/PolishingTextTween.h"

#include <cmath>

using namespace engine;

namespace {

Static<std::optional<int>> maxIntensity;
constexpr float shrinkSeconds = 0.1f;

} // namespace

REGISTER(SharedPointsOneUp, MonoStateMachine) {
    field("_container", &SharedPointsOneUp::_container).required();
    field("_number", &SharedPointsOneUp::_number).required();
    field("_stampedeContainer", &SharedPointsOneUp::_stampedeContainer).required();
    field("_stampedeNumber", &SharedPointsOneUp::_stampedeNumber).required();
    state<StateDefault>("StateDefault");
    state<StateStampede>("StateStampede");
}

Ref<SharedPointsOneUp> SharedPointsOneUp::Make(int points, int intensity, bool fade) {
    const auto number = Helpers::create<SharedPointsOneUp>("shared/sharedPointsOneUp");
    number->make(points, intensity, fade);
    return number;
}

int SharedPointsOneUp::MaxIntensity() {
    // Asks whether the optional holds a value, not whether that is 0, so an empty table is looked
    // up only once too.
    if (!*maxIntensity) {
        const auto bonuses = TypeSelect::Select("streak_bonus");
        *maxIntensity = bonuses ? std::max(0, int(bonuses->max("id"))) : 0;
    }
    return **maxIntensity;
}

void SharedPointsOneUp::make(int points, int intensity, bool fade) {
    toState<StateDefault>();
    _fade = fade;
    _points = points;
    // The highest id of the bonus table is the cap; longer streaks look no wilder.
    _intensity = std::min(intensity, MaxIntensity());
    animate();
}

void SharedPointsOneUp::animate() {
    constexpr float rise = 0.5f, rest = 0.25f;
    const auto intensity = float(_intensity);
    // Both the length of the shake in seconds and that of the fade. Intensity 10 gives 0.4 s, a
    // `pale` of 0.6 and a scale of about 1.8, and the whole show lasts 0.5 + 0.4 + 0.25 + 0.1 =
    // 1.25 s. From 25 on the number is pure red.
    const float shake = intensity / 25;
    const float pale = std::max(0.0f, 1 - intensity / 25);

    _show = Sequence::make();
    _show.append(tint(_number->object().component<Text>(), Colour{1, pale, pale, 1}, rise));
    // Both numbers get the same value and motion, so a change to the stampede state midway stays
    // in step.
    for (const auto &[container, number] : {std::pair{_container, _number}, {_stampedeContainer, _stampedeNumber}}) {
        number->setValue(_points, PolishingTextTween::AnimationMode::Always);
        _show.insert(0, moveAnchoredY(container, 100, rise).relative())
            .insert(0, scale(number, 1 + std::pow(intensity, 1.6f) / 50, rise))
            .insert(rise, shakeAnchored(number, shake, intensity, {.vibrato = 8 * _intensity}))
            .insert(rise + shake + rest, scale(container, 0.001f, shrinkSeconds));
        if (_fade)
            _show.insert(rise, fade(number->object().component<Text>(), 0, shake));
    }
    _show.call(this, [this] { object().destroy(); });
}

void SharedPointsOneUp::giveWay() {
    // Stopped first, so that the sequence does not go on moving and scaling the parts while the
    // whole view shrinks.
    _show.kill();
    scale(this, 0.001f, shrinkSeconds).onComplete(this, [this] { object().destroy(); });
}
