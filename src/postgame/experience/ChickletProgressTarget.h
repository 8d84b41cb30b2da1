#pragma once

#include "ui/binding/IDispatchInterceptor.h"
#include "ui/lists/MonoChicklet.h"

namespace engine {
class AnimationController;
}

// One cell of a track, such as the rounds in the top game bar. Its data's "state" is "past", "present" or anything else
// for the future. It smokes when it becomes past.
class ChickletProgressTarget : public MonoChicklet, public IDispatchInterceptor {
    REGISTERED;

public:
    struct StatePast : ParentState<ChickletProgressTarget> {
        void enter(const engine::ValueMap &) override;
    };
    struct StatePresent : MonoState {};
    struct StateFuture : MonoState {};

    TieInDataSource process(TieInDataSource data) override;

private:
    engine::Ref<engine::AnimationController> _smokeEffect;
};
