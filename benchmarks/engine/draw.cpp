// What a busy table costs in each frame, without the graphics card's share: 60 cards of six elements, 200 further
// elements, 60 texts and 100 running tweens.
#include "benchmarks/Allocations.h"
#include "benchmarks/Figure.h"

#include "engine/base/Static.h"
#include "engine/device/Screen.h"
#include "engine/device/Window.h"
#include "engine/draw/Canvas.h"
#include "engine/draw/Image.h"
#include "engine/draw/rendering/GraphicsCard.h"
#include "engine/draw/rendering/ProcessorScreen.h"
#include "engine/draw/rendering/Renderer.h"
#include "engine/motion/Tween.h"
#include "engine/object/Loop.h"
#include "engine/object/Resources.h"
#include "engine/object/Scene.h"
#include "engine/text/Text.h"

using namespace engine;

namespace {

// The sprite has to be set before setNativeSize, which takes the size from it.
Ref<SceneObject> makeImage(const Ref<SceneObject> &parent, std::string_view sprite, glm::vec2 place) {
    const Ref<SceneObject> object = SceneObject::make(sprite, parent);
    object->transform().makeRect();
    object->transform().setAnchoredPosition(place);
    const Ref<Image> image = object->add<Image>();
    image->setSprite(Resources::load<Sprite>(sprite));
    image->setNativeSize();
    return object;
}

// A grid of 20 columns, 90 apart, and 7 rows, 130 apart. Index 25 is column 5 of row 1, at {-450,
// 270}. From index 140 on the places repeat, so larger numbers overlap the first ones.
glm::vec2 placeOf(int index) {
    return {-900 + 90 * (index % 20), 400 - 130 * (index / 20 % 7)};
}

// The front is itself an image and the parent of the other five, so moving the card takes all six
// elements along.
Ref<SceneObject> makeCard(const Ref<SceneObject> &table, int index) {
    const Ref<SceneObject> card = makeImage(table, "cards/cardFronts/raw/card_front", placeOf(index));
    makeImage(card, "cards/suitHearts", {0, -20});
    makeImage(card, "cards/suitHearts", {60, 90});
    makeImage(card, "cards/rank7", {-60, 90});
    makeImage(card, "cards/rank7", {60, -90});
    makeImage(card, "effects/sparkle", {0, 0});
    return card;
}

// The scene that the figures below share. Each makes its own and leaves nothing to the next, since
// the destructor clears the scene and the static state as a whole; two tables must therefore not
// live at the same time.
class BusyTable {
public:
    BusyTable() {
        const Ref<SceneObject> table = SceneObject::make("table");
        table->add<Canvas>();
        for (int i = 0; i < 60; ++i) {
            const Ref<SceneObject> card = makeCard(table, i);
            // Card 0 swings between {-900, 400} and {0, 270}, the place of index 30. The loops
            // have no end, so the tweens still run however many iterations are measured.
            moveAnchored(card, placeOf(i + 30), 1).loops(-1, LoopKind::BackAndForth);
        }
        constexpr std::string_view others[] = {"icons/coin", "ui/buttonGreen", "ui/panelParchment",
                                               "controls/toggleKnob"};
        for (int i = 0; i < 200; ++i) {
            const Ref<SceneObject> object = makeImage(table, others[i % 4], placeOf(i));
            // These 40 turns and the 60 moving cards make up the 100 tweens.
            if (i < 40)
                spin(object, 360, 2).loops(-1);
        }
        for (int i = 0; i < 60; ++i) {
            const Ref<SceneObject> object = SceneObject::make("text", table);
            object->transform().makeRect();
            object->transform().setAnchoredPosition(placeOf(i));
            object->add<Text>()->setText("Level " + std::to_string(100 + i));
        }
        // What is done only once, in the first frames, is over before a figure starts to measure.
        for (int i = 0; i < 10; ++i)
            Loop::frame(1.0 / 60);
    }
    ~BusyTable() {
        Scene::clear();
        StaticState::resetAll();
    }
};

void busyTable(benchmark::State &state) {
    const BusyTable table;
    for (auto _ : state)
        Loop::frame(1.0 / 60);
}
FIGURE(busyTable, 0.3);

// Without Loop::frame the table stays as the constructor's last frame left it, so this is the cost
// of drawing alone.
void busyTableDrawing(benchmark::State &state) {
    const BusyTable table;
    for (auto _ : state)
        Renderer::draw();
}
FIGURE(busyTableDrawing, 0.15);

// On a small computer, where two processors play the graphics card.
void busyTableWithoutCard(benchmark::State &state) {
    constexpr const char *software = "LIBGL_ALWAYS_SOFTWARE", *threads = "LP_NUM_THREADS";
    // Mesa reads both variables when the context is made, so they must be set before makeContext
    // and can go right after it.
    setenv(software, "1", 1);
    setenv(threads, "2", 1);
    Window::makeContext();
    unsetenv(software); // other figures start games of their own
    unsetenv(threads);
    const BusyTable table;
    ProcessorScreen screen;
    DrawList list, shown;
    for (auto _ : state) {
        Loop::frame(1.0 / 60);
        list.fill();
        screen.show(GraphicsCard::get(), list, &shown, Screen::size());
        // The list just drawn becomes the one that the next show gets as its predecessor, and the
        // older one is filled anew. In the first round the predecessor is still empty.
        std::swap(list, shown);
    }
}
FIGURE(busyTableWithoutCard, 50);

void busyTableDrawCalls(benchmark::State &state) {
    const BusyTable table;
    for (auto _ : state)
        Loop::frame(1.0 / 60);
    // Read once after the last frame, and not divided by the iterations.
    state.counters["figure"] = Renderer::drawCalls();
}
FIGURE(busyTableDrawCalls, 15);

void busyTableAllocations(benchmark::State &state) {
    const BusyTable table;
    const std::uint64_t before = allocations();
    for (auto _ : state)
        Loop::frame(1.0 / 60);
    // An average for each frame, but against a limit of 0 a single allocation in the whole run
    // still counts as too much.
    state.counters["figure"] = double(allocations() - before) / double(state.iterations());
}
FIGURE(busyTableAllocations, 0);

} // namespace
