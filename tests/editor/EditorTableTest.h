#pragma once

#include "editor/cards/CardStack.h"
#include "editor/cards/SharedLevelEditorCard.h"
#include "editor/selection/SelectionManager.h"
#include "editor/table/LevelEditorManager.h"
#include "game/views/SharedPlayArea.h"
#include "tests/support/StagedGameTest.h"
#include "ui/canvas/CanvasManager.h"

// A designer in front of the level editor's table.
class EditorTableTest : public StagedGameTest {
protected:
    // Three stacks of two cards, at x = -240, 0 and 240; their ids count from the left.
    static constexpr int threePairs = 901;

    void open(int level, const std::string &options = {}) {
        perform("options --template contexts/contextLevelEditor --player staff " + options + "; wait 0.2");
        editor().afterOpenSelected(level);
        settle();
    }
    void settle() { perform("wait 0.1"); }
    void agree() { perform("tap callbackOkay; wait 0.5"); }

    static LevelEditorManager &editor() { return *Game::Context<LevelEditorManager>(); }
    static SelectionManager &selection() { return *Game::Context<SelectionManager>(); }
    static LevelEditorManager::Stack stack(std::size_t place) { return editor().cardStacks().at(place); }
    static void select(std::size_t place) { selection().singleCardSelected(stack(place)->card()); }
    static void selectAll() { selection().multiCardSelected(editor().cardStacks()); }

    // A point of the table in the engine's pixels, and in the driver's.
    static glm::vec2 onScreen(float x, float y) { return editor().playArea()->object().transform().toWorld({x, y, 0}); }
    static glm::vec2 inPicture(float x, float y) {
        return {onScreen(x, y).x, CanvasManager::SafeArea().height - onScreen(x, y).y};
    }

    // Of each card of the stack, from the top.
    using Numbers = std::vector<int>;
    template <class Read> static Numbers each(std::size_t place, Read read) {
        Numbers numbers;
        for (const auto &card : stack(place)->cards())
            numbers.push_back(int(std::lround(double(std::invoke(read, *card)))));
        return numbers;
    }
    static Numbers xs(std::size_t place) {
        return each(place, [](const Card &card) { return card.localPosition().x; });
    }
    static Numbers ys(std::size_t place) {
        return each(place, [](const Card &card) { return card.localPosition().y; });
    }
    static CardState look(std::size_t place) { return stack(place)->cards().front()->view()->getState(); }
};
