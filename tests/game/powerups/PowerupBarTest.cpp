/*
 * Tests the bar that fills with played cards and then grants a power-up, from the limits of a
 * single power-up to the herds that lay rewards on cards. The fixture sets how many cards fill the
 * bar while still in the lobby, starts the game and then notes grants and progress from the
 * manager's events. The tests arrange stock and table rows, play by script or tap the panel, and
 * compare what the manager, the score and the server say afterwards.
 */
#include "engine/object/Scene.h"
#include "events/puzzles/Puzzle.h"
#include "game/powerups/Powerup.h"
#include "game/scoring/ScoreManager.h"
#include "game/table/PlayArea.h"
#include "game/views/SharedPlayCard.h"
#include "postgame/payouts/ChickletMLTokenCardReward.h"
#include "tests/game/powerups/PowerupsTest.h"

using namespace engine;

namespace {

class PowerupBarTest : public PowerupsTest {
protected:
    // With a bar that so many cards fill.
    void beginWithBar(int level, const std::string &cards) {
        // The order matters: the setting goes in before the game starts, and the listeners are
        // attached to the manager of the game that has begun.
        prepare(level);
        setSetting("powerup_ready_count", cards);
        begin();
        granted.clear();
        manager()->onPowerupChosen.listen(nobody, [this](auto powerup, auto) { granted.push_back(powerup->id()); });
        manager()->onPowerupProgressUpdated.listen(nobody, [this](float now) { progress = now; });
    }
    // A power-up without an effect on the table or the score, and without limits.
    void ownOnlyHandfuls() {
        setCell("power_ups", PowerupId::HandfulOfCards, "max_per_round", -1);
        // Lets the manager take up its power-ups again with the changed limit, here without an
        // event.
        manager()->setPowerupsForEvent(nullptr);
        // The player starts without any power-up of the bar, so this leaves a single kind that is
        // owned.
        own(PowerupId::HandfulOfCards, 9);
    }
    // No time passes between the two readings, so only points that the tap books at once are
    // counted. A tap that finds nothing to use gives 0.
    int pointsOfTap() {
        const int before = Game::Context<ScoreManager>()->score();
        panel()->tapAvailablePowerup();
        return Game::Context<ScoreManager>()->score() - before;
    }

