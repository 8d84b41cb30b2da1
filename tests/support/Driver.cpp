#include "tests/support/Driver.h"

#include "engine/device/Screen.h"
#include "engine/draw/Canvas.h"
#include "engine/draw/CanvasGroup.h"
#include "engine/draw/Renderer.h"
#include "engine/input/Input.h"
#include "engine/object/Loop.h"
#include "engine/object/Scene.h"

#include <chrono>
#include <fstream>
#include <thread>

using namespace engine;

namespace {

constexpr double frameLength = 1.0 / 60;

glm::vec2 fromPicture(glm::vec2 point) {
    return {point.x, float(Screen::size().y) - point.y};
}

bool isOnScreen(const SceneObject &object) {
    float left = 1e9f, bottom = 1e9f, right = -1e9f, top = -1e9f;
    for (const glm::vec3 &corner : object.transform().worldCorners()) {
        left = std::min(left, corner.x);
        right = std::max(right, corner.x);
        bottom = std::min(bottom, corner.y);
        top = std::max(top, corner.y);
    }
    return right > 0 && top > 0 && left < float(Screen::size().x) && bottom < float(Screen::size().y);
}

// Faded out objects are not there for a player.
bool isFaded(const SceneObject &object) {
    const Ref<CanvasGroup> group = object.component<CanvasGroup>();
    return group && group->alpha() < 0.01f;
}

// Visits what a player can see, parents first; the visitor says whether to go on below an object.
template <class Visit> void visitShown(const SceneObject &object, int depth, const Visit &visit) {
    if (!object.isActive() || isFaded(object) || !visit(object, depth))
        return;
    for (const SceneObject *child : object.rawChildren())
        visitShown(*child, depth + 1, visit);
}

template <class Visit> void visitShown(const Visit &visit) {
    for (const Ref<Canvas> &canvas : Canvas::all())
        visitShown(canvas->object(), 0, visit);
}

std::string inWords(const SceneObject &object) {
    std::string words;
    for (const Component *component : object.rawComponents())
        if (const std::string own = component->inWords(); !own.empty())
            words += "  " + own;
    return words;
}

Ref<SceneObject> findShown(std::string_view name) {
    Ref<SceneObject> found;
    visitShown([&](const SceneObject &object, int) {
        if (object.name() == name && isOnScreen(object))
            found = const_cast<SceneObject *>(&object); // the last one lies in front
        return true;
    });
    return found;
}

} // namespace

Driver::Driver() {
    Time::setClock(&_clock);
}

Driver::~Driver() {
    Time::setClock(nullptr);
}

void Driver::step(double seconds) {
    for (; seconds > 1e-9; seconds -= frameLength) {
        const double length = std::min(seconds, frameLength);
        const auto begin = std::chrono::steady_clock::now();
        _clock.step(length);
        Loop::frame(length);
        if (_keepsRealTime)
            std::this_thread::sleep_until(begin + std::chrono::duration<double>(length));
    }
}

bool Driver::until(std::string_view name, double seconds) {
    for (; !findShown(name); seconds -= frameLength) {
        if (seconds <= 0)
            return false;
        step(frameLength);
    }
    return true;
}

bool Driver::tap(std::string_view name) {
    const Ref<SceneObject> object = findShown(name);
    if (!object)
        return false;
    const glm::vec2 middle(object->transform().toWorld(glm::vec3(object->transform().rect().centre(), 0)));
    tap(fromPicture(middle));
    return true;
}

void Driver::tap(glm::vec2 point) {
    drag(point, point, 0);
}

void Driver::drag(glm::vec2 from, glm::vec2 to, double seconds) {
    Input::pointerPressed(0, fromPicture(from));
    step(frameLength);
    for (double passed = frameLength; passed <= seconds; passed += frameLength) {
        Input::pointerMoved(0, fromPicture(glm::mix(from, to, float(passed / seconds))));
        step(frameLength);
    }
    Input::pointerReleased(0, fromPicture(to));
    step(frameLength);
}

void Driver::key(std::string_view key) {
    Input::keyPressed(key);
    step(frameLength);
    Input::keyReleased(key);
    step(frameLength);
}

void Driver::type(std::string_view text) {
    Input::textTyped(text);
    step(frameLength);
}

bool Driver::shows(std::string_view name, std::string_view text) const {
    bool found = false;
    visitShown([&](const SceneObject &object, int) {
        if (object.name() == name)
            visitShown(object, 0, [&](const SceneObject &part, int) {
                found = found || inWords(part).find(text) != std::string::npos;
                return !found;
            });
        return !found;
    });
    return found;
}

std::string Driver::tree(std::string_view name) const {
    std::string lines;
    const auto add = [&](const SceneObject &object, int depth) {
        lines += std::string(std::size_t(depth) * 2, ' ') + std::string(object.name()) + inWords(object) + "\n";
        return true;
    };
    visitShown([&](const SceneObject &object, int depth) {
        if (name.empty())
            return add(object, depth);
        if (object.name() == name)
            visitShown(object, 0, add);
        return object.name() != name;
    });
    return lines;
}

bool Driver::shot(const std::string &file) {
    Renderer::draw();
    const Ref<Texture> picture = Texture::make(Renderer::readScreen());
    const std::vector<std::uint8_t> png = picture->encodePng();
    picture->destroy();
    return bool(std::ofstream(file, std::ios::binary)
                    .write(reinterpret_cast<const char *>(png.data()), std::streamsize(png.size())));
}
