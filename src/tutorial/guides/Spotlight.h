#pragma once

#include "engine/motion/Playback.h"
#include "ui/canvas/CanvasManager.h"

#include <optional>

namespace Vostrand::Tutorial {

// Makes one element of the live screen stand out: lifts it onto a dim that catches all other taps, and lets it pulse.
// The element lies in a frame that follows its parent, so its own place and movements stay as they are. It is hidden
// and destroyed with that parent, and the game may take it elsewhere meanwhile.
class Spotlight : public engine::Component {
    REGISTERED;

public:
    using Object = engine::Ref<engine::SceneObject>;
    static constexpr float fadeSeconds = 0.35f;

    // Its dim is clear at first, and hides the `Blocker` until it is cleared.
    static engine::Ref<Spotlight> Make(const Object &target, CanvasManager::Layer layer);
    static engine::Ref<Spotlight> MakeWithoutDim(const Object &target); // for the pulse alone
    static engine::Ref<Spotlight> On(const Object &target);             // null when there is none

    void pulse();
    // Leaves an empty placeholder, so that a layout doesn't close the gap.
    void lift();
    void darken();
    // Ends the pulse and the lift.
    void putBack();
    // Puts the element back; then the dim fades away, or is gone at once.
    void clear(bool fades);

    void lateUpdate() override;

private:
    void followParent();
    void advancePulse();

    Object _target, _targetParent, _frame, _placeHolder;
    engine::Playback _fade;
    std::optional<double> _pulseSeconds; // empty without a pulse
    glm::vec3 _ownScale{1}, _pulsedScale{1};
    bool _suspendsBlocker = false;
};

} // namespace Vostrand::Tutorial
