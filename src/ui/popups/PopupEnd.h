#pragma once

#include "engine/motion/Sequence.h"
#include "engine/object/SceneObject.h"

// Destroys the pop-up when its steps are over; then the callback runs, if there is one.
inline void removeAtEnd(engine::Sequence &steps, engine::SceneObject &popup, std::function<void()> callback = nullptr) {
    steps.onComplete(&popup, [popup = engine::Ref(&popup)] { popup->destroy(); });
    if (callback)
        steps.onComplete(engine::nobody, std::move(callback));
}
