#include "engine/motion/Movements.h"

#include "engine/base/Static.h"
#include "engine/base/Time.h"
#include "engine/object/Scene.h"

#include <unordered_set>

namespace engine {

static Static<Movements> movements;

Movements &Movements::all() {
    return *movements;
}

// --- Memory ---

Movement &Movements::make() {
    if (_free.empty()) {
        const auto first = std::uint32_t(_blocks.size()) * blockSize;
        Movement *const block = _blocks.emplace_back(std::make_unique<Movement[]>(blockSize)).get();
        _free.reserve(_blocks.size() * blockSize);
        for (std::uint32_t i = blockSize; i-- > 0;) {
            block[i].slot = first + i;
            _free.push_back(&block[i]);
        }
    }
    Movement &movement = *_free.back();
    _free.pop_back();
    movement.generation = ++_generations;
    list(movement);
    return movement;
}

Movement &Movements::makeTween(MovedValue value, const Ref<Object> &target, Axes axes, const glm::vec4 &to,
                               float seconds) {
    Movement &movement = make();
    movement.ease = Ease::OutQuad;
    movement.value = value;
    movement.target = target;
    movement.axes = axes;
    movement.end = to;
    movement.duration = std::max(seconds, 0.0f);
    return movement;
}

Movement *Movements::find(std::uint32_t slot, std::uint32_t generation) {
    if (generation == 0 || slot >= _blocks.size() * blockSize)
        return nullptr;
    Movement &movement = _blocks[slot / blockSize][slot % blockSize];
    return movement.generation == generation ? &movement : nullptr;
}

void Movements::list(Movement &movement) {
    movement.since = std::uint32_t(Time::frames());
    if (!movement.listed)
        _running.push_back(&movement);
    movement.listed = true;
}

// What its callbacks hold may run any code while it goes, so the memory is free only then.
void Movements::release(Movement &movement) {
    movement.generation = 0;
    for (Movement *step = std::exchange(movement.firstStep, nullptr); step;)
        release(*std::exchange(step, step->next));
    const std::uint32_t slot = movement.slot;
    { const Movement old = std::exchange(movement, Movement()); }
    movement.slot = slot;
    _free.push_back(&movement);
}

// The steps go with the next sweep.
void Movements::shed(Movement &sequence) {
    for (Movement *step = sequence.firstStep; step; step = step->next)
        _dead.push_back(step);
    sequence.firstStep = sequence.lastStep = nullptr;
}

void Movements::revive(Movement &sequence) {
    shed(sequence);
    sequence.over = sequence.complete = sequence.begun = false;
    sequence.position = sequence.duration = sequence.newestPlace = sequence.inner = 0;
    sequence.round = 0;
    sequence.delay = 0;
    list(sequence);
}

void Movements::letGo(Movement &sequence) {
    if (sequence.over && !sequence.listed && !sequence.parent)
        _dead.push_back(&sequence);
}

void Movements::sweep() {
    std::erase_if(_running, [this](Movement *movement) {
        if (!movement->over && !movement->parent)
            return false;
        movement->listed = false;
        if (!movement->parent && movement->holders == 0)
            _dead.push_back(movement);
        else if (!movement->parent)
            shed(*movement);
        return true;
    });
}

// What dies meanwhile may still be in the list of the running ones, and waits for the next step.
void Movements::bury() {
    _buried.swap(_dead);
    for (Movement *movement : _buried)
        release(*movement);
    _buried.clear();
}

// --- Steps ---

void Movements::followScreen() {
    if (std::exchange(_screen, Screen::safeArea()) != Screen::safeArea())
        each([](Movement &movement) { movement.aimAgain(); });
}

void Movements::step() {
    followScreen();
    const auto now = std::uint32_t(Time::frames());
    const double scaled = Time::frame(), unscaled = Time::unscaledFrame();
    // Callbacks add to the list; what they add begins with the next frame.
    const std::size_t count = _running.size();
    bool someEnded = false;
    for (std::size_t i = 0; i < count; ++i) {
        Movement &movement = *_running[i];
        if (movement.isGone())
            movement.kill();
        if (movement.runs())
            guarded([&] {
                movement.moveTo(movement.position + (movement.since == now ? 0
                                                     : movement.unscaled   ? unscaled
                                                                           : scaled));
            });
        someEnded |= movement.over || movement.parent;
    }
    if (someEnded || !_dead.empty()) {
        sweep();
        bury();
    }
}

// --- Scene loads ---

using Survivors = std::unordered_set<Handle>;

static void collect(const SceneObject &object, Survivors &survivors) {
    survivors.insert(object.handle());
    for (const Component *component : object.rawComponents())
        survivors.insert(component->handle());
    for (const SceneObject *child : object.rawChildren())
        collect(*child, survivors);
}

static bool survives(const Movement &movement, const Survivors &survivors) {
    if (survivors.contains(movement.target.handle()))
        return true;
    for (const Movement *step = movement.firstStep; step; step = step->next)
        if (survives(*step, survivors))
            return true;
    return false;
}

void Movements::sceneEnds() {
    Survivors survivors;
    for (const SceneObject *object : Scene::topLevel())
        if (object->isPersistent())
            collect(*object, survivors);
    each([&](Movement &movement) {
        if (!survives(movement, survivors))
            movement.kill();
    });
}

} // namespace engine
