/*
 * Hands out one constant view, whose viewport point is the screen point divided by the screen's
 * size.
 */
#include "ui/canvas/CameraFinder.h"

#include "engine/device/Screen.h"

glm::vec3 Camera::toViewport(glm::vec3 world) const {
    return {toScreen(world) / glm::vec2(engine::Screen::size()), world.z};
}

const Camera *CameraFinder::Main() {
    static constexpr Camera view;
    return &view;
}
