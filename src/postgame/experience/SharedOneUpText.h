#pragma once

#include "engine/object/SceneObject.h"

namespace engine {
class Text;
}

// A number that rises from an object, such as the points of a card that is cashed out after a win.
class SharedOneUpText : public engine::Component {
    REGISTERED;

public:
    // What becomes of it once it has risen and called back.
    enum class PostAnimationHandler { Destroy, Leave };

    // The offset is in the units of the canvas. It shows `endValue` from the first moment and never counts up to it.
    static engine::Ref<SharedOneUpText> Make(const engine::Ref<engine::SceneObject> &onTopOf, glm::vec2 positionOffset,
                                             int endValue, std::function<void()> callback, int startValue, bool tween,
                                             PostAnimationHandler postAnimationHandler, float duration, bool fade);

private:
    engine::Ref<engine::Text> _text;
};
