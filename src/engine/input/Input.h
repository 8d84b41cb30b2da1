#pragma once

#include "engine/input/PointerEvent.h"
#include "engine/object/SceneObject.h"

#include <string>
#include <vector>

namespace engine {

class Canvas;

enum class TouchPhase { Began, Moved, Stationary, Ended, Canceled };

// A finger on the screen as a frame finds it. What was pressed and released between two frames is seen in both.
struct Touch {
    int finger = 0;
    TouchPhase phase = TouchPhase::Began;
    glm::vec2 position{0};
    glm::vec2 movement{0};
};

// What the player does with fingers, mouse and keys. The window, or the driver of a headless game, feeds it; the frame
// loop turns it into pointer and key events; components may also read it as it stands in this frame.
class Input {
public:
    // --- As it stands in this frame ---
    static const std::vector<Touch> &touches(); // a mouse with its button down is finger 0
    static glm::vec2 mousePosition();
    static bool mouseButton();
    static glm::vec2 wheel();
    // Keys by name: "A", "Return", "Escape", "Left", "Delete", "F1", "Left Ctrl", "Right Shift".
    static bool isKeyHeld(std::string_view key);
    static bool wentDown(std::string_view key);
    static bool wentUp(std::string_view key);
    static const std::string &typedText();

    // All elements that take taps under a point, topmost first, over all canvases.
    static std::vector<Ref<SceneObject>> under(glm::vec2 point);
    static std::vector<Ref<SceneObject>> under(glm::vec2 point, const Canvas &canvas); // on this one alone
    // Whether the mouse or a finger is over an element at all, or over this object or something below it.
    static bool isPointerOverElement();
    static bool isPointerOver(const SceneObject &object);
    // Whether a lifted finger would click what it was pressed on. Not so if the press was meant for what has just gone.
    static bool isAboutToClick(int pointer);

    // Sends an event to one object alone, and says whether anybody there handles it.
    template <class Handler>
    static bool send(SceneObject &object, void (Handler::*handler)(PointerEvent &), PointerEvent &event);

    // --- Fed from outside ---
    static void pointerMoved(int pointer, glm::vec2 position);
    static void pointerPressed(int pointer, glm::vec2 position);
    static void pointerReleased(int pointer, glm::vec2 position);
    static void pointerCanceled(int pointer);
    static void allPointersCanceled();
    static void wheelTurned(glm::vec2 amount);
    static void keyPressed(std::string_view key);
    static void keyReleased(std::string_view key);
    static void textTyped(std::string_view text);

    // The step of a frame, for the loop alone.
    static void dispatch();
};

template <class Handler>
bool Input::send(SceneObject &object, void (Handler::*handler)(PointerEvent &), PointerEvent &event) {
    bool handled = false;
    for (const Ref<Component> &component : object.components<Component>())
        if (component && component->isActive())
            if (Handler *receiver = castComponent<Handler>(*component)) {
                handled = true;
                guarded([&] { (receiver->*handler)(event); });
            }
    return handled;
}

} // namespace engine
