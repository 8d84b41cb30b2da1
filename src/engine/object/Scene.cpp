/*
 * Holds the lists of living objects and of components that wait for their start or their frames,
 * and walks them for the loop. Objects enter when they are made and components when they are first
 * shown. Their end has two steps: `condemn` queues them, and `destructions` later runs their last
 * callbacks, cleans the lists and frees the memory, so that a walk under way keeps valid pointers.
 * A load is likewise just noted until `loadIfAsked` empties the scene and makes the content.
 */
#include "engine/object/Scene.h"

#include "engine/base/Log.h"
#include "engine/base/Static.h"
#include "engine/motion/Motion.h"
#include "engine/object/Routine.h"

#include <algorithm>

namespace engine {

namespace {

struct State {
    std::function<void()> content;
    bool loadAsked = false;
    // In sibling order, which `siblingIndex` reads from here.
    std::vector<SceneObject *> top;
    // The order within one name means nothing, because `leave` fills gaps with the last object.
    std::vector<std::vector<SceneObject *>> byName; // by the name's number
    std::vector<Component *> toStart;
    std::vector<Component *> ticking; // those whose class has a callback for every frame
    std::vector<SceneObject *> condemned;
    std::vector<Component *> condemnedComponents;
};
Static<State> state;

// A parent's components come before those of its children, which is also the order of their last
// callbacks.
void collect(const SceneObject &object, std::vector<Component *> &components) {
    components.insert(components.end(), object.rawComponents().begin(), object.rawComponents().end());
    for (const SceneObject *child : object.rawChildren())
        collect(*child, components);
}

// Whether `first` stands before `second` in the hierarchy.
bool standsBefore(const SceneObject *first, const SceneObject *second) {
    // Sibling indices from the top down, compared like words: {0, 2} comes before {1}, and a
    // parent {0} before its child {0, 2}.
    const auto path = [](const SceneObject *object) {
        std::vector<std::size_t> indices;
        for (; object; object = object->rawParent())
            indices.push_back(object->siblingIndex());
        std::reverse(indices.begin(), indices.end());
        return indices;
    };
    return path(first) < path(second);
}

// By a path from one of these objects.
SceneObject *findActive(const std::vector<SceneObject *> &objects, std::string_view path) {
    // Siblings may share a name, so when one of them lacks the rest of the path the search goes on
    // with the next.
    const std::size_t slash = path.find('/');
    for (SceneObject *object : objects)
        if (object->isActive() && object->name() == path.substr(0, slash)) {
            if (slash == std::string_view::npos)
                return object;
            if (SceneObject *const found = findActive(object->rawChildren(), path.substr(slash + 1)))
                return found;
        }
    return nullptr;
}

SceneObject *findByName(std::string_view name) {
    // The table grows when objects enter, so the number of a name that no object has carried may
    // lie beyond its end.
    const std::size_t number = Name(name).number();
    if (number >= state->byName.size())
        return nullptr;
    SceneObject *found = nullptr;
    for (SceneObject *object : state->byName[number])
        if (object->isActive() && (!found || standsBefore(object, found)))
            found = object;
    return found;
}

} // namespace

void Scene::setContent(std::function<void()> make) {
    state->content = std::move(make);
}

void Scene::load() {
    state->loadAsked = true;
}

const std::vector<SceneObject *> &Scene::topLevel() {
    return state->top;
}

Ref<SceneObject> Scene::find(std::string_view path) {
    if (path.find('/') == std::string_view::npos)
        return findByName(path);
    // A leading slash is skipped, but it still has an effect: "/deck" looks at top-level objects
    // alone, "deck" at any depth.
    return findActive(state->top, path.substr(path.starts_with('/')));
}

// --- Lists ---

void Scene::enter(SceneObject &object) {
    auto &byName = state->byName;
    const std::size_t number = object._name.number();
    // 64 spare places save a resize for each new name: number 10 in an empty table makes 74.
    if (number >= byName.size())
        byName.resize(number + 64);
    object._nameIndex = std::uint32_t(byName[number].size());
    byName[number].push_back(&object);
}

void Scene::leave(SceneObject &object) {
    // Fills the gap with the last object instead of moving the rest: A, B, C without A becomes C,
    // B, and C takes index 0. `_name` must still be the name under which the object entered.
    auto &same = state->byName[object._name.number()];
    same.back()->_nameIndex = object._nameIndex;
    same[object._nameIndex] = same.back();
    same.pop_back();
}

void Scene::renamed(SceneObject &object, Name old) {
    // The object already carries its new name, but `leave` finds the list by `_name`, so the old
    // one is put back for that call.
    const Name now = std::exchange(object._name, old);
    leave(object);
    object._name = now;
    enter(object);
}

void Scene::enterTop(SceneObject &object) {
    state->top.push_back(&object);
}

void Scene::leaveTop(SceneObject &object) {
    std::erase(state->top, &object);
}

void Scene::shown(Component &component) {
    // The flag keeps a component that is hidden and shown again before its start from being queued
    // twice.
    if (!component._started && !component._waitsForStart) {
        component._waitsForStart = true;
        state->toStart.push_back(&component);
    }
    const auto &callbacks = component._class->callbacks();
    // A hidden component keeps its place in `ticking`; the walks pass over it until it is live
    // again.
    if (!component._ticks && (callbacks.update || callbacks.lateUpdate || callbacks.fixedStep)) {
        component._ticks = true;
        state->ticking.push_back(&component);
    }
}

// --- The frame ---

void Scene::startComponents() {
    auto &waiting = state->toStart;
    // By index, as a callback that shows more components may reallocate the list. Those start in
    // this same pass.
    for (std::size_t i = 0; i < waiting.size(); ++i) { // grows while it runs
        Component &component = *waiting[i];
        // Cleared before the check, so a component that was hidden in the meantime is queued again
        // when it is next shown.
        component._waitsForStart = false;
        if (component._live && !component._gone) {
            component._started = true;
            guarded([&] { component.started(); });
        }
    }
    waiting.clear();
}

template <class Callback> static void tick(Callback callback) {
    auto &ticking = state->ticking;
    // The count is taken first: what joins during the walk has its first turn in the next one.
    for (std::size_t i = 0, count = ticking.size(); i < count; ++i)
        callback(*ticking[i]);
}

void Scene::fixedSteps(int count) {
    // One step goes through the whole list before the next begins, so two components and two steps
    // run as A, B, A, B.
    for (; count > 0; --count)
        tick([](Component &component) {
            if (component._class->callbacks().fixedStep && component._live && component._started && !component._gone)
                guarded([&] { component.fixedStep(); });
        });
}

void Scene::updates() {
    tick([](Component &component) {
        if (component._class->callbacks().update && component._live && component._started && !component._gone)
            guarded([&] { component.update(); });
    });
}

void Scene::lateUpdates() {
    tick([](Component &component) {
        if (component._class->callbacks().lateUpdate && component._live && component._started && !component._gone)
            guarded([&] { component.lateUpdate(); });
    });
}

// --- The end of objects ---

void Scene::condemn(SceneObject &object) {
    state->condemned.push_back(&object);
}

void Scene::condemn(Component &component) {
    state->condemnedComponents.push_back(&component);
}

void Scene::destructions() {
    if (state->condemned.empty() && state->condemnedComponents.empty())
        return;
    std::vector<SceneObject *> objects;
    std::vector<Component *> lone;
    // Callbacks of the dying destroy further objects.
    for (std::size_t i = 0, k = 0; i < state->condemned.size() || k < state->condemnedComponents.size();) {
        // Each turn takes one lone component or one whole tree. Both queues are read by index
        // because the callbacks in `close` may lengthen them.
        std::vector<Component *> components;
        if (k < state->condemnedComponents.size()) {
            components = {state->condemnedComponents[k++]};
            lone.push_back(components.front());
        } else {
            SceneObject *const object = state->condemned[i++];
            object->reopenTree();
            collect(*object, components);
            objects.push_back(object);
        }
        close(components);
    }
    state->condemned.clear();
    state->condemnedComponents.clear();
    // Both calls look at the components that are about to go, so they have to come before the
    // deletes.
    forgetGone();
    routines::endGone();
    for (Component *component : lone)
        delete component;
    // Nothing is freed twice: a child destroyed by itself has left its parent's list, and
    // `destroy` ignores what is already gone.
    for (SceneObject *object : objects)
        free(*object);
}

void Scene::close(const std::vector<Component *> &components) {
    // Three passes over the whole batch, so `destroyed` runs when the others have been disabled
    // too. A component that was never created gets no `destroyed`.
    for (Component *component : components)
        component->reopen();
    for (Component *component : components)
        if (component->_live) {
            component->_live = false;
            guarded([&] { component->disabled(); });
        }
    for (Component *component : components)
        if (component->_created)
            guarded([&] { component->destroyed(); });
}

void Scene::forgetGone() {
    const auto gone = [](const Component *component) { return component->_gone; };
    std::erase_if(state->toStart, gone);
    std::erase_if(state->ticking, gone);
}

void Scene::free(SceneObject &object) {
    // Children go first, while the list that names them still exists.
    for (SceneObject *child : object._children)
        free(*child);
    delete &object;
}

// What the dying objects create dies with them, unless it goes on for ever.
void Scene::destroyAll(bool persistentToo) {
    destructions();
    constexpr int mostRounds = 100;
    for (int round = 0; round < mostRounds; ++round) {
        // A copy, because `destroy` takes objects out of the top level.
        std::vector<SceneObject *> dying = state->top;
        std::erase_if(dying, [&](const SceneObject *object) { return object->_persistent && !persistentToo; });
        if (dying.empty())
            return;
        for (SceneObject *object : dying)
            object->destroy();
        destructions();
    }
    log::error("objects that are destroyed make new ones again and again");
}

void Scene::clear() {
    destroyAll(true);
}

void Scene::loadIfAsked() {
    // The flag is cleared first, so a load asked for by a dying object or by the new content is
    // kept for the next call.
    if (!std::exchange(state->loadAsked, false))
        return;
    motion::sceneEnds();
    destroyAll(false);
    if (state->content)
        guarded(state->content);
}

} // namespace engine
