/*
 * Builds one canvas layer and decides whether it shows. Emptiness and outside requests to turn it
 * off share one counter, and the object is active only while that counter is at zero.
 */
#include "ui/canvas/CanvasLayer.h"

#include "engine/draw/Canvas.h"
#include "engine/layout/HorizontalGroup.h"
#include "engine/layout/LayoutElement.h"
#include "engine/object/Register.h"
#include "engine/value/Enum.h"

using namespace engine;

REGISTER(CanvasManager::CanvasLayer, Component) {}

Ref<HorizontalGroup> CanvasManager::CanvasLayer::MarginsAround(const SceneObject &object) {
    // The group sits on the canvas object itself and exists only if the layer was set up with
    // margins.
    const auto canvas = object.outermostComponent<Canvas>();
    return canvas ? canvas->object().component<HorizontalGroup>() : nullptr;
}

void CanvasManager::CanvasLayer::setup(Layer layer, int sortOrder, bool autoMargins) {
    object().setName(enumName(layer));
    object().add<Canvas>()->setOrder(sortOrder);
    if (autoMargins) {
        const auto margins = object().add<HorizontalGroup>();
        margins->setControls(true, true);
        margins->setAlignment(Alignment::Centre);
        _middle = SceneObject::make("middle", &object());
        _middle->transform().makeRect();
        const auto room = _middle->add<LayoutElement>();
        room->setFlexibleWidth(1);
        room->setFlexibleHeight(1);
    }
    if (layer == Layer::DoNotDestroy)
        object().setPersistent();
    // The layer starts with nothing in it. `_empty` is still false here, so this call really
    // counts and hides it.
    isEmpty();
}

void CanvasManager::CanvasLayer::fit(const Canvas &model, const engine::Padding &padding) {
    const auto canvas = object().component<Canvas>();
    canvas->setMatch(model.match());
    canvas->setReferenceResolution(model.referenceResolution());
    if (const auto margins = object().component<HorizontalGroup>())
        margins->setPadding(padding);
}

void CanvasManager::CanvasLayer::isEmpty() {
    // The exchange lets repeated calls count once, so emptiness never adds more than one to the
    // counter.
    if (!std::exchange(_empty, true))
        turnOff();
}

void CanvasManager::CanvasLayer::isNotEmpty() {
    if (std::exchange(_empty, false))
        turnOn();
}

void CanvasManager::CanvasLayer::turnOn() {
    // Calls must pair up with turnOff. An empty layer that is also turned off stands at 2; getting
    // content brings it to 1, still hidden, and only this second step to 0 shows it.
    if (--_offCount == 0)
        object().setActive(true);
}

void CanvasManager::CanvasLayer::turnOff() {
    if (_offCount++ == 0)
        object().setActive(false);
}
