#pragma once

#include <glm/vec2.hpp>
#include <glm/vec3.hpp>
#include <glm/vec4.hpp>
#include <optional>
#include <string>
#include <string_view>

namespace engine {

class SceneObject;

// What the attributes of an <object> or <use> say about its place, size and whether it is shown. They are collected
// first and applied together, so their order doesn't matter.
class Placement {
public:
    static bool hasAttribute(std::string_view name);

    // Takes in one attribute. Returns what is wrong with it; empty when all is well.
    std::string read(std::string_view name, std::string_view text);
    // What a <use> says goes before what the used template says of itself.
    void overrideWith(const Placement &use);
    // What is wrong with the attributes taken together; empty when all is well.
    std::string misfit() const;
    void applyTo(SceneObject &object) const;

private:
    bool readAnchors(std::string_view text, bool movesPivot);
    bool readValue(std::string_view name, std::string_view text);
    bool stretches(int axis) const;

    std::optional<glm::vec4> _anchors;     // left, bottom, right, top, in parts of the parent
    std::optional<glm::vec2> _anchorPivot; // where `at` puts the pivot
    std::optional<glm::vec2> _pivot;
    std::optional<glm::vec4> _offsets; // inwards from left, bottom, right, top
    std::optional<float> _size[2];
    std::optional<float> _position[2];
    std::optional<glm::vec3> _scale;
    std::optional<float> _angle;
    std::optional<bool> _hidden;
};

} // namespace engine
