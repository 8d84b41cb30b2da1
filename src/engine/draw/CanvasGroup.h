#pragma once

#include "engine/object/Component.h"

namespace engine {

// Fades, and switches the taps of, everything at and below its object. Groups above combine with it.
class CanvasGroup : public Component {
    REGISTERED;

public:
    float alpha() const { return _alpha; }
    void setAlpha(float alpha) { _alpha = alpha; }
    bool interactable() const { return _interactable; }
    void setInteractable(bool interactable) { _interactable = interactable; }
    bool blocksTaps() const { return _blocksTaps; }
    void setBlocksTaps(bool blocksTaps) { _blocksTaps = blocksTaps; }

private:
    float _alpha = 1;
    bool _interactable = true;
    bool _blocksTaps = true; // off: taps go through to what lies behind
};

} // namespace engine
