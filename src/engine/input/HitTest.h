#pragma once

#include "engine/object/Ref.h"

#include <glm/vec2.hpp>
#include <vector>

namespace engine {

class Canvas;
class SceneObject;

// Finds the elements that take taps at a point: canvases from front to back, and within one the reverse order of
// drawing. Masks clip, canvas groups may let taps through, and what shows its back takes none.
class HitTest {
public:
    static Ref<SceneObject> topmost(glm::vec2 point);
    // Over all canvases, or on one.
    static std::vector<Ref<SceneObject>> all(glm::vec2 point, const Canvas *canvas = nullptr);
    // Whether a canvas group on the object or above it does.
    static bool letsTapsThrough(const SceneObject &object);

private:
    HitTest(glm::vec2 point, bool onlyTopmost) : _point(point), _onlyTopmost(onlyTopmost) {}

    void searchAll(const Canvas *onlyThis);
    // Says whether the search is over.
    bool search(SceneObject &object, bool isCanvas = false);

    glm::vec2 _point;
    bool _onlyTopmost;
    std::vector<Ref<SceneObject>> _found;
};

} // namespace engine
