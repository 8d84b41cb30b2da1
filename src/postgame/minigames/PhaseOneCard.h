#pragma once

#include "engine/motion/Sequence.h"
#include "engine/object/SceneObject.h"

class GlintSparkleAnimation;
namespace engine {
class Button;
}

// One of the three cards of `ModalPhaseOneReward`, which knows its places and how to fly between them. A place is an
// empty object whose width the card takes. In flight the card lies in front of everything, outside its dialog, and
// lets taps through to the table.
class PhaseOneCard : public engine::Component {
    REGISTERED;

public:
    using Object = engine::Ref<engine::SceneObject>;

    engine::Sequence tossToFloat();
    engine::Sequence tossToSlot();
    // With `spins` it turns three times on the way, and ends at the place's angle.
    engine::Sequence toss(const Object &place, float seconds, bool spins);
    engine::Sequence toss(const Object &place, const Object &sizeOf, float seconds, bool spins);
    engine::Sequence slideTo(const Object &place, float seconds);
    void glint(std::function<void()> callback);
    // Becomes a part of the dialog again, and lies in its slot also when the window has changed under its flight.
    void restInSlot();
    void setPickable(bool pickable);

private:
    float scaleAt(const Object &place) const;

    Object _floating;  // where it shows itself when the dialog opens
    Object _choosable; // its slot
    engine::Ref<engine::Button> _button;
    engine::Ref<GlintSparkleAnimation> _glint;
};
