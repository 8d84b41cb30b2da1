#pragma once

#include "engine/object/Component.h"

namespace engine {
class Text;
}

// Announces the running event of double points around the score, which stands in the middle of the screen. It plays by
// itself, goes, and calls back.
class SharedPostGameDoublePoints : public engine::Component {
    REGISTERED;

public:
    // `update` runs half-way: the moment for the caller to double what it shows.
    static engine::Ref<SharedPostGameDoublePoints> Make(std::function<void()> update, std::function<void()> callback);

private:
    void introAnim();
    void pointsAnim();
    void outroAnim();

    engine::Ref<engine::Text> _eventTitle;
    engine::Ref<engine::Text> _doublePointsLabel;
    engine::Ref<engine::SceneObject> _burst;
    std::function<void()> _update;
    std::function<void()> _callback;
};
