#pragma once

#include <glm/vec2.hpp>
#include <glm/vec3.hpp>

// The view on the world. The engine has one: it looks straight along z, never moves, and shows a unit as a pixel.
class Camera {
public:
    glm::vec2 toScreen(glm::vec3 world) const { return world; }
    glm::vec3 toViewport(glm::vec3 world) const; // 0 to 1 from the lower left corner; z stays
};

// The camera for each part of the picture. All are that one view, and never null.
namespace CameraFinder {

const Camera *Main();
inline constexpr auto UI = Main, Overlay = Main, Camera3D = Main, TopMost = Main;

} // namespace CameraFinder
