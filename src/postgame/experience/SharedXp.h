#pragma once

#include "core/states/MonoStateMachine.h"
#include "ui/canvas/CanvasManager.h"
#include "ui/canvas/ScreenPosition.h"

namespace engine {
class AnimationController;
class Image;
} // namespace engine

// What a `SharedXp` does when it has arrived.
enum class PostXPAnimation { Destroy, Animate, AnimateRemain, Remain };

// An icon of points, or of double points, that flies from one place on the screen to another.
// `callback` runs once, after the arrival and the landing, if there is one; with `Remain` it never does.
class SharedXp : public MonoStateMachine {
    REGISTERED;

public:
    using Callback = std::function<void()>;

    static engine::Ref<SharedXp> Make(glm::vec3 initialPosition, const ScreenPosition &finalPosition, bool doublexp,
                                      float delay, Callback callback, PostXPAnimation postAnim,
                                      CanvasManager::Layer layer, float sizeDelta);
    // Starts another flight; what the one before still had to do is dropped.
    void setMoveAnimation(glm::vec3 startPos, const ScreenPosition &toPos, float delay, PostXPAnimation post,
                          Callback callback, Callback moveCompletedCallback, float sizeDelta);
    // Plays the landing of double points, and calls back when that is over.
    void triggerAnimation(Callback callback);

private:
    struct StateNone;
    struct StateXP;
    struct StateDoubleXP;

    void fly(glm::vec3 from, const ScreenPosition &to, float size);
    void runCallback(); // on arrival
    void fireDoubleAnimation();
    void done();
    void later(float seconds, Callback step); // unless another flight has begun by then

    engine::Ref<engine::AnimationController> _doubleXpAnimator;
    engine::Ref<engine::Image> _xp;
    Callback _callback;
    Callback _moveCompletedCallback;
    PostXPAnimation _post = PostXPAnimation::Destroy;
    bool _doublexp = false;
    int _flight = 0; // counts them
};
