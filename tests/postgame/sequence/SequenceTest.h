#pragma once

#include "engine/object/Scene.h"
#include "game/scoring/ScoreManager.h"
#include "tests/support/StagedGameTest.h"

// A game of the regular player, brought to its end on a day without double points.
class SequenceTest : public StagedGameTest {
protected:
    static constexpr const char *monday = "2027-03-01T12:00", *saturday = "2027-03-06T12:00";
    static constexpr int winsBefore = 40;

    // Six cards lie on the table, and nine in the deck.
    void begin(const std::string &options = "", const std::string &time = monday) {
        perform("options --level 901 --player regular --time " + time + " " + options + "; play 0");
    }
    void win() {
        perform("play 6");
        ASSERT_TRUE(stage.driver().stepUntil([] { return game()->won(); }, 5));
    }
    void lose(int points) {
        score()->setScore(points);
        game()->toPostGame();
    }

    static engine::Ref<ScoreManager> score() { return Game::Context<ScoreManager>(); }
    static bool isThere(std::string_view name) { return engine::Scene::find(name).exists(); }
    bool comes(std::string_view name, double seconds = 60) {
        return stage.driver().stepUntil([&] { return isThere(name); }, seconds);
    }
    int wins() { return held("stats", "wins", "c"); }
    // As the last dialog tells them.
    void expectPointsOfToday(const std::string &points) { perform("result; wait 1; expect today/number " + points); }
};
