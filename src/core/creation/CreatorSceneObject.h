#pragma once

#include "core/creation/Creator.h"

namespace Helpers {

// Also takes a screen object as its source, and copies it.
class CreatorSceneObject : public Creator {
public:
    using Creator::Creator;

protected:
    void doCreate(const engine::ClassInfo &kind) override {
        if (const auto original = _lastData.object().as<engine::SceneObject>())
            finish(engine::SceneObject::copy(original, _parent));
        else
            Creator::doCreate(kind);
    }
};

} // namespace Helpers
