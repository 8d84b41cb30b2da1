#pragma once

#include "core/contexts/Game.h"
#include "data/player/User.h"
#include "data/rows/MarrowenRowSet.h"
#include "data/tables/TypeSelect.h"
#include "game/round/PlayState.h"
#include "tools/stage/Stage.h"

#include <gtest/gtest.h>
#include <sstream>

// The whole game with its own server, steered by the lines of the stage, for tests that look behind the screen too.
class StagedGameTest : public testing::Test {
protected:
    // Lines with ";" between them. One that fails ends the test.
    void perform(const std::string &lines) {
        std::istringstream script(lines);
        for (std::string line; std::getline(script, line, ';');)
            try {
                stage.perform(line);
            } catch (const std::exception &failure) {
                throw std::runtime_error(line + ": " + failure.what() + "\n" + stage.screen());
            }
    }
    // In the lobby, with that level next.
    void enterLobby(int level) {
        perform("options --template contexts/contextMain --player seasoned --level " + std::to_string(level));
        stage.run();
    }
    // At the table, once the cards are dealt.
    void deal(int level) { perform("options --player seasoned --level " + std::to_string(level) + "; play 0"); }
    // Taps the cards "run1", "run2"… of a test level: `play` can't see where a run goes on below face-down cards.
    void tapRun(int first, int last) {
        for (int card = first; card <= last; ++card)
            perform("tap run" + std::to_string(card) + "; wait 0.25");
    }

    // Changes the game's copy of a table.
    static void setCell(const std::string &table, int row, const std::string &column, const engine::Value &value) {
        TypeSelect::Select(table, row)->setOverrides({{column, value}});
    }
    static void setSetting(const std::string &name, const engine::Value &value) {
        TypeSelect::Select("settings")->where("name", "=", name)->first()->setOverrides({{"value", value}});
    }

    static engine::Ref<PlayState> game() { return Game::Context<PlayState>(); }
    static int shown(int currency) { return (*Game::Me())["currencies"]->getOrCreate({currency})->getInt("amount"); }
    int held(const std::string &rowSet, const std::string &key, const std::string &column = "amount") {
        return std::atoi(stage.run().server().cell(rowSet, key, column).c_str());
    }

    stage::Stage stage;
};
