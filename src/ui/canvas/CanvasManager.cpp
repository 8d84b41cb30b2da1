/*
 * Keeps a root canvas and its layers scaled to the screen and clear of its unsafe edges. The first
 * use creates the manager, which builds the layers, measures the screen and measures again
 * whenever the screen changes. Each measurement stores the padding and the scale in state shared
 * by the process, passes them to the layers and then tells the listeners. The static functions
 * reach the layers through the manager, creating it if need be.
 */
#include "ui/canvas/CanvasManager.h"

#include "engine/base/Static.h"
#include "engine/device/Screen.h"
#include "engine/draw/Canvas.h"
#include "engine/object/Register.h"
#include "ui/canvas/CameraFinder.h"
#include "ui/canvas/CanvasLayer.h"
#include "ui/input/EventMeditator.h"
#include "ui/input/InputManager.h"

#include <cmath>

using namespace engine;

namespace {

// Lives outside the manager, so that the lasting layer, the last measurements and the listeners
// outlive any one manager.
struct Process {
    Ref<CanvasManager> singleton;
    Ref<CanvasManager::CanvasLayer> doNotDestroy;
    engine::Padding padding;
    float pixelsPerUnit = 1;
    bool settedUp = false;
    Event<> onRefit;
};
Static<Process> process;

bool isUnusuallyLong(glm::vec2 screen) {
    const float aspect = screen.x / screen.y;
    // Tall screens count as long below 0.545 and wide ones above 1.83: 9 by 16 is 0.5625 and
    // normal, 9 by 20 is 0.45 and long.
    return screen.x < screen.y ? aspect < 6.0f / 11 : aspect > 11.0f / 6;
}

engine::Padding outsideSafeArea(glm::vec2 screen, float pixelsPerUnit) {
    const Rect safe = Screen::safeArea();
    // Pixels become canvas units, rounded to the nearest: 101 pixels at 2 pixels per unit are 50.5
    // and give 50, as ties usually go to the even number.
    const auto units = [=](float pixels) { return int(std::lrint(pixels / pixelsPerUnit)); };
    return {.left = units(safe.x),
            .right = units(screen.x - safe.right()),
            .top = units(screen.y - safe.top()),
            .bottom = units(safe.y)};
}

} // namespace

REGISTER(CanvasManager, Component) {
    field("_autoMargins", &CanvasManager::_autoMargins);
}

CanvasManager &CanvasManager::Singleton() {
    if (!process->singleton) {
        const auto root = SceneObject::make("Canvas");
        // The canvas has to be there before the manager, whose `created` reads its resolution and
        // match and registers the manager as the singleton.
        const auto canvas = root->add<Canvas>();
        canvas->setOrder(-1);
        canvas->setMatch(0);
        root->add<CanvasManager>();
        root->add<InputManager>();
        root->add<EventMeditator>();
    }
    return *process->singleton;
}

void CanvasManager::created() {
    process->singleton = this;
    _canvas = object().component<Canvas>();
    // Saved before the first measurement, which overwrites both values on the canvas.
    _authoredResolution = _canvas->referenceResolution();
    _authoredMatch = _canvas->match();
    makeLayers();
    measure();
    listen(Screen::onChange(), [this] { measure(); });
}

void CanvasManager::makeLayers() {
    for (std::size_t i = 0; i < _layers.size(); ++i) {
        const bool lasts = Layer(i) == Layer::DoNotDestroy;
        // The lasting layer is made once per process; a later manager takes over the existing one
        // with its contents and doesn't set it up again.
        if (lasts && process->doNotDestroy) {
            _layers[i] = process->doNotDestroy;
            continue;
        }
        _layers[i] = SceneObject::make("layer")->add<CanvasLayer>();
        _layers[i]->setup(Layer(i), int(i), _autoMargins);
        if (lasts)
            process->doNotDestroy = _layers[i];
    }
}

void CanvasManager::StaticSetup(bool forceSetup) {
    if (forceSetup || !process->settedUp)
        Singleton().measure();
}

