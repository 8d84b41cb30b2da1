#pragma once

#include "engine/motion/Sequence.h"
#include "engine/object/SceneObject.h"
#include "engine/ui/Button.h"

#include <optional>

namespace engine {
class HitArea;
class PointerRouter;
class ScrollView;
} // namespace engine

// The button of the game's screens. It squeezes under the finger, wobbles back when it is let go, can pulse while it
// waits, and hands a drag to the list that it sits in:
//
//     <AnimButton click="#shop.tapBuy" playSound="true" animateScale="true"/>
//
// A tap raises `_pointerDown`, `_pointerUp`, `click` and `_afterClick`, once each and in this order. When the template
// binds `_pointerHold`, a press of half a second raises that in place of the click.
//
// Its sizes are factors of the `scale` that the template gives it. A scale that code writes later lasts only until the
// next press.
class AnimButton : public engine::Button, public engine::IBeginDrag, public engine::IDrag, public engine::IEndDrag {
    REGISTERED;

public:
    engine::BoundEvent<> &afterClick() { return _afterClick; }
    void manualInteractableChange(bool interactable) { setInteractable(interactable); }

    // Starts the idle pulse, unless it runs.
    void setLooping();
    // Ends every tween of what squeezes, the idle pulse too.
    void stopLooping();

    // The scale at which that object rests: 1, unless it is a button that says otherwise.
    static glm::vec3 RestingScale(const engine::SceneObject &object);

    // Makes the router call the three methods below, and nothing else.
    void setTriggers();
    void scaleButtonDown();
    void scaleButtonUp();
    void pointerClick();

    void enabled() override;
    void started() override;
    void lateUpdate() override;
    void disabled() override;

    // Clicks come through the router alone.
    void pointerClick(engine::PointerEvent &) override {}
    void submit() override {}

    void beginDrag(engine::PointerEvent &event) override;
    void drag(engine::PointerEvent &event) override;
    void endDrag(engine::PointerEvent &event) override;

private:
    engine::SceneObject &affected() const { return affectedTransform ? *affectedTransform : object(); }
    glm::vec3 authoredScale() const;
    void setAuthoredScale(glm::vec3 scale) { _authoredScale = scale; }
    void checkOnHold();
    void pointerHold();
    void keepUnderFinger();
    void endPress();
    void setSize(float size);
    bool hasSize(float size) const;
    float shownSize() const;
    engine::Sequence sizeSteps(float from, float to, float seconds, engine::Ease ease);
    void playButtonSound() const;
    glm::vec3 scaleOf(float size) const;

    engine::Ref<engine::PointerRouter> eventTrigger;                     // by default that of the button's object
    engine::Ref<engine::SceneObject> affectedTransform;                  // what squeezes; by default that object
    std::vector<engine::Ref<engine::SceneObject>> affectedTransformList; // what else shrinks while it is pressed
    bool animateScale = false;                                           // pulses while idle
    float duration = 1;                                                  // of half a pulse
    float scaleDownSize = 0.85f;
    float scaleUpSize = 1;
    bool flip = false;           // mirrored
    bool clearAfterHold = false; // no longer looks pressed once the hold has fired
    bool playSound = false;
    engine::BoundEvent<> _afterClick;
    engine::BoundEvent<> _pointerDown;
    engine::BoundEvent<> _pointerUp;
    engine::BoundEvent<> _pointerHold;
    engine::BoundEvent<> _pointerClick; // can be authored, but is never raised

    std::optional<glm::vec3> _authoredScale;
    bool _isDown = false;
    bool _holdFired = false;
    engine::Ref<engine::HitArea> _grip;          // while it is pressed
    engine::Sequence _squeeze;                   // the press, or the wobble after it
    engine::Sequence _seq;                       // the idle pulse
    float _size = 1;                             // that the button wrote last
    engine::Ref<engine::ScrollView> _scrollView; // that it was last dragged in
};
