#pragma once

namespace engine {

class SceneObject;

// How long an object would like to be along one axis: what its components ask for, taken together. Spare room is
// shared out by the flexible parts.
struct LayoutWish {
    float minimum = 0;
    float preferred = 0; // never below the minimum
    float flexible = 0;

    static LayoutWish width(const SceneObject &object);
    static LayoutWish height(const SceneObject &object, float width);
};

} // namespace engine
