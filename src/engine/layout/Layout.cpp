#include "engine/layout/Layout.h"

#include "engine/base/Static.h"
#include "engine/layout/ContentFitter.h"
#include "engine/layout/LayoutGroup.h"
#include "engine/object/SceneObject.h"

namespace engine {

namespace {

using Queue = std::vector<Ref<LayoutController>>;

struct State {
    Queue waiting;
    std::vector<Queue> levels; // while it runs: by their place from the top down
    std::size_t level = 0;     // the one at work
    bool running = false;
    Event<> onRebuilt;
};
Static<State> state;

// Those above come first, and on one object the size before the children.
std::size_t levelOf(LayoutController &controller) {
    std::size_t level = castComponent<LayoutGroup>(controller) ? 1 : 0;
    for (const SceneObject *object = controller.object().rawParent(); object; object = object->rawParent())
        level += 2;
    return level;
}

void enter(LayoutController &controller, std::size_t level) {
    if (level >= state->levels.size())
        state->levels.resize(level + 8);
    state->levels[level].push_back(&controller);
}

} // namespace

bool Layout::_due = false;

void Layout::queue(LayoutController &controller) {
    if (controller._waits)
        return;
    controller._waits = true;
    if (state->running)
        if (const std::size_t level = levelOf(controller); level > state->level)
            return enter(controller, level);
    // A running layout never turns back, so it always ends.
    state->waiting.push_back(&controller);
    _due = !state->running;
}

void Layout::outdate(SceneObject &object) {
    for (Component *component : object.rawComponents())
        if (component->isActive())
            if (auto *controller = castComponent<LayoutController>(*component)) {
                controller->forgetMeasures();
                queue(*controller);
            }
}

void Layout::mark(SceneObject &object) {
    outdate(object);
    // What a group asks for follows from its children, so the change may travel up.
    for (SceneObject *above = object.rawParent(); above; above = above->rawParent()) {
        auto *group = above->activeComponent<LayoutGroup>();
        if (!group || (!group->_measured && group->_waits))
            return;
        outdate(*above);
    }
}

void Layout::childrenChanged(SceneObject &object) {
    if (auto *group = object.activeComponent<LayoutGroup>()) {
        group->_placed = false;
        mark(object);
    }
}

void Layout::sizeFollowed(SceneObject &object) {
    for (Component *component : object.rawComponents())
        if (component->isActive())
            if (auto *controller = castComponent<LayoutController>(*component))
                queue(*controller);
}

bool Layout::places(const SceneObject &object) {
    return LayoutGroup::around(object);
}

// The place and size of an object follow from what is above it, and every change below a group has reached that group.
// So lists can be filled cell by cell, with a look at each, without being laid out as often.
bool Layout::concerns(const SceneObject &object) {
    for (const SceneObject *above = &object; above; above = above->rawParent())
        for (Component *component : above->rawComponents())
            if (const auto *controller = castComponent<LayoutController>(*component); controller && controller->_waits)
                return true;
    return false;
}

void Layout::run() {
    State &now = *state;
    _due = false;
    now.running = true;
    for (const Ref<LayoutController> &controller : std::exchange(now.waiting, {}))
        if (controller)
            enter(*controller, levelOf(*controller));
    for (now.level = 0; now.level < now.levels.size(); ++now.level) {
        const Queue queue = std::exchange(now.levels[now.level], {});
        for (const Ref<LayoutController> &controller : queue)
            if (controller) {
                controller->_waits = false;
                if (controller->isActive())
                    guarded([&] { controller->arrange(); });
            }
    }
    now.running = false;
    _due = !now.waiting.empty();
}

Event<> &Layout::onRebuilt() {
    return state->onRebuilt;
}

void Layout::finish() {
    settle();
    state->onRebuilt.raise();
    settle();
}

} // namespace engine
