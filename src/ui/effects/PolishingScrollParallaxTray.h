#pragma once

#include "engine/object/SceneObject.h"

namespace engine {
class ScrollView;
}
class MonoTray;

// A strip of scenery behind a list that scrolls sideways. It fills itself with as many copies of its own list's default
// cell as the way needs, and follows the content at its own speed.
class PolishingScrollParallaxTray : public engine::Component {
    REGISTERED;

public:
    // Once the content has its width. With `_startOnCreate` it is called by itself.
    void init();

    void created() override;

private:
    void follow();

    engine::Ref<engine::ScrollView> _followRect;
    engine::Ref<engine::SceneObject> targetWidth; // that view's content
    engine::Ref<MonoTray> _tray;
    engine::Ref<engine::ScrollView> _rect; // the strip's own window, if it has one
    float _parallaxSpeed = 1;
    bool _startOnCreate = false;

    float _lastPosition = 0; // the content's x
    int _cells = 0;
    engine::Subscription _scrolled;
};
