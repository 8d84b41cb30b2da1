#pragma once

#include "core/actions/ActionItem.h"

// Shows or hides a scene object.
class SetSceneObjectValue : public ActionItem {
    REGISTERED;

public:
    void run(std::function<void()> callback) override;

private:
    engine::Ref<engine::SceneObject> _target;
    bool active = false;
};
