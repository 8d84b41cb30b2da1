#pragma once

#include "engine/object/SceneObject.h"

namespace Vostrand::Tutorial {

// Glides to the middle of its target plus an offset, and turns towards the target on its way. What turns is the child
// "rotator", or else the whole arrow; unturned it points up. Lengths are those of the reference screen.
class TutorialArrow : public engine::Component {
    REGISTERED;

public:
    const engine::Ref<engine::SceneObject> &target() const { return _target; }
    void setTarget(const engine::Ref<engine::SceneObject> &target);
    glm::vec2 offsetPosition() const { return _positionOffset; }
    void setOffsetPosition(glm::vec2 offset) { _positionOffset = offset; }

    glm::vec2 aim() const; // in pixels, on the screen; it needs a target
    bool hasArrived() const { return _target && _arrived; }

    void started() override;
    void update() override { moveCloser(); }

private:
    void moveCloser();

    engine::Ref<engine::SceneObject> _target, _rotator;
    glm::vec2 _positionOffset{0};
    bool _arrived = false;
};

} // namespace Vostrand::Tutorial
