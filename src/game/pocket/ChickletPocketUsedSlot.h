#pragma once

#include "ui/binding/IDispatchInterceptor.h"
#include "ui/lists/MonoChicklet.h"

namespace engine {
class Image;
}

// One of the studs on the power-up panel that count towards the pocket boost. It lights with a burst.
class ChickletPocketUsedSlot : public MonoChicklet, public IDispatchInterceptor {
    REGISTERED;

public:
    TieInDataSource process(TieInDataSource d) override { return d; }
    void setToggleActive(bool active); // nothing happens when it is so already

    void started() override;

private:
    struct StateEmpty : ParentState<ChickletPocketUsedSlot> {};
    struct StateUsed;

    void burst();

    engine::Ref<engine::Image> _effect;
};
