#pragma once

#include "engine/motion/Sequence.h"
#include "engine/object/Component.h"

// An endless little movement that gives a still screen some life:
//
//     <QuickAnimation _anim="InfiniteRotate" _duration="8"/>
//
// Those that name the same `_syncronizationGroup` can be restarted together; see AnimationMediator.
class QuickAnimation : public engine::Component {
    REGISTERED;

public:
    enum class AnimType {
        InfiniteRotate,        // clockwise, ten turns in ten durations
        InfiniteRotateReverse, // the other way round
        FadeInOut,             // invisible for the delay, then in and out; needs an image or a canvas group, not both
        Pulse,                 // a tenth larger within the duration, and back
        ScaleInOut,            // gone for the delay, then grows and shrinks
        Bob,                   // tilts by 25 degrees within the duration, and back
    };

    void started() override;
    void destroyed() override { _seq.kill(); }

private:
    engine::Sequence build() const;
    engine::Sequence fadeInOut() const;

    AnimType _anim = AnimType::InfiniteRotate;
    float _duration = 1;
    float _delay = 0;
    std::string _syncronizationGroup;

    engine::Sequence _seq;
};
