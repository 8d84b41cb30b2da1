#pragma once

#include "engine/draw/Canvas.h"
#include "engine/draw/Graphic.h"
#include "engine/input/Input.h"
#include "tests/support/EngineTest.h"

// A plain rectangle that takes taps.
class Plate : public engine::Graphic {
    REGISTERED;

protected:
    void fill(engine::Mesh &, const engine::Rect &) override {}
};

// A screen of 1920 x 1080 with one canvas, and a player with several fingers.
class PlayerTest : public EngineTest {
protected:
    PlayerTest() { canvas = makeCanvas("canvas", 0); }

    static engine::Ref<engine::SceneObject> makeCanvas(const char *name, int order);
    // An object by its middle, in units from the parent's middle.
    static engine::Ref<engine::SceneObject> place(const char *name, const engine::Ref<engine::SceneObject> &parent,
                                                  glm::vec2 middle, glm::vec2 size);
    // The same with a plate on it.
    static engine::Ref<engine::SceneObject> plate(const char *name, const engine::Ref<engine::SceneObject> &parent,
                                                  glm::vec2 middle, glm::vec2 size);
    // Writes an authored field.
    static void set(const engine::Ref<engine::Component> &component, const char *field, const engine::Value &value);
    static glm::vec2 middleOf(const engine::Ref<engine::SceneObject> &object);

    void press(glm::vec2 point, int finger = 0);
    void move(glm::vec2 point, int finger = 0);
    void release(glm::vec2 point, int finger = 0);
    void tap(glm::vec2 point, int finger = 0);
    void tap(const engine::Ref<engine::SceneObject> &object) { tap(middleOf(object)); }
    // A finger that is laid down, moves evenly and stays on the screen.
    void pull(glm::vec2 from, glm::vec2 to, double seconds, int finger = 0);
    void swipe(glm::vec2 from, glm::vec2 to, double seconds, int finger = 0);

    engine::Ref<engine::SceneObject> canvas;
};