// Always from the authored values, so that a window may change its shape any number of times.
void CanvasManager::measure() {
    process->settedUp = true;
    // At least one pixel each way, so that a screen without size can't cause a division by zero.
    const glm::vec2 screen = glm::max(glm::vec2(Screen::size()), 1.0f);
    // A long screen is matched along the other axis: an authored 1 becomes 0, and anything else
    // becomes 1.
    const float match = !isUnusuallyLong(screen) ? _authoredMatch : _authoredMatch == 1 ? 0 : 1;
    const glm::vec2 room = _autoMargins ? glm::max(Screen::safeArea().size(), 1.0f) : screen;
    // The tighter axis decides, so the whole authored area fits. 1000 by 500 units in a room of
    // 2000 by 1500 pixels allow 2 and 3, and 2 is taken.
    const float pixelsPerUnit = std::min(room.x / _authoredResolution.x, room.y / _authoredResolution.y);
    const engine::Padding padding = _autoMargins ? outsideSafeArea(screen, pixelsPerUnit) : engine::Padding();
    process->padding = padding;
    process->pixelsPerUnit = pixelsPerUnit;

    glm::vec2 resolution = _authoredResolution + glm::vec2(padding.horizontal(), padding.vertical());
    const int axis = match == 1 ? 1 : 0;
    // Makes the matched axis yield exactly the scale found above. With 1500 pixels of height at 2
    // pixels per unit it becomes 750, although 500 were authored.
    resolution[axis] = screen[axis] / pixelsPerUnit; // more than that where the other axis is the tight one
    _canvas->setMatch(match);
    _canvas->setReferenceResolution(resolution);
    for (const Ref<CanvasLayer> &layer : _layers)
        layer->fit(*_canvas, padding);
    // Comes last, so that listeners find the new padding, scale and layers in place.
    process->onRefit.raise();
}

Event<> &CanvasManager::OnRefit() {
    return process->onRefit;
}

Padding CanvasManager::Padding() {
    StaticSetup(false);
    return process->padding;
}

Rect CanvasManager::SafeArea() {
    return Screen::safeArea();
}

CanvasManager::CanvasLayer &CanvasManager::layerOf(Layer layer) {
    // `at` throws for a layer outside the array.
    return *Singleton()._layers.at(std::size_t(layer));
}

Ref<SceneObject> CanvasManager::GetLayer(Layer layer) {
    // Asking for a layer this way marks it as filled and so may show it; GetLayerQuiet leaves its
    // state alone.
    layerOf(layer).isNotEmpty();
    return GetLayerQuiet(layer);
}

Ref<SceneObject> CanvasManager::GetLayerQuiet(Layer layer) {
    return layerOf(layer).container();
}

Ref<SceneObject> CanvasManager::GetLayerOf(const SceneObject &object) {
    const auto layer = object.componentAbove<CanvasLayer>();
    // An object outside the layers gets the ContextOverlay layer, which is marked as filled by
    // this.
    return layer ? Ref(&layer->object()) : GetLayer(Layer::ContextOverlay);
}

void CanvasManager::LayerOn(Layer layer) {
    layerOf(layer).turnOn();
}

void CanvasManager::LayerOff(Layer layer) {
    layerOf(layer).turnOff();
}

void CanvasManager::WorldSpaceOn(Layer untilLayer) {
    // Counts every layer from the first up to and including this one, so WorldSpaceOff needs the
    // same layer to undo it.
    for (int layer = 0; layer <= int(untilLayer); ++layer)
        layerOf(Layer(layer)).worldSpaceOn();
}

void CanvasManager::WorldSpaceOff(Layer untilLayer) {
    for (int layer = 0; layer <= int(untilLayer); ++layer)
        layerOf(Layer(layer)).worldSpaceOff();
}

glm::vec3 CanvasManager::WorldToCanvasSpace(Layer layer, glm::vec3 position) {
    return {CanvasExtensions::WorldToCanvas(*layerOf(layer).object().component<Canvas>(), position), 0};
}

float CanvasManager::PixelsPerUnit() {
    StaticSetup(false);
    return process->pixelsPerUnit;
}

float CanvasManager::LayerScale(Layer layer) {
    return 1 / GetLayerQuiet(layer)->transform().localScale().x;
}

glm::vec2 CanvasManager::SizeDelta() {
    // The first active layer stands for all of them; with every layer hidden the size is zero.
    for (const Ref<CanvasLayer> &layer : Singleton()._layers)
        if (layer->object().isActive())
            return layer->container()->transform().rect().size();
    return glm::vec2(0);
}

void TransformExtensions::SetCanvasLayer(SceneObject &object, CanvasManager::Layer layer, bool keepWorldPlace) {
    object.setParent(CanvasManager::GetLayer(layer), keepWorldPlace);
}

glm::vec2 CanvasExtensions::WorldToCanvas(const Canvas &canvas, glm::vec3 position, const Camera *camera) {
    // Moves the origin to the middle of the canvas: on one of 1000 by 600, the viewport point
    // (0.75, 0.5) becomes (250, 0).
    return (glm::vec2((camera ? camera : CameraFinder::Main())->toViewport(position)) - 0.5f) * canvas.size();
}
