/*
 * Carries one target from launch to its end by way of three states and tells the maker when it is
 * over. `Make` fills the fields, places the target and enters `StateMove`, whose sequence `s`
 * takes it across. An off-centre hit lets that flight go on, so its end still reports; a bullseye
 * stops it and reports at the end of its own fall. Both endings meet in `runCallback`.
 */
#include "postgame/minigames/SharedQuickDrawMovingTarget.h"

#include "core/config/Settings.h"
#include "core/creation/Creation.h"
#include "core/values/Chance.h"
#include "engine/motion/Tween.h"
#include "engine/object/Register.h"
#include "ui/animation/ABAnimation.h"

using namespace engine;

struct SharedQuickDrawMovingTarget::StateMove : ParentState<SharedQuickDrawMovingTarget> {
    void enter(const ValueMap &) override {
        const float seconds = Helpers::settingFloat("moving_target_time");
        _m->s = Sequence::make();
        // The rise and the growth run beside the first quarter of the crossing: with a setting of
        // 4 they take one second, while x moves for all four.
        _m->s.delay(_m->_delay)
            .append(ABAnimation::FlyY(_m, _m->_sight, seconds / 4).ease(Ease::OutCubic))
            .join(resize(_m, {192, 192}, seconds / 4))
            .join(moveLocalX(_m, -1700, seconds).ease(Ease::InSine))
            .onComplete(_m.get(), [target = _m] { target->runCallback(); });
    }
};

struct SharedQuickDrawMovingTarget::StateHit : ParentState<SharedQuickDrawMovingTarget> {
    void enter(const ValueMap &) override { _m->spinEvery(0.75f); }
};

struct SharedQuickDrawMovingTarget::StateHitPerfect : ParentState<SharedQuickDrawMovingTarget> {
    void enter(const ValueMap &) override {
        // The flight moves x and y as well, so it has to stop before the fall takes them over.
        _m->s.kill();
        moveLocalY(_m, -1000, 0.5f).ease(Ease::InCubic);
        // Counted from where the shot caught it, unlike the drop, which goes to a fixed height. It
        // outlasts the drop by a quarter of a second and so carries the callback.
        moveLocalX(_m, -float(Helpers::Random(90, 250)), 0.75f)
            .relative()
            .ease(Ease::OutCubic)
            .onComplete(_m.get(), [target = _m] { target->runCallback(); });
        _m->spinEvery(0.5f);
    }
};

REGISTER(SharedQuickDrawMovingTarget, MonoStateMachine) {
    state<StateMove>("StateMove");
    state<StateHit>("StateHit");
    state<StateHitPerfect>("StateHitPerfect");
}

Ref<SharedQuickDrawMovingTarget> SharedQuickDrawMovingTarget::Make(float delay, const Object &sight,
                                                                   const Object &origin, Callback callback,
                                                                   const Object &lane) {
    const auto target = Helpers::create<SharedQuickDrawMovingTarget>("shared/sharedQuickDrawMovingTarget");
    target->_delay = delay;
    target->_sight = sight;
    target->_callback = std::move(callback);
    // `placeAt` measures the parent, so the lane has to be set before it.
    target->object().setParent(lane, false);
    target->placeAt(origin);
    target->toState<StateMove>();
    return target;
}

void SharedQuickDrawMovingTarget::placeAt(const Object &origin) {
    Transform &place = object().transform();
    if (!origin)
        return place.setLocalPosition({object().parent()->transform().rect().right(), 0, 0});
    place.setWorldPosition(origin->transform().worldPosition());
    place.setSize(origin->parent()->transform().rect().size());
}

void SharedQuickDrawMovingTarget::hit(bool perfect) {
    if (perfect)
        toState<StateHitPerfect>();
    else
        toState<StateHit>();
}

void SharedQuickDrawMovingTarget::spinEvery(float seconds) {
    rotateFully(this, {0, 360, 0}, seconds).ease(Ease::Linear).loops(-1);
}

void SharedQuickDrawMovingTarget::runCallback() {
    // Emptied before the call, so that a second call, even from within the callback, does nothing.
    if (const Callback callback = std::exchange(_callback, nullptr))
        callback();
}
