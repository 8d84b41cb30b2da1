#pragma once

#include "core/states/MonoStateMachine.h"
#include "engine/motion/Sequence.h"

class PolishingTextTween;

// The points of a play, which rise from its card and go by themselves. The longer the streak, its `intensity`, the
// larger and redder the number grows and the harder it shakes.
class SharedPointsOneUp : public MonoStateMachine {
    REGISTERED;

public:
    // The caller gives it its parent and place.
    static engine::Ref<SharedPointsOneUp> Make(int points, int intensity, bool fade);
    static int MaxIntensity();

    void make(int points, int intensity, bool fade);
    void stampedeMode() { toState<StateStampede>(); }
    void giveWay(); // to the next one

private:
    struct StateDefault : MonoState {};
    struct StateStampede : MonoState {};

    void animate();

    Object _container;
    engine::Ref<PolishingTextTween> _number;
    Object _stampedeContainer;
    engine::Ref<PolishingTextTween> _stampedeNumber;
    engine::Sequence _show;
    int _points = 0;
    int _intensity = 0;
    bool _fade = false;
};
