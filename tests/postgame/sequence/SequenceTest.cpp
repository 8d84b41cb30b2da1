/*
 * Plays games to their end and follows what comes after: the cash-out of the deck, the offer of a
 * video, the leaderboard, the result and the way to the next game. A test calls begin, changes
 * settings while the game runs, then calls win or lose and steps on with scripted lines. Several
 * tests kill the game at some moment, restart it and compare the gain with that of a run killed
 * later, so no fixed sum is needed.
 */
#include "tests/postgame/sequence/SequenceTest.h"

#include "contract/Currency.h"
#include "data/markup/Amounts.h"
#include "data/markup/MarrowenMLNode.h"
#include "engine/value/Json.h"
#include "game/cards/DrawPile.h"
#include "game/cards/PlayCard.h"
#include "game/table/PlayArea.h"
#include "postgame/panels/SharedPostGameStreakReward.h"
#include "postgame/panels/SharedPostGameTierProgress.h"
#include "postgame/report/RewardManager.h"
#include "server/commands/catalogue/GameCommands.h"
#include "ui/modals/MonoModal.h"

using namespace engine;

namespace {

TEST_F(SequenceTest, CashesOutTheDeckWithTheLastValueRepeating) {
    // Nine cards are left in the deck: they pay 10, 20 and then 30 for each of the other seven,
    // 240 in all. Without values they pay nothing, but the pile must still be emptied.
    for (const auto &[values, paid] : {std::pair{"[10,20,30]", 10 + 20 + 7 * 30}, {"[]", 0}}) {
        SCOPED_TRACE(values);
        begin();
        setSetting("points_of_remaining_cards", values);
        win();
        // Taken after the win, so the difference holds what the deck brings and not the points of
        // play.
        const int before = score()->score();
        ASSERT_TRUE(comes("modalPostGameAdPlacement"));
        EXPECT_EQ(game()->drawPile()->pileSize(), 0);
        EXPECT_EQ(score()->score() - before, paid);
    }
}

TEST_F(SequenceTest, AGameThatIsKilledWhileItsDeckIsCashedOutBringsAllThePoints) {
    const auto pointsOfGame = [this](const std::string &moment) {
        begin();
        // Taken after begin, so a run is measured by its own gain.
        const int before = held("stats", "points_scored", "c");
        win();
        perform("until sharedOneUpText 20; " + moment + "; restart killed; play 0");
        return held("stats", "points_scored", "c") - before;
    };
    // The yardstick is killed when the offer has appeared, which is after the cash-out. The waits
    // below start at the first points shown and must bring the same sum.
    const int all = pointsOfGame("until modalPostGameAdPlacement 30");
    for (const std::string seconds : {"0.6", "1.1", "1.7", "2.4"})
        EXPECT_EQ(pointsOfGame("wait " + seconds), all) << seconds;
}

TEST_F(SequenceTest, AGameThatIsKilledWithItsLastCardBringsTheCoinsThatStillFly) {
    const auto coinsOfGame = [this](const std::string &moment) {
        begin();
        const int before = held("currencies", "2");
        for (const auto &card : game()->playArea()->playCards())
            card->addCoin(10);
        win();
        perform(moment + "; restart killed; play 0");
        return held("currencies", "2") - before;
    };
    const int all = coinsOfGame("wait 3");
    // Keeps the comparison from passing with 0 on both sides. The cards were given 10 coins each
    // above.
    EXPECT_GE(all, 60);
    // Killed with no wait after the last card, while the coins are still in flight.
    EXPECT_EQ(coinsOfGame("wait 0"), all);
}

TEST_F(SequenceTest, AGameThatIsKilledWithItsLastCardBringsThePiecesThatWereFound) {
    begin("", "2027-01-18T12:00"); // three lie on the cards
    perform("wait 2.5");
    win();
    perform("restart killed; play 0");
    int pieces = 0;
    // Which of the items lie on the cards does not matter here, so the five are added up and the
    // sum has to be three.
    for (const std::string item : {"201", "202", "203", "204", "205"})
        pieces += held("collection_items", item + "|183201");
    EXPECT_EQ(pieces, 3);
}

TEST_F(SequenceTest, AGameThatEndsInTheShootingGalleryBringsWhatWasHit) {
    const auto gainAfter = [this](const std::string &end) {
        perform("options --template contexts/contextMain --level 940 --player outOfPowerups;"
                "setting powerup_ready_count 2; own power_ups 11 1; own power_ups 12 1; tap buttonPlay");
        // Twice plays two cards and uses the powerup that this makes ready, as the setting above
        // asks for 2. The player has one each of two kinds.
        for (int draw = 0; draw < 2; ++draw)
            perform("play 2; wait 2.6; tap buttonPowerup; wait 2");
        // Taken after the powerups, so the gain covers the remaining play and the gallery.
        const std::pair before(held("stats", "points_scored", "c"), held("currencies", "2"));
        perform("play 30; until sharedPostGameQuickDraw; shoot 1; wait " + end + "; until buttonPlay");
        return std::pair(held("stats", "points_scored", "c") - before.first, held("currencies", "2") - before.second);
    };
    // Eight seconds after the shot is the yardstick. The others end sooner, and the last one
    // leaves by opening another context instead of being killed.
    const auto all = gainAfter("8; restart killed");
    for (const std::string end : {"0.6; restart killed", "3; restart killed", "0.05; open contexts/contextMain"})
        EXPECT_EQ(gainAfter(end), all) << end;
}

TEST_F(SequenceTest, TheScoreReachesItsPlateAndStaysThereWhenTheWindowChanges) {
    begin();
    win();
    const auto placeOf = [](const char *name) { return Scene::find(name)->transform().worldPosition(); };
    // The window first changes while the score is on its way, 0.1 seconds after its plate has
    // appeared, and again when it has come to rest. It must end at the plate both times.
    for (const char *change : {"until pointsArea 20; wait 0.1; size 1024x768; until buttonCancel", "size 1920x1080"}) {
        perform(change);
        perform("wait 1");
        EXPECT_NEAR(placeOf("scoreText").x, placeOf("pointsArea").x, 40) << change;
        EXPECT_NEAR(placeOf("scoreText").y, placeOf("pointsArea").y, 10) << change;
    }
}

TEST_F(SequenceTest, AWinIsDoubledByTheVideoTheCardAndTheEvent) {
    begin("--platform GooglePlay", saturday);
    // The deck adds no points, so the 1,000 set after the win are doubled three times: 2,000,
    // 4,000, 8,000.
    setSetting("points_of_remaining_cards", "[0]");
    win();
    score()->setScore(1000);
    score()->startDoubleXp();
    perform("until buttonWatch 20; tap buttonWatch; until SharedAnimatedLeaderboard 20; expect scoreText 8,000");
    expectPointsOfToday("8,000");
}

// The fuse, the offer and the video race; the loss is reported once whoever wins.
TEST_F(SequenceTest, ALossKeepsWhatTheVideoSaves) {
    struct Case {
        const char *ads, *lines, *kept;
    };
    // With the setting at 4 a loss of 1,000 points keeps 250, and a video watched to its end keeps
    // all 1,000. An Escape while a late network is awaited does not cost the points. Skipped,
    // failing or silent videos and a refusing network all end with 250.
    for (const Case &c :
         {Case{"watched", "tap buttonWatch", "1,000"}, Case{"watched", "wait 7.5; tap buttonWatch", "1,000"},
          Case{"watched", "network late; tap buttonWatch; wait 3.5; key Escape; wait 4; network good", "1,000"},
          Case{"watched",
               "network silent; tap buttonWatch; wait 8.5; expect buttonCancel disabled; tap buttonCancel;"
               "network good",
               "250"},
          Case{"watched", "tap buttonCancel; key Escape; key Escape", "250"},
          Case{"watched", "key Escape; wait 7; until buttonWatch 0; gone buttonWatch 3", "250"},
          Case{"watched", "ads skipped; tap buttonWatch", "250"},
          Case{"watched", "allow Ad Error; ads failing; tap buttonWatch", "250"},
          Case{"watched", "ads silent; tap buttonWatch; wait 1; tap buttonCancel", "250"},
          Case{"watched", "network refusing; tap buttonWatch; until okay; network good; tap okay", "250"},
          Case{"none", "wait 0", "250"}}) {
        SCOPED_TRACE(c.lines);
        begin(std::string("--platform GooglePlay --ads ") + c.ads);
        setSetting("loss_keeps_points_by", "4");
        const int experience = held("currencies", "3");
        lose(1000);
        // Checks both ways: the offer comes when there are videos and stays away when there are
        // none.
        EXPECT_EQ(comes("modalPostGameAdPlacement", 8), std::string(c.ads) != "none");
        perform(c.lines);
        if (std::string(c.kept) != "250")
            perform("gone modalPostGameAdPlacement");
        expectPointsOfToday(c.kept);
        // Exactly one more in each case. A loss reported twice would add 2.
        EXPECT_EQ(held("currencies", "3"), experience + 1);
    }
}

TEST_F(SequenceTest, WithoutPointsThereIsNoLeaderboard) {
    for (const auto &[setting, value] : {std::pair{"loss_keeps_points_by", "0"}, {"no_points_flow", "1"}}) {
        SCOPED_TRACE(setting);
        begin();
        setSetting(setting, value);
        lose(1000);
        // Stops at whichever comes first. Waiting for the next dialog alone would miss a
        // leaderboard shown before it.
        stage.driver().stepUntil([] { return isThere("SharedAnimatedLeaderboard") || isThere("modalPostGameNext"); },
                                 30);
        EXPECT_TRUE(isThere("modalPostGameNext"));
        expectPointsOfToday("0");
    }
}

TEST_F(SequenceTest, WhoHasBoughtSomethingMayDeclineAtOnce) {
    begin();
    (*Game::Me())["iaps"]->getOrCreate({1})->set("buys", 1);
    lose(1000);
    // The purchase noted above lets the offer open with its cancel button ready, without the wait
    // that others have.
    perform("until modalPostGameAdPlacement; expect modalPostGameAdPlacement StateCancel");
}

TEST_F(SequenceTest, ABeginnerGoesOnUnasked) {
    for (const char *levelDialog : {"0", "1"}) {
        begin();
        setSetting("auto_play_win_limit", "100");
        setSetting("no_points_flow", "1");
        setSetting("level_dialog_ends_game", levelDialog);
        // A reference to the game that is about to be lost. It turns false when that game is
        // destroyed, which shows below that the sequence went on by itself.
        const auto lost = game();
        lose(0);
        // With this setting the level dialog comes in between and needs a key to close it. Without
        // it no key is pressed at all.
        if (*levelDialog == '1')
            perform("until modalPostGameLevel; wait 3; key Escape");
        EXPECT_TRUE(stage.driver().stepUntil([&] { return !lost; }, 10));
        perform("until modalPreGameInfo");
    }
}

TEST_F(SequenceTest, TheLastDialogLeadsOnHoweverItCloses) {
    begin("--platform GooglePlay");
    setSetting("no_points_flow", "1");
    lose(0);
    // Two keys in a row both ask the result to close. They must lead to one next game, not two
    // steps.
    perform("result; key Return; key Escape; until modalPreGameInfo; play 0");
    lose(0);
    perform("result");
    // Closes the dialog without any of its buttons. The way on must still be taken, here to the
    // lobby.
    MonoModal::CloseAll();
    EXPECT_TRUE(comes("modalLobby", 2));
}

TEST_F(SequenceTest, TheResultHasRoomForManyKindsOfRewards) {
    for (const std::string size : {"1920x1080", "1024x768", "2400x1080"}) {
        SCOPED_TRACE(size);
        begin("--size " + size);
        ValueList rewards;
        // Fourteen kinds with a two-digit amount each, added before the loss so that the result
        // has to find room for them at each window size.
        for (int powerUp = 1; powerUp <= 14; ++powerUp)
            rewards.add(Helpers::AmountToken("power_ups", powerUp, 25));
        Game::Context<RewardManager>()->addToStampedeML(MarrowenML::Make(rewards));
        lose(0);
        perform("result; wait 1.5; look");
    }
}

TEST_F(SequenceTest, TheRingOfRewardsCallsBackOnce) {
    begin();
    int calls = 0;
    const auto open = [&](const ValueList &tokens) {
        SharedPostGameStreakReward::Make(MarrowenML::Make(tokens), [&] { ++calls; });
    };
    const ValueList coins{Helpers::AmountToken("currencies", Currency::Coins, 5)};
    open(coins);
    // Untouched, the ring ends by itself between 5.3 and 5.6 seconds.
    perform("wait 5.3");
    EXPECT_EQ(calls, 0);
    perform("wait 0.3");
    EXPECT_EQ(calls, 1);
    open(coins);
    // Two quick taps end it early. The wait runs to 7.2 seconds, past the moment when it would end
    // by itself, so a second callback from either cause would be counted.
    perform("wait 4.2; tap 960 300; tap 960 300; wait 3");
    EXPECT_EQ(calls, 2);
    // With nothing to show the callback still comes, and soon.
    open({});
    perform("wait 1.2");
    EXPECT_EQ(calls, 3);
}

TEST_F(SequenceTest, TierProgressNamesWhatLiesAhead) {
    struct Case {
        const char *tiers, *lines;
    };
    begin();
    ServerRequest::Ref answer;
    // Keeps the request as a carrier: each case below puts its own parsed answer into it. The wait
    // lets it arrive first, as answer is null until then.
    Server::GamePointsDoubled([&](const ServerRequest::Ref &any) { answer = any; });
    perform("wait 1");
    // The score is 500, so a tier entered at 2,000 is 1,500 points away and one at 600 is 100
    // away. In the first case tier 10 has no enter_score and tier 8 is named instead. The old tier
    // is 9, so being in 1 counts as new. With no tier at all the panel just has to call back.
    for (const Case &c : {Case{R"("in":[{"id":9}],"ahead":[{"id":10},{"id":8,"enter_score":2000}])",
                               "wait 0.5; expect helper 1,500 points to Cowhand"},
                          Case{R"("in":[{"id":1}],"ahead":[{"id":10,"enter_score":600}])",
                               "wait 0.5; expect newName Legend; until helper; expect helper 100 points to Leader"},
                          Case{R"("in":[{"id":9}],"ahead":[])", "wait 0.5; expect helper Top tier reached!"},
                          Case{R"("in":[],"ahead":[{"id":9}])", "wait 0"}}) {
        SCOPED_TRACE(c.tiers);
        answer->setParsed(json::decode(R"({"oldTierInfo":{"tiers":{"in":[{"id":9}]}},)"
                                       R"("tierInfo":{"status":{"score":500},"tiers":{)" +
                                       std::string(c.tiers) + "}}}"));
        int calls = 0;
        SharedPostGameTierProgress::Make(answer, [&] { ++calls; });
        perform(std::string(c.lines) + "; wait 3");
        EXPECT_EQ(calls, 1);
    }
}

} // namespace
