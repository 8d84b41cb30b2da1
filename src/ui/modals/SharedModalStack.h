#pragma once

#include "engine/object/SceneObject.h"

// What a `ModalStack` shows its screens in: a backdrop, the screens, and the bar in front of them.
class SharedModalStack : public engine::Component {
    REGISTERED;

public:
    static engine::Ref<SharedModalStack> Make();
    engine::Ref<SharedModalStack> make() { return this; }

    const engine::Ref<engine::SceneObject> &top() const { return _top; } // the bar's parent
    const engine::Ref<engine::SceneObject> &background() const { return _background; }
    const engine::Ref<engine::SceneObject> &bottom() const { return _bottom; } // the screens' parent

private:
    engine::Ref<engine::SceneObject> _top;
    engine::Ref<engine::SceneObject> _background;
    engine::Ref<engine::SceneObject> _bottom;
};
