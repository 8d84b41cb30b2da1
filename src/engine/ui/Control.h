#pragma once

#include "engine/draw/Graphic.h"
#include "engine/draw/Sprite.h"
#include "engine/input/PointerEvent.h"

namespace engine {

// The base of what a player presses: buttons, toggles, drop-downs. Knows whether it may be pressed now, and shows by
// its target's looks whether it is.
class Control : public Component, public IPointerEnter, public IPointerExit, public IPointerDown, public IPointerUp {
    REGISTERED;

public:
    bool interactable() const { return _interactable; } // its own flag
    void setInteractable(bool interactable);
    // Its own flag, and those of all canvas groups above.
    bool isReallyInteractable() const;

    // What shows the state: the graphic on the same object, unless another one is given.
    const Ref<Graphic> &target() const { return _target; }
    void setTarget(const Ref<Graphic> &target);
    // Shows the control at rest at once, although a finger still holds it.
    void resetLook();

    void created() override;
    void lateUpdate() override;
    void disabled() override;
    void pointerEnter(PointerEvent &event) override;
    void pointerExit(PointerEvent &event) override;
    void pointerDown(PointerEvent &event) override;
    void pointerUp(PointerEvent &event) override;

private:
    enum class Look { Normal, Pressed, Disabled };

    void refreshLook();
    void show(Look look);
    void showSprite(const Ref<Sprite> &sprite);

    bool _interactable = true;
    Ref<Graphic> _target;
    // A state shows its picture, or its tint when it has none.
    Ref<Sprite> _pressedSprite;
    Ref<Sprite> _disabledSprite;
    Colour _pressedTint = Colour::rgb(0xD0D0D0);
    Colour _disabledTint = Colour::rgb(0xC8C8C8, 0.6f);

    Ref<Sprite> _ownSprite;   // the target's, while a state's picture stands in for it
    Ref<Sprite> _stateSprite; // that picture
    Look _look = Look::Normal;
    float _grace = 0; // seconds for which it still looks on while a group above is off
    bool _held = false;
    int _pointersOver = 0;
};

} // namespace engine