    // Seconds from the tap on a card until the time for a quick draw begins to run; `grantAndWait`
    // adds them to each wait.
    static constexpr double cycle = 1.61;
    // Ids in the order in which they were granted.
    std::vector<int> granted;
    float progress = 0;
};

TEST_F(PowerupBarTest, KeepsToBothLimitsOfAPowerup) {
    prepare(fullBar);
    setCell("power_ups", PowerupId::Shot, "max_per_game", 3);
    Powerup shot(TypeSelect::Select("power_ups", PowerupId::Shot));
    // Useable asks about the limits alone, available also about the stock, which is still 0 here.
    EXPECT_TRUE(shot.powerupUseable());
    EXPECT_FALSE(shot.powerupAvailable());
    own(PowerupId::Shot, 9);
    std::vector<int> usesByRound(3);
    for (int &uses : usesByRound) {
        for (; shot.powerupAvailable(); ++uses)
            shot.powerUpUsed();
        shot.roundOver();
    }
    // The first round stops at its own limit of two, the second after one more because that makes
    // three for the game, and the third gets none. With nine in stock, the stock never decides.
    EXPECT_EQ(usesByRound, (std::vector{2, 1, 0}));
}

TEST_F(PowerupBarTest, FillsAcrossRoundsButNotWithTheLastCardOfTheGame) {
    // The bar is as long as the whole game, three rounds of three cards. Were the last card
    // counted, it would fill the bar and grant something; so it stays at 8 of 9.
    beginWithBar(threeRounds, "9");
    perform("play 3");
    EXPECT_FLOAT_EQ(progress, 3 / 9.f);
    perform("play all");
    EXPECT_FLOAT_EQ(progress, 8 / 9.f);
    EXPECT_TRUE(granted.empty());
}

TEST_F(PowerupBarTest, GrantsOnceUntilThePowerupIsUsed) {
    beginWithBar(threeRounds, "2");
    ownOnlyHandfuls();
    // Tapped before anything is granted: this must not use up a power-up.
    panel()->tapAvailablePowerup();
    // Four cards could fill a bar of two twice, but the first grant is still unused, so no second
    // one follows.
    perform("play 4");
    EXPECT_EQ(granted, std::vector<int>{PowerupId::HandfulOfCards});
    perform("tap buttonPowerup");
    // The power-up was just used, so this tap finds nothing: one use is counted and the stock
    // falls from 9 to 8 only.
    panel()->tapAvailablePowerup();
    perform("wait 1");
    EXPECT_EQ(progress, 0);
    EXPECT_EQ(manager()->powerUpsUsed(), 1);
    EXPECT_EQ(onServer(PowerupId::HandfulOfCards), 8);
}

TEST_F(PowerupBarTest, IsOffWithoutALength) {
    // A count of 0 means that there is no bar, not one that is full at once.
    beginWithBar(threeRounds, "0");
    perform("play 5");
    EXPECT_TRUE(granted.empty());
    EXPECT_EQ(progress, 0);
}

TEST_F(PowerupBarTest, WaitsForTheNextRoundWhenAllAreUsedUp) {
    beginWithBar(threeRounds, "1");
    // Leaves one active kind, this time with its limit per round in place.
    for (const auto &row : PowerupCatalogue::barRows())
        setCell("power_ups", row->id(), "active", int(row->id() == PowerupId::HandfulOfCards));
    manager()->setPowerupsForEvent(nullptr);
    own(PowerupId::HandfulOfCards, 9);
    // The first card brings a grant, the tap uses up what the round allows, and the second card
    // finds nothing more to grant.
    perform("play 1; wait 2; tap buttonPowerup; play 1; wait 2");
    EXPECT_EQ(granted.size(), 1u);
    // The third card ends the round; in the next one the limit counts afresh and the second grant
    // arrives.
    perform("play 1; wait 2; play 0");
    EXPECT_EQ(granted.size(), 2u);
}

TEST_F(PowerupBarTest, DrawsByWeightAmongWhatIsOwned) {
    begin(fullBar);
    EXPECT_EQ(manager()->chooseRandomPowerup()->id(), PowerupId::Reveal) << "the first, though none is owned";
    own(PowerupId::Shot, 1);
    own(PowerupId::RewardHerd, 1);
    std::map<int, int> drawn;
    for (int i = 0; i < 1300; ++i)
        ++drawn[manager()->chooseRandomPowerup()->id()];
    EXPECT_EQ(drawn.size(), 2u);
    // 557 is 3/7 of 1300: RewardHerd weighs three parts against four for Shot. The spread of such
    // a count is about 18, so a margin of 80 hardly ever fails by chance.
    EXPECT_NEAR(drawn[PowerupId::RewardHerd], 557, 80);
    manager()->forcePowerupGunshot();
    // By weight alone, thirty Shots in a row would come up less than once in ten million runs.
    for (int i = 0; i < 30; ++i)
        EXPECT_EQ(manager()->chooseRandomPowerup()->id(), PowerupId::Shot);
}

TEST_F(PowerupBarTest, GrantsAnotherWhenStockOfThatArrives) {
    beginWithBar(fullBar, "1");
    perform("play 1; wait 0.5");
    // With nothing owned the first card granted Reveal, the first of the bar. The Shot that
    // arrives now is granted in addition, and the tap then uses it up.
    own(PowerupId::Shot, 1);
    perform("wait 2; tap buttonPowerup; wait 1");
    EXPECT_EQ(granted, (std::vector<int>{PowerupId::Reveal, PowerupId::Shot}));
    EXPECT_EQ(onServer(PowerupId::Shot), 0);
}

TEST_F(PowerupBarTest, AQuickDrawHasThreeSecondsOfRunningPlayAndPaysMoreEachTime) {
    beginWithBar(fullBar, "1");
    ownOnlyHandfuls();
    const auto grantAndWait = [this](int card, double seconds) {
        perform("tap run" + std::to_string(card));
        stage.driver().step(cycle + seconds);
    };
    grantAndWait(1, 2.8);
    EXPECT_EQ(pointsOfTap(), 250);
    EXPECT_FALSE(manager()->quickDrawBonus());
    grantAndWait(2, 3.2);
    // Too late by 0.2 seconds, so the tap pays nothing. The miss doesn't set the series back: the
    // next success pays 500, the second step of 250.
    EXPECT_EQ(pointsOfTap(), 0);

    grantAndWait(3, 1);
    // Paused time doesn't count. One second before the pause and one after it make two, still
    // within the three, and a tap during the pause neither pays nor spoils the later one.
    game()->playArea()->setPause(true);
    perform("wait 10");
    EXPECT_EQ(pointsOfTap(), 0);
    game()->playArea()->setPause(false);
    perform("wait 1");
    EXPECT_EQ(pointsOfTap(), 500);
    EXPECT_TRUE(manager()->quickDrawBonus());
    perform("wait 0.4; expect sharedQuickDrawPopup Bonus activated!; wait 2");

    grantAndWait(4, 1);
    EXPECT_EQ(pointsOfTap(), 750);
    perform("wait 2.4");
    grantAndWait(5, 1);
    EXPECT_EQ(pointsOfTap(), 1000);
    perform("wait 0.4; expect sharedQuickDrawPopup +1,000; wait 2");
    // Five grants, but only the four quick draws that paid have left a mark.
    EXPECT_EQ(panel()->targetChicklets().size(), 4u);

    int calls = 0;
    panel()->animateQuickDrawLoss([&] { ++calls; });
    perform("wait 5");
    EXPECT_EQ(calls, 1);
}

TEST_F(PowerupBarTest, TheEventHerdRunsOnlyForAPuzzleThatIsNotComplete) {
    beginWithBar(fullBar, "1");
    own(PowerupId::EventHerd, 1);
    EXPECT_TRUE(manager()->getPowerupById(PowerupId::EventHerd));
    manager()->setPowerupsForEvent(nullptr);
    EXPECT_FALSE(manager()->getPowerupById(PowerupId::EventHerd));

    // The events made below name 77 as their subtype, so a collection with that id has to exist.
    TypeSelect::append("collections", {{"77", ValueMap{{"id", 77}}}});
    const auto puzzle = [](int id) {
        return EventSync::Event::Make(nullptr, {{"id", id}, {"subtype", 77}, {"phase", 1}});
    };
    (*Game::Me())["collections"]->getOrCreate({77})->set("last_completion_event", 5);
    // Event 5 is noted as the one that last completed this collection, so it brings no herd. Event
    // 6 has the same collection but isn't noted, so its herd may run.
    manager()->setPowerupsForEvent(puzzle(5));
    EXPECT_FALSE(manager()->getPowerupById(PowerupId::EventHerd));

    manager()->setPowerupsForEvent(puzzle(6));
    perform("play 1; wait 2; tap buttonPowerup; until sharedPowerupRewards; gone sharedPowerupRewards");
    EXPECT_EQ(Scene::all<ChickletMLTokenCardReward>(true).size(), 2u);
    perform("play all; wait 2");
    EXPECT_EQ(onServer(PowerupId::EventHerd), 0);
    EXPECT_EQ(Puzzle(*Puzzle::RunningEvent()).found(), 1);
}

TEST_F(PowerupBarTest, AHerdLaysNoMoreRewardsThanThereAreCards) {
    begin(threeRounds);
    perform("play 1");
    // One of the three cards of the round is gone, so only two are left to carry a reward.
    manager()->playRewardPowerup(75);
    perform("wait 3.5");
    EXPECT_EQ(Scene::all<ChickletMLTokenCardReward>(true).size(), 2u);
    // Both cards already carry a reward. A second herd must not block them: the game can still be
    // played to a win.
    manager()->playRewardPowerup(75);
    perform("tap card3; tap card4; wait 4; play all");
    EXPECT_TRUE(game()->won());
}

TEST_F(PowerupBarTest, AHerdThatRunsIntoTheEndOfARoundOrGameLeavesNothingBehind) {
    // The moments reach from the very start of the herd to 1.8 seconds into it, each once with the
    // round played to its end and once with the game given up.
    for (const double seconds : {0.0, 0.5, 1.0, 1.3, 1.8})
        for (const bool givesUp : {false, true}) {
            SCOPED_TRACE(std::to_string(seconds) + (givesUp ? " and given up" : ""));
            deal(threeRounds);
            perform("play 2");
            manager()->playRewardPowerup(75);
            stage.driver().step(seconds);
            givesUp ? game()->toPostGame() : perform("tap card4");
            perform("wait 5");
            EXPECT_FALSE(Scene::find("sharedPowerupRewards"));
            // A reward may outlast the herd only on a card; one without a card above it would be
            // left lying loose.
            for (const auto &cell : Scene::all<ChickletMLTokenCardReward>())
                EXPECT_TRUE(cell->object().componentAbove<SharedPlayCard>());
        }
}

} // namespace
