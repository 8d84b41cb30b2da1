/*
 * Gathers input from outside in a queue and works it off in dispatch. Each event updates the state
 * that can be read before any handler hears of it, so a handler that asks Input finds the event
 * already counted. The feeding functions touch nothing but the queue, and the readers therefore
 * answer as of the last dispatch. All share one State: pointers and held keys last from frame to
 * frame, while the wheel, the text and the sets of keys gone down or up start empty in each.
 */
#include "engine/input/Input.h"

#include "engine/base/Static.h"
#include "engine/input/HitTest.h"
#include "engine/input/KeyEvent.h"
#include "engine/input/Pointer.h"
#include "engine/object/Scene.h"

#include <map>
#include <set>

namespace engine {

namespace {

// Something that the player did, as it came from outside.
struct Fed {
    enum class Kind { Move, Press, Release, Cancel, Wheel, KeyDown, KeyUp, Text };

    Kind kind;
    int pointer = 0;
    glm::vec2 position{0}; // or how far the wheel turned
    std::string text{};    // or the key
};

using Keys = std::set<std::string, std::less<>>;

struct State {
    std::vector<Fed> waiting;
    std::map<int, Pointer> pointers;
    std::vector<Touch> touches;
    std::set<int> liftedAtOnce; // fingers whose end shows in the next frame
    glm::vec2 wheel{0};
    // The comparison of Keys takes a string_view as it is, so the readers need not build a string.
    Keys held, down, up;
    bool isShortcut = false; // the key that has just gone down; its letter may arrive as well, and is no text
    std::string text;
};
Static<State> state;

// Makes the pointer at its first use. A map leaves its entries in place when it grows, so a
// handler that calls mousePosition and thereby adds pointer 0 doesn't disturb the pointer at work
// or the loop in dispatch.
Pointer &pointer(int finger) {
    return state->pointers.try_emplace(finger, finger).first->second;
}

// Holds an empty reference for each other pointer that is up or holds nothing; Pointer::press only
// looks for an object that exists.
std::vector<Ref<SceneObject>> heldByOthersThan(int finger) {
    std::vector<Ref<SceneObject>> held;
    for (const auto &[other, pointer] : state->pointers)
        if (other != finger)
            held.push_back(pointer.held());
    return held;
}

// --- What can be read ---

Touch *touch(int finger) {
    // Passes over touches that have ended but can still be read in this frame. A finger that comes
    // down again meanwhile gets a new entry beside its old one.
    for (Touch &touch : state->touches)
        if (touch.finger == finger && touch.phase != TouchPhase::Ended && touch.phase != TouchPhase::Canceled)
            return &touch;
    return nullptr;
}

void beginFrame() {
    // Goes before the loop below: touches that the loop sets to Ended must stay readable for this
    // frame and go at the next.
    std::erase_if(state->touches, [](const Touch &touch) {
        return touch.phase == TouchPhase::Ended || touch.phase == TouchPhase::Canceled;
    });
    for (Touch &touch : state->touches) {
        touch.phase = state->liftedAtOnce.contains(touch.finger) ? TouchPhase::Ended : TouchPhase::Stationary;
        touch.movement = {};
    }
    state->liftedAtOnce.clear();
    state->wheel = {};
    state->down.clear();
    state->up.clear();
    state->text.clear();
}

void touchMoved(int finger, glm::vec2 position) {
    Touch *const moved = touch(finger);
    // A mouse that hovers has no touch, so its moves end here and reach the pointer alone.
    if (!moved || moved->position == position)
        return;
    // Adds up over the frame: steps from 10 to 14 and on to 20 give a movement of 10.
    moved->movement += position - moved->position;
    moved->position = position;
    // A touch that began in this frame stays Began, however far it moves.
    if (moved->phase == TouchPhase::Stationary)
        moved->phase = TouchPhase::Moved;
}

void touchBegan(int finger, glm::vec2 position) {
    // Press, release and press again within one frame make a single touch that goes on: the end
    // that was put off is dropped and the entry stays.
    state->liftedAtOnce.erase(finger);
    if (!touch(finger))
        state->touches.push_back({finger, TouchPhase::Began, position, {}});
}

void touchEnded(int finger, TouchPhase how) {
    Touch *const ended = touch(finger);
    // A touch that began in this frame keeps that phase until the next, or its beginning would
    // never be seen.
    if (ended && ended->phase == TouchPhase::Began)
        state->liftedAtOnce.insert(finger);
    else if (ended)
        ended->phase = how;
}

// --- Keys ---

KeyEvent describeKey(const std::string &key) {
    const auto held = [&](const char *left, const char *right) {
        // A key is no modifier of itself: Left Shift going down alone has no shift, but with Right
        // Shift held it has. This matters when it repeats, as it is in the held set by then.
        return (key != left && state->held.contains(left)) || (key != right && state->held.contains(right));
    };
    KeyEvent event{key};
    event.shift = held("Left Shift", "Right Shift");
    event.control = held("Left Ctrl", "Right Ctrl");
    event.alt = held("Left Alt", "Right Alt");
    event.command = held("Left GUI", "Right GUI");
    return event;
}

void tellListeners(void (IKeyListener::*handler)(const KeyEvent &), const KeyEvent &event) {
    // A listener may remove or switch off another one, so each is checked just before its turn.
    for (const Ref<Component> &component : Scene::all<Component>())
        if (component && component->isActive())
            if (IKeyListener *listener = castComponent<IKeyListener>(*component))
                guarded([&] { (listener->*handler)(event); });
}

void keyDown(const std::string &key) {
    KeyEvent event = describeKey(key);
    // Stays set until the next key goes down or up. With Control+A, an "a" that arrives as text
    // after the key is dropped in handle.
    state->isShortcut = event.isShortcut();
    event.repeated = !state->held.insert(key).second;
    if (!event.repeated)
        state->down.insert(key);
    tellListeners(&IKeyListener::keyDown, event);
}

void keyUp(const std::string &key) {
    state->isShortcut = false;
    // The release of a key that isn't held here is neither recorded nor passed on.
    if (state->held.erase(key) == 0)
        return;
    state->up.insert(key);
    tellListeners(&IKeyListener::keyUp, describeKey(key));
}

// --- What was fed ---

void handle(const Fed &fed) {
    switch (fed.kind) {
    case Fed::Kind::Move:
        touchMoved(fed.pointer, fed.position);
        return pointer(fed.pointer).move(fed.position);
    case Fed::Kind::Press:
        touchBegan(fed.pointer, fed.position);
        return pointer(fed.pointer).press(fed.position, heldByOthersThan(fed.pointer));
    case Fed::Kind::Release:
        // The last step must come before the end, since an ended touch is no longer found.
        touchMoved(fed.pointer, fed.position);
        touchEnded(fed.pointer, TouchPhase::Ended);
        return pointer(fed.pointer).release(fed.position);
    case Fed::Kind::Cancel:
        touchEnded(fed.pointer, TouchPhase::Canceled);
        return pointer(fed.pointer).cancel();
    case Fed::Kind::Wheel:
        state->wheel += fed.position;
        // The wheel belongs to the mouse, which is pointer 0.
        return pointer(0).turnWheel(fed.position);
    case Fed::Kind::KeyDown:
        return keyDown(fed.text);
    case Fed::Kind::KeyUp:
        return keyUp(fed.text);
    case Fed::Kind::Text:
        if (!state->isShortcut)
            state->text += fed.text;
        return;
    }
}

// Typed text reaches its field in the course of the frame. "Send" or Return would take the field without it.
bool mustWait(const Fed &fed) {
    // If "hi" and Return arrive together, the text is taken in this frame and Return in the next.
    const bool isReturn = fed.kind == Fed::Kind::KeyDown && (fed.text == "Return" || fed.text == "Keypad Enter");
    return !state->text.empty() && (isReturn || fed.kind == Fed::Kind::Press);
}

} // namespace

void Input::dispatch() {
    beginFrame();
    // What handlers feed waits for the next frame.
    const std::vector<Fed> fed = std::exchange(state->waiting, {});
    // Stops at the first event that must wait and keeps all after it, so that the order holds. The
    // text is empty at the start, so the first event never waits and the queue moves on in every
    // frame.
    auto next = fed.begin();
    for (; next != fed.end() && !mustWait(*next); ++next)
        handle(*next);
    // What was left over came before anything that handlers have fed in the meantime, so it goes
    // in front.
    state->waiting.insert(state->waiting.begin(), next, fed.end());
    for (auto &[finger, pointer] : state->pointers)
        pointer.lookAgain();
}

const std::vector<Touch> &Input::touches() {
    return state->touches;
}
glm::vec2 Input::mousePosition() {
    return pointer(0).position();
}
bool Input::mouseButton() {
    // A click that begins and ends within one frame still reads as down in that frame, because its
    // touch is Began until the next.
    return touch(0) != nullptr;
}
glm::vec2 Input::wheel() {
    return state->wheel;
}
bool Input::isKeyHeld(std::string_view key) {
    return state->held.contains(key);
}
bool Input::wentDown(std::string_view key) {
    return state->down.contains(key);
}
bool Input::wentUp(std::string_view key) {
    return state->up.contains(key);
}
const std::string &Input::typedText() {
    return state->text;
}

std::vector<Ref<SceneObject>> Input::under(glm::vec2 point) {
    return HitTest::all(point);
}

std::vector<Ref<SceneObject>> Input::under(glm::vec2 point, const Canvas &canvas) {
    return HitTest::all(point, &canvas);
}

bool Input::isPointerOverElement() {
    return std::any_of(state->pointers.begin(), state->pointers.end(),
                       [](const auto &entry) { return entry.second.over().exists(); });
}

bool Input::isAboutToClick(int pointer) {
    // Looks the pointer up without making one, as a question should leave no trace.
    const auto found = state->pointers.find(pointer);
    return found != state->pointers.end() && found->second.held();
}

bool Input::isPointerOver(const SceneObject &object) {
    return std::any_of(state->pointers.begin(), state->pointers.end(),
                       [&](const auto &entry) { return entry.second.over() && entry.second.over()->isBelow(object); });
}

// A device may report many steps of one movement in a frame; only where it led counts.
void Input::pointerMoved(int pointer, glm::vec2 position) {
    // Only the last event in the queue is overwritten, and only for the same pointer: moves to 5,
    // 9 and 12 become one to 12, but a press between them keeps both sides apart, so it happens
    // where it was made.
    auto &waiting = state->waiting;
    if (!waiting.empty() && waiting.back().kind == Fed::Kind::Move && waiting.back().pointer == pointer)
        waiting.back().position = position;
    else
        waiting.push_back({Fed::Kind::Move, pointer, position});
}

void Input::pointerPressed(int pointer, glm::vec2 position) {
    state->waiting.push_back({Fed::Kind::Press, pointer, position});
}
void Input::pointerReleased(int pointer, glm::vec2 position) {
    state->waiting.push_back({Fed::Kind::Release, pointer, position});
}
void Input::pointerCanceled(int pointer) {
    state->waiting.push_back({Fed::Kind::Cancel, pointer});
}
void Input::allPointersCanceled() {
    // Takes in pointers that are up as well; for them cancel does nothing.
    for (const auto &[finger, pointer] : state->pointers)
        pointerCanceled(finger);
}
void Input::wheelTurned(glm::vec2 amount) {
    state->waiting.push_back({Fed::Kind::Wheel, 0, amount});
}
void Input::keyPressed(std::string_view key) {
    state->waiting.push_back({Fed::Kind::KeyDown, 0, {}, std::string(key)});
}
void Input::keyReleased(std::string_view key) {
    state->waiting.push_back({Fed::Kind::KeyUp, 0, {}, std::string(key)});
}
void Input::textTyped(std::string_view text) {
    // Whether it counts as text is decided in handle, so the key must be fed before the text that
    // it writes.
    state->waiting.push_back({Fed::Kind::Text, 0, {}, std::string(text)});
}

} // namespace engine
