#pragma once

#include "editor/cards/CardStack.h"
#include "editor/selection/SelectionManager.h"
#include "editor/table/LevelEditorManager.h"
#include "engine/device/Screen.h"
#include "tests/support/StagedGameTest.h"

// The level editor with an empty level, worked by mouse and keys.
class WorkbenchTest : public StagedGameTest {
protected:
    void SetUp() override { perform("options --player staff --template contexts/contextLevelEditor; wait 0.2"); }

    static engine::Ref<LevelEditorManager> editor() { return Game::Context<LevelEditorManager>(); }
    static CardStack &stack(std::size_t place) { return *editor()->cardStacks().at(place); }
    // Three stacks apart from one another, not in a line; none is selected.
    void layThree() {
        perform("drag newStack 660 520; wait 0.1; drag newStack 1260 440; wait 0.1; drag newStack 900 480; wait 0.1");
        tapTable();
    }
    void tapTable() { perform("tap 40 400; wait 0.1"); }
    void boxAll() { perform("drag 20 160 1900 800; wait 0.1"); }
    // Its middle, as the stage's lines want it.
    static std::string pointOf(std::size_t place) {
        const glm::ivec2 point(stack(place).stackPosition());
        return std::to_string(point.x) + " " + std::to_string(engine::Screen::size().y - point.y);
    }
    void tapStack(std::size_t place) { perform("tap " + pointOf(place) + "; wait 0.1"); }

    // The ids of the selected stacks: "1" for a single selection, "[1 2]" for a list.
    static std::string selection() {
        const auto manager = Game::Context<SelectionManager>();
        if (const auto one = manager->getSelectedCard())
            return std::to_string(one->id());
        const auto many = manager->getSelectedCards();
        if (!many)
            return "none";
        std::string ids;
        for (const auto &each : *many)
            ids += (ids.empty() ? "" : " ") + std::to_string(each->id());
        return "[" + ids + "]";
    }
};
