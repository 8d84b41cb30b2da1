#include "benchmarks/Figure.h"
#include "core/contexts/Game.h"
#include "editor/cards/CardStack.h"
#include "editor/selection/SelectionManager.h"
#include "editor/table/LevelEditorManager.h"
#include "engine/base/Static.h"
#include "engine/input/Input.h"
#include "tools/stage/Stage.h"

using namespace engine;

namespace {

// A whole frame in which sixty selected cards follow the pointer. Each is a stack of its own, and all have one z-index:
// the most work for the drag and for the marks of overlapping cards.
void editorDragFrame(benchmark::State &state) {
    StaticState::resetAll(); // the figures before it leave their tables and players behind
    stage::Stage stage;
    stage.perform("options --template contexts/contextLevelEditor --player staff");
    stage.perform("wait 0.5");
    const auto editor = Game::Context<LevelEditorManager>();
    for (int card = 0; card < 60; ++card) {
        editor->addCardStack();
        editor->cardStacks().back()->setStackPosition({300 + card % 20 * 66, 480 + card / 20 * 120});
    }
    stage.perform("wait 0.5");
    Game::Context<SelectionManager>()->multiCardSelected(editor->cardStacks());

    const glm::vec2 grip = editor->cardStacks().back()->stackPosition();
    Input::pointerPressed(0, grip);
    int frames = 0;
    const auto frame = [&] {
        Input::pointerMoved(0, grip + glm::vec2(frames++ % 40, 0));
        stage.driver().step(Driver::frameLength);
    };
    while (frames < 10)
        frame();
    if (!std::ranges::all_of(editor->cardStacks(), &CardStack::isDragged))
        throw std::runtime_error("the cards aren't dragged");
    for (auto _ : state)
        frame();
}
FIGURE(editorDragFrame, 2);

} // namespace
