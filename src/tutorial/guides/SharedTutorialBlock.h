#pragma once

#include "engine/input/PointerEvent.h"
#include "ui/canvas/CanvasManager.h"

namespace Vostrand::Tutorial {

// A clear sheet over the whole screen that catches all taps and the back key, and hands on only the taps on its target.
// Without a target nothing gets through. Its picture is black, so fading it in makes it a dim.
class SharedTutorialBlock : public engine::Component,
                            public engine::IPointerDown,
                            public engine::IPointerUp,
                            public engine::IPointerClick,
                            public engine::IDrag {
    REGISTERED;

public:
    using Object = engine::Ref<engine::SceneObject>;
    enum class Message { Down, Up, Drag, Click };

    static engine::Ref<SharedTutorialBlock> Make(CanvasManager::Layer layer);
    engine::Ref<SharedTutorialBlock> make(CanvasManager::Layer layer);

    const Object &target() const { return _target; }
    void setTarget(const Object &target) { _target = target; }
    // The target's children don't count. One that takes no taps itself is hit anywhere in its rectangle.
    bool isOnTarget(const engine::PointerEvent &event) const;
    // To everything under the pointer but blocks.
    static void passAlong(Message message, engine::PointerEvent &event);

    void created() override;
    void disabled() override;
    void pointerDown(engine::PointerEvent &event) override;
    void pointerUp(engine::PointerEvent &event) override;
    void drag(engine::PointerEvent &event) override { letThrough(Message::Drag, event); }
    void pointerClick(engine::PointerEvent &event) override;
    bool belongsToOneFinger() const override; // as its target does

    engine::Event<> OnBeforeHit, OnBlockHit; // the target gets its click between the two
    engine::Event<> OnBlockMiss;
    bool allowClick = true;
    bool allowDown = false; // the target gets presses, releases and drags too
    bool allowClickAnywhere = false;

private:
    void letThrough(Message message, engine::PointerEvent &event);

    Object _target;
    Object _pressed; // the target that got a press, until it gets the release
};

} // namespace Vostrand::Tutorial
