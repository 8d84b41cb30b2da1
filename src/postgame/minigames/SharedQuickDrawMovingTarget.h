#pragma once

#include "core/states/MonoStateMachine.h"
#include "engine/motion/Sequence.h"

// A tin target of `SharedPostGameQuickDraw`. It leaves its cell in the power-up bar, grows, and crosses the booth from
// right to left. A hit sets it spinning; a bullseye knocks it down.
class SharedQuickDrawMovingTarget : public MonoStateMachine {
    REGISTERED;

public:
    using Callback = std::function<void()>;

    // It becomes a child of `lane`, and after the delay flies at the height of `sight`. Without an origin it
    // starts at the lane's right edge. The callback, which may be null, runs once, when it has passed or fallen.
    static engine::Ref<SharedQuickDrawMovingTarget> Make(float delay, const Object &sight, const Object &origin,
                                                         Callback callback, const Object &lane);

    void hit(bool perfect);
    void runCallback();
    void pause() { s.pause(); }
    void resume() { s.play(); }

private:
    struct StateMove;
    struct StateHit;
    struct StateHitPerfect;

    void placeAt(const Object &origin);
    void spinEvery(float seconds);

    Callback _callback;
    engine::Sequence s; // its flight
    Object _sight;
    float _delay = 0;
};
