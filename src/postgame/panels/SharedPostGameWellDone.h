#pragma once

#include "engine/object/Component.h"

namespace engine {
class AnimationController;
class Image;
} // namespace engine

// The medal that opens the celebration of every win: Tilda, the bull and the horse pop up behind it and wink. It plays
// by itself, goes, and calls back.
class SharedPostGameWellDone : public engine::Component {
    REGISTERED;

public:
    static engine::Ref<SharedPostGameWellDone> Make(std::function<void()> callback);

private:
    void animateIn();
    void animateOut();
    void done();

    std::function<void()> _callback;
    engine::Ref<engine::SceneObject> _faces;
    engine::Ref<engine::AnimationController> _facesAnimator;
    engine::Ref<engine::SceneObject> _circle;
    engine::Ref<engine::SceneObject> _text;
    engine::Ref<engine::Image> _burst;
};
