#include "benchmarks/Allocations.h"
#include "benchmarks/Figure.h"
#include "engine/base/Static.h"
#include "engine/object/Loop.h"
#include "engine/object/Scene.h"
#include "ui/dialogs/ModalConfirm.h"
#include "ui/dialogs/ModalMessage.h"

using namespace engine;

static void frames(int count) {
    for (int frame = 0; frame < count; ++frame)
        Loop::frame(1.0 / 60);
}

// Allocations in a second in which a question lies over a message, and nobody does anything.
static void dialogAtRestAllocations(benchmark::State &state) {
    ModalMessage::Make("Your letter is on its way.", nullptr, false, {}, "icons/mail");
    ModalConfirm::Make("Do you really want to leave your club?");
    frames(120);
    std::uint64_t most = 0;
    for (auto _ : state) {
        const std::uint64_t before = allocations();
        frames(60);
        most = std::max(most, allocations() - before);
    }
    state.counters["figure"] = double(most);
    Scene::clear();
    StaticState::resetAll();
}
FIGURE(dialogAtRestAllocations, 0);
