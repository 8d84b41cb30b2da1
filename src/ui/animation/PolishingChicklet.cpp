/*
 * Looks up the scroll view above the object once, then in each late update turns the cell's
 * distance from the hot spot into a part from -1 to 1 and blends between minimum and maximum by
 * it. Without a scroll view _host stays null and nothing is changed.
 */
#include "ui/animation/PolishingChicklet.h"

#include "engine/device/Screen.h"
#include "engine/draw/Canvas.h"
#include "engine/object/Register.h"
#include "engine/ui/ScrollView.h"
#include "ui/canvas/CanvasManager.h"
#include "ui/lists/MonoChicklet.h"

using namespace engine;

REGISTER(PolishingChicklet, Component) {
    field("_hotSpot", &PolishingChicklet::_hotSpot);
    field("_applyTo", &PolishingChicklet::_applyTo);
    field("_vector3Min", &PolishingChicklet::_vector3Min);
    field("_vector3Max", &PolishingChicklet::_vector3Max);
    field("_distanceThresold", &PolishingChicklet::_distanceThresold);
    field("_ease", &PolishingChicklet::_ease);
}

void PolishingChicklet::started() {
    const auto view = object().componentAbove<ScrollView>();
    if (!view)
        return;
    _host = &view->object();
    _axis = view->horizontal() ? Axis::Horizontal : Axis::Vertical;
    const auto layer = CanvasManager::GetLayerQuiet(CanvasManager::Layer::UI);
    _referenceResolution = layer->componentAbove<Canvas>()->referenceResolution();
}

// From the cell to the hot spot: 0 on it, 1 or -1 from the threshold on.
float PolishingChicklet::offset() const {
    const int axis = _axis == Axis::Horizontal ? 0 : 1;
    // Converts to screen pixels: 200 at a reference width of 1000 become 300 on a screen 1500
    // wide.
    const float threshold = _distanceThresold * float(Screen::size()[axis]) / _referenceResolution[axis];
    const auto corners = _host->transform().worldCorners();
    const glm::vec3 hotSpot = _hotSpot == HotSpot::TrayLeft ? corners[0] : (corners[0] + corners[2]) / 2.0f;
    const auto cell = object().componentAbove<MonoChicklet>();
    // Measured from the cell where there is one, because the object itself may be shifted by the
    // result.
    const float way = hotSpot[axis] - (cell ? cell->object() : object()).transform().worldPosition()[axis];
    // Without a threshold any distance counts as the full one.
    const float part = threshold > 0 ? std::clamp(way / threshold, -1.0f, 1.0f) : glm::sign(way);
    if (_ease == Ease::Linear)
        return part;
    // Squaring loses the sign, so it is put back: -0.5 becomes -0.25 with Pow and about -0.71 with
    // Sqrt.
    return std::copysign(_ease == Ease::Sqrt ? std::sqrt(std::abs(part)) : part * part, part);
}

void PolishingChicklet::lateUpdate() {
    if (!_host)
        return;
    Transform &transform = object().transform();
    const float part = offset();
    // Keeps the sign: -1 gives the minimum, 0 the middle and 1 the maximum, written as world
    // angles.
    if (_applyTo == ApplyTo::LocalRotation)
        transform.setWorldAngles(glm::mix(_vector3Min, _vector3Max, (part + 1) / 2));
    else if (_applyTo == ApplyTo::Scale)
        transform.setLocalScale(glm::mix(_vector3Max, _vector3Min, std::abs(part)));
    else
        transform.setLocalPosition(glm::mix(_vector3Max, _vector3Min, std::abs(part)));
}
