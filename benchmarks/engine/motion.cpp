// What a busy screen costs in each frame: ten thousand things on the move at once.
#include "benchmarks/Figure.h"

#include "engine/base/Static.h"
#include "engine/base/Time.h"
#include "engine/motion/Motion.h"
#include "engine/motion/Sequence.h"
#include "engine/motion/Tween.h"
#include "engine/object/Scene.h"

using namespace engine;

namespace {

// The number of objects, and of tweens in each figure below.
constexpr int count = 10'000;

std::vector<Ref<SceneObject>> makeObjects() {
    const Ref<SceneObject> parent = SceneObject::make("parent");
    parent->transform().makeRect();
    std::vector<Ref<SceneObject>> objects;
    for (int i = 0; i < count; ++i) {
        objects.push_back(SceneObject::make("object", parent));
        objects.back()->transform().makeRect();
    }
    return objects;
}

void clear() {
    Scene::clear();
    StaticState::resetAll();
}

// Advances whatever the caller has started, one frame of a sixtieth of a second per iteration,
// without drawing or the rest of the loop. It clears the scene at the end, so callers set
// everything up before it and do nothing with their objects after it.
void step(benchmark::State &state) {
    for (auto _ : state) {
        Time::beginFrame(1.0 / 60);
        motion::step();
    }
    clear();
}

// A mix as screens have it: places, sizes, turns and fades.
void runningTweens(benchmark::State &state) {
    const auto objects = makeObjects();
    for (int i = 0; i < count; ++i) {
        const Ref<SceneObject> &object = objects[std::size_t(i)];
        // Each kind gets a quarter of the objects, 2500 tweens.
        Tween tween = i % 4 == 0   ? moveLocal(object, {500, 300}, 1)
                      : i % 4 == 1 ? moveAnchored(object, {500, 300}, 1)
                      : i % 4 == 2 ? scale(object, 2, 1).ease(Ease::OutBack)
                                   : spin(object, 360, 1).ease(Ease::InOutSine);
        tween.loops(-1, LoopKind::BackAndForth);
    }
    step(state);
}
FIGURE(runningTweens, 1);

void runningSequences(benchmark::State &state) {
    const auto objects = makeObjects();
    // Only every fourth object gets a sequence, but each has four tweens: 2500 sequences make ten
    // thousand tweens again. A join runs beside the append before it, so one round takes 0.5 + 0.5
    // seconds. It ends at position 0 and scale 1.
    for (int i = 0; i < count; i += 4)
        Sequence::make()
            .append(moveAnchored(objects[std::size_t(i)], {500, 300}, 0.5f))
            .join(scale(objects[std::size_t(i)], 2, 0.5f))
            .append(moveAnchored(objects[std::size_t(i)], {0, 0}, 0.5f))
            .join(scale(objects[std::size_t(i)], 1, 0.5f))
            .loops(-1);
    step(state);
}
FIGURE(runningSequences, 1);

// Starting ten thousand tweens, and ending them.
void startingTweens(benchmark::State &state) {
    const auto objects = makeObjects();
    for (auto _ : state) {
        // With a duration of 0 the single step below finishes them all, so the next iteration
        // starts with none left over from this one.
        for (const Ref<SceneObject> &object : objects)
            moveAnchored(object, {500, 300}, 0).ease(Ease::OutBack);
        Time::beginFrame(1.0 / 60);
        motion::step();
    }
    clear();
}
FIGURE(startingTweens, 5);

} // namespace
