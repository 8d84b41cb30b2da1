#pragma once

#include "engine/object/SceneObject.h"

// Pulses an object a number of times and tells of each pulse. Nobody has to keep it; it stops with its target:
//
//     PolishingPopObject::Make().setTargetObj(star).setAmount(3).setAllDoneCallback([this] { close(); }).play();
class PolishingPopObject {
public:
    using Callback = std::function<void()>;

    static PolishingPopObject Make() { return {}; }

    PolishingPopObject &setTargetObj(const engine::Ref<engine::SceneObject> &target) { return set(_targetObj, target); }
    PolishingPopObject &setAmount(int amount) { return set(_amount, amount); }
    PolishingPopObject &setOnStepBeginCallback(const Callback &callback) { return set(_onStepBegin, callback); }
    PolishingPopObject &setOnStepDoneCallback(const Callback &callback) { return set(_onStepDone, callback); }
    PolishingPopObject &setAllDoneCallback(const Callback &callback) { return set(_onAllDone, callback); }
    // Of the swelling, and again of the shrinking.
    PolishingPopObject &setDuration(float seconds) { return set(_duration, seconds); }
    PolishingPopObject &setDelayBetweenSteps(float seconds) { return set(_delayBetweenSteps, seconds); }

    void play() const;

private:
    template <class T> PolishingPopObject &set(T &setting, const T &value) {
        setting = value;
        return *this;
    }

    engine::Ref<engine::SceneObject> _targetObj;
    int _amount = 1;
    Callback _onStepBegin;
    Callback _onStepDone;
    Callback _onAllDone;
    float _duration = 0.5f;
    float _delayBetweenSteps = 0.3f;
};
