#pragma once

#include "ui/binding/IDispatchInterceptor.h"
#include "ui/lists/MonoChicklet.h"

// One cell in the power-up panel's row of quick-draw targets, "chicklet/chickletQuickDrawTarget": idle when its data
// has the key "idle", else active. The icon of a `SharedQuickDrawPopup` lands in its holder.
class ChickletQuickDrawTarget : public MonoChicklet, public IDispatchInterceptor {
    REGISTERED;

public:
    struct StateIdle : MonoState {};
    struct StateActive : MonoState {};

    TieInDataSource process(TieInDataSource data) override;
    const Object &targetHolder() const { return _targetHolder; }
    // The game is lost: what the holder holds falls off the screen.
    void animateLoss(float delay, std::function<void()> callback = nullptr);

private:
    Object _targetHolder;
};
