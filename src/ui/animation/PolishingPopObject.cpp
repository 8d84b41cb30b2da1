/*
 * Chains swelling and shrinking tweens into one sequence, with the callbacks set between them.
 */
#include "ui/animation/PolishingPopObject.h"

#include "engine/motion/Sequence.h"
#include "engine/motion/Tween.h"

using namespace engine;

void PolishingPopObject::play() const {
    // The first begin is told at once, with or without a target; the later ones take their turn in
    // the sequence.
    if (_amount > 0 && _onStepBegin)
        _onStepBegin();
    if (!_targetObj)
        return;
    Sequence pulses = Sequence::make();
    const auto tell = [&](const Callback &callback) {
        if (callback)
            pulses.call(_targetObj.get(), callback);
    };
    // With the defaults, three pulses take 3 × (0.5 + 0.5) + 2 × 0.3 = 3.6 seconds.
    for (int pulse = 0; pulse < _amount; ++pulse) {
        if (pulse > 0) {
            pulses.wait(_delayBetweenSteps);
            tell(_onStepBegin);
        }
        pulses.append(scale(_targetObj, 1.2f, _duration)).append(scale(_targetObj, 0.98f, _duration));
        tell(_onStepDone);
    }
    tell(_onAllDone);
}
