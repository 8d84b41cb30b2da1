#pragma once

#include "core/states/MonoStateMachine.h"
#include "ui/canvas/CanvasManager.h"

// What a `SharedXp` does when it has arrived.
enum class PostXPAnimation { Destroy, Animate, AnimateRemain, Remain };

// An icon of points, or of double points, that flies from one place on the screen to another.
// Stand-in: it has no looks, and only calls back when it would have arrived.
class SharedXp : public MonoStateMachine {
    REGISTERED;

public:
    using Callback = std::function<void()>;

    static engine::Ref<SharedXp> Make(glm::vec3 initialPosition, glm::vec3 finalPosition, bool doublexp, float delay,
                                      Callback callback, PostXPAnimation postAnim, CanvasManager::Layer layer,
                                      float sizeDelta);
    void setMoveAnimation(glm::vec3 startPos, glm::vec3 toPos, float delay, PostXPAnimation post, Callback callback,
                          Callback moveCompletedCallback, float sizeDelta);
    // Plays the landing of double points, and calls back when that is over.
    void triggerAnimation(Callback callback);
};
