#pragma once

#include "engine/layout/Padding.h"
#include "engine/object/SceneObject.h"

#include <array>

namespace engine {
class Canvas;
}
class Camera;

// Owns the six canvases in front of the context, on which all screens and dialogs lie, and fits them to the screen: a
// whole reference screen of 1920 × 1080 is always seen, inside the safe area. It stands on the scene's root, beside the
// canvas of the contexts; a scene without one, such as a template shown alone, gets one when it is first needed.
//
//     TransformExtensions::SetCanvasLayer(*toast, CanvasManager::Layer::TopMost);
class CanvasManager : public engine::Component {
    REGISTERED;

public:
    // From back to front. The last one survives scene loads.
    enum class Layer { ContextOverlay, BottomMost, UI, Modal, TopMost, DoNotDestroy };
    class CanvasLayer;

    // The parent for what lies on a layer; it is as large as the safe area. A layer is hidden until somebody asks.
    static engine::Ref<engine::SceneObject> GetLayer(Layer layer);
    static engine::Ref<engine::SceneObject> GetLayerQuiet(Layer layer); // leaves a hidden layer hidden
    // The layer that an object lies on; the container of `ContextOverlay` when it lies on none.
    static engine::Ref<engine::SceneObject> GetLayerOf(const engine::SceneObject &object);

    // Every `LayerOff` needs its `LayerOn`.
    static void LayerOn(Layer layer);
    static void LayerOff(Layer layer);
    // For the layers up to and including that one. Counted only: world and screen are one space in this engine.
    static void WorldSpaceOn(Layer untilLayer);
    static void WorldSpaceOff(Layer untilLayer);

    // A point on the screen in the layer's units, from the middle of the screen.
    static glm::vec3 WorldToCanvasSpace(Layer layer, glm::vec3 position);
    static float PixelsPerUnit();         // of every layer: 1 on the reference screen, 2 on one twice as large
    static float LayerScale(Layer layer); // undoes what a layer's container was scaled by; 1 on any screen
    static glm::vec2 SizeDelta();         // of a layer's container; zero while all layers are hidden
    static engine::Rect SafeArea();       // in pixels
    static engine::Padding Padding();     // what lies outside the safe area, in a layer's units
    // Measures the screen, unless that was done and isn't forced.
    static void StaticSetup(bool forceSetup);
    // The layers have been fitted to another size or safe area.
    static engine::Event<> &OnRefit();

    bool autoMargins() const { return _autoMargins; }

    void created() override;

private:
    static CanvasManager &Singleton();
    static CanvasLayer &layerOf(Layer layer);
    void measure();
    void makeLayers();

    engine::Ref<engine::Canvas> _canvas; // of the contexts; the layers are scaled like it
    std::array<engine::Ref<CanvasLayer>, std::size_t(Layer::DoNotDestroy) + 1> _layers;
    bool _autoMargins = true; // keeps the layers' content inside the safe area
    glm::vec2 _authoredResolution{0};
    float _authoredMatch = 0;
};

namespace TransformExtensions {

// Puts the object on the layer, in front of all that is there. One that is its child already keeps its place.
void SetCanvasLayer(engine::SceneObject &object, CanvasManager::Layer layer, bool keepWorldPlace = false);

} // namespace TransformExtensions

namespace CanvasExtensions {

// A point on the screen in the canvas's units, from its middle.
glm::vec2 WorldToCanvas(const engine::Canvas &canvas, glm::vec3 position, const Camera *camera = nullptr);

} // namespace CanvasExtensions
