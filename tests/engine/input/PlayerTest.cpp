/*
 * Builds the canvases and plates that input tests touch, and plays a finger on them. press(),
 * move() and release() each hand one event to Input and run one frame, so it has taken effect when
 * they return; tap(), pull() and swipe() are put together from these.
 */
#include "tests/engine/input/PlayerTest.h"

#include "engine/object/Register.h"

using namespace engine;

REGISTER(Plate, Graphic) {}

Ref<SceneObject> PlayerTest::makeCanvas(const char *name, int order) {
    const auto object = SceneObject::make(name);
    object->add<Canvas>()->setOrder(order);
    return object;
}

Ref<SceneObject> PlayerTest::place(const char *name, const Ref<SceneObject> &parent, glm::vec2 middle, glm::vec2 size) {
    const auto object = SceneObject::make(name, parent);
    object->transform().makeRect();
    object->transform().setSizeDelta(size);
    object->transform().setAnchoredPosition(middle);
    return object;
}

Ref<SceneObject> PlayerTest::plate(const char *name, const Ref<SceneObject> &parent, glm::vec2 middle, glm::vec2 size) {
    const auto object = place(name, parent, middle, size);
    object->add<Plate>();
    return object;
}

void PlayerTest::set(const Ref<Component> &component, const char *field, const Value &value) {
    // When this fails it leaves only this function: fieldsWritten() is skipped, but the calling
    // test goes on.
    ASSERT_TRUE(component->classInfo().field(field)->set(*component, value, sceneContext()));
    component->fieldsWritten();
}

glm::vec2 PlayerTest::middleOf(const Ref<SceneObject> &object) {
    return object->transform().toWorld({object->transform().rect().centre(), 0});
}

void PlayerTest::press(glm::vec2 point, int finger) {
    Input::pointerPressed(finger, point);
    frame();
}

void PlayerTest::move(glm::vec2 point, int finger) {
    Input::pointerMoved(finger, point);
    frame();
}

void PlayerTest::release(glm::vec2 point, int finger) {
    Input::pointerReleased(finger, point);
    frame();
}

void PlayerTest::tap(glm::vec2 point, int finger) {
    press(point, finger);
    release(point, finger);
}

void PlayerTest::pull(glm::vec2 from, glm::vec2 to, double seconds, int finger) {
    press(from, finger);
    // Rounded, as 0.1 / 0.02 needn't come out as exactly 5. At least one step, so even 0 seconds
    // end at the target.
    const int frames = std::max(1, int(std::lround(seconds / 0.02)));
    // Starts at 1 because press() has spent a frame at the start.
    for (int i = 1; i <= frames; ++i)
        move(glm::mix(from, to, float(i) / float(frames)), finger);
}

void PlayerTest::swipe(glm::vec2 from, glm::vec2 to, double seconds, int finger) {
    pull(from, to, seconds, finger);
    release(to, finger);
}
