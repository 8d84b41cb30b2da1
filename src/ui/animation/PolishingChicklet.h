#pragma once

#include "engine/object/SceneObject.h"

// Scales, turns or shifts a part of a list's cell by how near the cell is to a hot spot of its scroll view: cells that
// grow as they pass the middle. Scale and position are at their maximum on the hot spot and at their minimum from the
// threshold on; the angle goes from its minimum on the far side to its maximum on the near one.
class PolishingChicklet : public engine::Component {
    REGISTERED;

public:
    enum class HotSpot { TrayLeft, TrayMid }; // the view's lower left corner, or its middle
    enum class ApplyTo { Scale, LocalRotation, LocalPosition };
    enum class Ease { Linear, Sqrt, Pow };

    void started() override;
    void lateUpdate() override;

private:
    enum class Axis { Horizontal, Vertical };

    float offset() const;

    HotSpot _hotSpot = HotSpot::TrayLeft;
    ApplyTo _applyTo = ApplyTo::Scale;
    glm::vec3 _vector3Min{0};
    glm::vec3 _vector3Max{0};
    float _distanceThresold = 0; // in units of the reference resolution
    Ease _ease = Ease::Pow;

    engine::Ref<engine::SceneObject> _host; // the scroll view
    Axis _axis = Axis::Horizontal;
    glm::vec2 _referenceResolution{1};
};
