/*
 * Plays whole games on a staged table and checks their course: dealing, rounds, hints, broken
 * levels, the ways to end, and the coins and experience that follow. Most tests choose a level,
 * play it through scripted steps, and then compare the game's state with what the server holds.
 * Levels, cells and settings that a game reads while it is set up are changed between enterLobby
 * and the tap on buttonPlay. Experience serves as the witness of an ending, since win, loss and
 * quit each bring another amount and a second ending would add to it.
 */
#include "clubs/chat/ChatInvoker.h"
#include "contract/Currency.h"
#include "core/config/SettingId.h"
#include "core/config/Settings.h"
#include "data/markup/Amounts.h"
#include "data/markup/Expressions.h"
#include "data/markup/MarrowenMLNode.h"
#include "engine/object/Scene.h"
#include "events/schedule/EventSync.h"
#include "game/cards/DrawPile.h"
#include "game/round/SharedObjectManager.h"
#include "game/round/TableCoins.h"
#include "game/scoring/ScoreManager.h"
#include "game/table/PlayArea.h"
#include "game/views/SharedCard.h"
#include "postgame/payouts/PayoutHold.h"
#include "postgame/report/GameReport.h"
#include "postgame/report/RewardManager.h"
#include "server/commands/catalogue/ShopCommands.h"
#include "shop/currencies/LocalCoinManager.h"
#include "tests/support/StagedGameTest.h"
#include "ui/scenery/SharedBackground.h"

using namespace engine;

namespace {

constexpr int oneRound = 901, threeRounds = 902, minimumStreak = 912, deadEnd = 917, longStreak = 918;

class PlayStateTest : public StagedGameTest {
protected:
    int coinsOnServer() { return held("currencies", "2"); }
    // After those of the stock. Tells their price.
    int buyTwoUndos() {
        // Undos in stock are used up first, since they cost nothing. With 3 in stock the loop runs
        // 5 times and the last two are bought, at 10 and 20 coins. Each turn plays a card first,
        // so that there is a move to undo.
        for (int undo = held("power_ups", "10") + 2; undo > 0; --undo)
            perform("play 1; wait 0.5; tap buttonUndo; wait 0.5");
        return 10 + 20;
    }
    // At a game's end, by what the player had before, less what was spent.
    void expectTheCoinsShown(int before) {
        EXPECT_EQ(shown(Currency::CoinsFound), coinsOnServer());
        // With 1000 coins before, 30 spent and 1100 on the server, the caller passes 970 and the
        // dialog must show 130. Without a gain no amount is looked for.
        if (const int reward = coinsOnServer() - before; reward != 0)
            perform("expect modalPostGameNext/rewards " + std::to_string(reward));
    }
    // A win brings 3, a loss 1 and a quit none.
    int experience() { return held("currencies", "3"); }
};

TEST_F(PlayStateTest, DealsEachRoundAndDrawsOnlyBeforeTheFirst) {
    deal(threeRounds);
    std::vector<int> told;
    // The listener is added after the deal and still has to hear of round 1, as the last
    // expectation shows.
    game()->onCurrentRoundUpdated.listen(nobody, [&](int round) { told.push_back(round); });
    EXPECT_EQ(game()->getRemainingCardCount(), 9);
    perform("play 3; until sharedPopupText; expect sharedPopupText Round 2; play 0");
    EXPECT_TRUE(game()->isThisRoundActive(2));
    perform("expect rounds/chickletRoundNode[1] StatePast; expect rounds/chickletRoundNode[2] StatePresent");
    perform("expect rounds/chickletRoundNode[3] StateFuture");
    // No card was drawn to open round 2: the pile still has its nine, and the playable card is
    // carried over from the round before.
    EXPECT_EQ(game()->drawPile()->pileSize(), 9);
    EXPECT_EQ(game()->playableCard()->name(), "card5");
    perform("play all");
    EXPECT_TRUE(game()->won());
    EXPECT_EQ(told, (std::vector{1, 2, 3}));
}

TEST_F(PlayStateTest, ReadsTheLevelThroughTheSettings) {
    enterLobby(oneRound);
    setCell("levels", oneRound, "face_down_stack", 25);
    setCell("levels", oneRound, "rule_set", "NoSuchRule");
    setCell("levels", oneRound, "tutorial", "tutorial_first");
    setSetting("stack_multiplier", "0.9");
    setSetting("level_in_pre_game_dialog", "0");
    perform("tap buttonPlay; wait 0.6");
    EXPECT_EQ(stage.driver().tree("modalPreGameInfo"), "");
    // 25 cards times 0.9 would be 22.5, and the pile has a whole number of them.
    EXPECT_EQ(game()->drawPile()->pileSize(), 22);
    // A rule set of unknown name falls back to the one with the value 0 instead of stopping the
    // game.
    EXPECT_EQ(int(game()->ruleSet()), 0);
}

TEST_F(PlayStateTest, FadesFromTheFirstSceneryToTheLevelsOwn) {
    enterLobby(oneRound);
    setCell("levels", oneRound, "background", "backgrounds/lake");
    perform("tap buttonPlay; until modalPreGameInfo");
    const auto first = Scene::find("afterimage");
    const auto &own = game()->object().component<SharedObjectManager>()->sharedBackground()->object();
    ASSERT_TRUE(first && first->parent() == own.parent());
    // The first scenery has to come after the level's own among the siblings, as it covers that
    // one until it has faded.
    EXPECT_GT(first->siblingIndex(), own.siblingIndex());
    perform("wait 1");
    EXPECT_FALSE(first) << "it would cost the table a draw call";
    EXPECT_EQ(own.parent()->rawChildren().size(), 1u);
}

TEST_F(PlayStateTest, ShakesTheNextCardForABeginnerWhoHesitates) {
    // The limit lies between the first two cases: with 7 this player still counts as a beginner,
    // with 6 no longer. A limit of -1 admits everybody.
    for (const auto &[winsWithHints, hinted] : {std::pair{"7", true}, {"6", false}, {"-1", true}}) {
        enterLobby(oneRound);
        setSetting("hint_win_max", winsWithHints);
        setSetting("hint_time", "6");
        perform("tap buttonPlay; play 0; wait 4; play 1; wait 2");
        // The shake is a turn about the z axis, so any angle but zero gives it away. The card is
        // captured once, as no further move is made.
        const auto shakes = [card = game()->playableCard()] {
            return card->componentBelow<SharedCard>()->object().transform().worldAngles().z != 0;
        };
        // The last move was 2 seconds ago and 3 more pass, which makes 5 of the 6 that hint_time
        // asks for. Counted from the deal it would be 9, so a clock that was not reset would fail
        // here. The next 2 seconds then cross the 6.
        EXPECT_FALSE(stage.driver().stepUntil(shakes, 3)) << "a move starts the time anew";
        EXPECT_EQ(stage.driver().stepUntil(shakes, 2), hinted) << winsWithHints;
    }
}

TEST_F(PlayStateTest, LeadsBackToTheLobbyFromABrokenLevel) {
    // From no text at all through cut-off JSON, no rounds, an empty round and a card without most
    // of its fields to a fault in the second round alone. The last one shows that later rounds are
    // checked too before the first is played.
    for (const char *layout : {"", "{", R"({"rounds":[]})", R"({"rounds":[[]]})", R"({"rounds":[[{"x":1}]]})",
                               R"({"rounds":[[{"x":0,"y":0,"z":0,"cardNum":2,"face_down":0}],[{"y":"left"}]]})"}) {
        SCOPED_TRACE(layout);
        enterLobby(oneRound);
        setCell("levels", oneRound, "layout", layout);
        perform("allow can't be played; tap buttonPlay; until modalMessage; wait 1; tap okay; until buttonPlay");
    }
}

TEST_F(PlayStateTest, IgnoresAQuitOnceTheLastTableIsCleared) {
    deal(minimumStreak);
    // The goal is a streak of 8. The draw splits the eight cards into runs of 3 and 5, so the
    // table is cleared and the game is lost all the same.
    perform("play 3");
    game()->drawPile()->drawCard();
    perform("play 5");
    game()->onQuit();
    game()->quitConfirmed();
    game()->toPostGame();
    perform("until sharedPopupText; expect sharedPopupText Streak goal missed!; result; wait 5");
    EXPECT_FALSE(game()->won());
    // One point is the pay of a loss. A quit that got through would have left 0, and a second
    // ending more than 1.
    EXPECT_EQ(experience(), 1);
}

TEST_F(PlayStateTest, EndsOnceWhenGivenUpBetweenTwoRounds) {
    deal(threeRounds);
    perform("play 3");
    game()->onQuit();
    perform("until modalConfirm");
    // The game is given up while the question about quitting is still open. That must close the
    // dialog, and the second call must change nothing.
    game()->toPostGame();
    game()->toPostGame();
    perform("wait 8; gone modalConfirm 0; result");
    EXPECT_FALSE(game()->isRoundActive());
    EXPECT_EQ(experience(), 1);
}

TEST_F(PlayStateTest, WaitsWithTheResultWhileATutorialHoldsIt) {
    deal(oneRound);
    game()->preventPostGameOn();
    perform("play 6; wait 5");
    // All six cards are gone, but the result is held back, and won() stays false until the hold is
    // lifted.
    EXPECT_FALSE(game()->won());
    game()->preventPostGameOff();
    perform("wait 0.3");
    EXPECT_TRUE(game()->won());
}

TEST_F(PlayStateTest, CashesExtraCardsThatWereStillFlyingLikeTheOthers) {
    deal(oneRound);
    perform("play 5");
    const auto pile = game()->drawPile();
    // The cards are added just before the last play, so that some are still on their way to the
    // pile when the table is cleared.
    pile->addCards(5, nullptr);
    perform("play 1");
    EXPECT_GT(pile->cardsInFlight(), 0);
    const auto score = Game::Context<ScoreManager>();
    // pileSize() leaves out the cards in flight, so both are added. The sum and the expected score
    // are taken before the result is awaited, because cashing the cards changes both.
    const int left = pile->pileSize() + pile->cardsInFlight();
    const int expected = score->score() + Game::Context<GameReport>()->pointsOfNextCards(left);
    perform("result");
    EXPECT_EQ(score->score(), expected);
}

TEST_F(PlayStateTest, ReportsAWinWhateverLeadsAwayFromIt) {
    deal(oneRound);
    // The scene is opened anew in the midst of the ending, without a tap on the result. The win's
    // 3 points must have reached the server nevertheless.
    perform("play 6; wait 2; open contexts/contextPlay; play 0");
    EXPECT_EQ(experience(), 3);
}

TEST_F(PlayStateTest, PaysNothingForTheTestOfALevel) {
    enterLobby(oneRound);
    // The override is set in the callback of the reload, as it belongs to the game of the new
    // scene and not to one before it.
    Game::Singleton()->reloadScene("contextPlay", [] { game()->levelApprovalOverride(-1); });
    perform("wait 1; play 0");
    EXPECT_EQ(game()->levelRow()->getString("status"), "Pending");
    EXPECT_EQ(game()->drawCount, 1);
    game()->toPostGame();
    perform("tap toLobby; tap callbackOkay; until buttonPlay");
    // An ordinary game given up like this would bring the 1 point of a loss.
    EXPECT_EQ(experience(), 0);
}

// The counter's coins and those that the result shows, whatever was found, bought and won on the way.
TEST_F(PlayStateTest, LeavesTheServerWithTheCoinsThatWereShown) {
    for (const int level : {oneRound, threeRounds, deadEnd, longStreak}) {
        SCOPED_TRACE(level);
        deal(level);
        int before = coinsOnServer();
        // The price is taken off at once, so that what follows compares gains alone.
        before -= buyTwoUndos();
        perform("wait 1; play all; wait 5");
        expectTheCoinsShown(before);
        const auto gifts = Game::Context<RewardManager>()->totalStampedeRewardsEarned();
        // What the server added, less the coins of the counter and then less those among the
        // gifts. From 970 to 1110 with 40 found and 100 given leaves 0, and a chest would make it
        // 50.
        int beyondGifts = coinsOnServer() - before - Game::Context<LocalCoinManager>()->coinCount();
        for (const auto &gift : Helpers::TokensOf(gifts))
            beyondGifts -= Helpers::IsCurrency(*gift, Currency::Coins) ? int(gift->target()) : 0;
        EXPECT_TRUE(beyondGifts == 0 || beyondGifts == 50) << "only a chest brings more: " << beyondGifts;
    }
}

// The player looks at coins that were bought just before the game's end.
TEST_F(PlayStateTest, CountsTheGamesPayOnceBesideBoughtCoins) {
    perform("options --player recruit --ads none --platform GooglePlay --level " + std::to_string(oneRound));
    perform("own currencies 8 25; play 6");
    // Read ahead of the purchase, so the bought coins are part of the growth that is expected
    // below.
    const int before = coinsOnServer();
    const auto coins = TypeSelect::Select("shop_items", 508); // for club cash
    ServerBase::ShopBuy(coins->id(), PayoutHold::Answer(coins->getMML("payout")));
    perform("wait 15");
    EXPECT_GT(coinsOnServer(), before + 500);
    // Had the game's pay been added to the counter a second time, the counter would run ahead of
    // the server.
    EXPECT_LE(shown(Currency::CoinsFound), coinsOnServer()) << "a chest's coins may still be to come";
}

// The coin card, the stampede and its gifts, and then each of the three ends.
TEST_F(PlayStateTest, PaysTheRewardsOfAStreakUnlessThePlayerQuits) {
    for (const std::string end : {"win", "loss", "quit"}) {
        SCOPED_TRACE(end);
        deal(longStreak);
        const int before = coinsOnServer();
        const auto puzzle = EventSync::Current(EventType::Puzzle); // until it is done, the card holds a piece
        (*Game::Me())["collections"]->getOrCreate({puzzle->subType()})->set("last_completion_event", puzzle->id());
        // Ten cards in one streak bring the coin card, and 25 bring the stampede. The waits
        // between the runs let each reward open before play goes on.
        tapRun(1, 10);
        perform("wait 4; tap deckCard; gone modalPhaseOneReward");
        const auto coins = Game::Context<LocalCoinManager>();
        EXPECT_GE(coins->coinCount(), Helpers::settingInt(SettingId::CoinCardReward));
        tapRun(11, 25);
        perform("until sharedStampedeBegin; play 0");
        // The run has 30 cards. Stopping at 29 leaves one on the table, so the game is still
        // undecided when it is given up or left.
        tapRun(26, end == "win" ? 30 : 29);
        if (end == "quit") {
            perform("tap sharedTopGameBar/buttonLeave; tap callbackOkay; until buttonPlay; wait 2");
            // The coins of the card were on the counter already, yet a quit leaves the server's
            // balance untouched.
            EXPECT_EQ(coinsOnServer(), before);
            continue;
        }
        if (end == "loss")
            game()->toPostGame();
        perform("result; wait 5; look");
        EXPECT_EQ(game()->won(), end == "win");
        // More than the counter's coins must arrive, since the gifts of the stampede are paid on
        // top, after a loss as well.
        EXPECT_GT(coinsOnServer(), before + coins->coinCount());
        expectTheCoinsShown(before);
    }
}

TEST_F(PlayStateTest, IsWonWithTheMinimumStreak) {
    deal(minimumStreak);
    // Eight cards without a draw just meet the goal of 8. The same number in two runs loses, as
    // the test of the late quit shows.
    perform("play 8; result");
    EXPECT_TRUE(game()->won());
    EXPECT_EQ(experience(), 3);
}

TEST_F(PlayStateTest, BeginsNoStreakRewardOnceTheGameIsGivenUp) {
    deal(longStreak);
    tapRun(1, 9);
    // The tenth card would bring the reward, but the game is given up right after the tap, before
    // the dialog can open.
    perform("wait 1; tap run10");
    game()->toPostGame();
    perform("result");
    EXPECT_EQ(stage.driver().tree("modalPhaseOneReward"), "");
    EXPECT_EQ(stage.driver().tree("sharedPlayArea").find("run"), std::string::npos) << "all cards have fallen";
}

TEST_F(PlayStateTest, LeadsBackToTheLobbyFromBrokenForcedCards) {
    // A word in place of a number, a number too high and one below zero.
    for (const char *cards : {R"(["ace"])", "[14]", "[-1]"}) {
        SCOPED_TRACE(cards);
        enterLobby(oneRound);
        setCell("levels", oneRound, "forced_cards", cards);
        perform("allow can't be played; tap buttonPlay; until modalMessage; wait 1; tap okay; until buttonPlay");
    }
}

TEST_F(PlayStateTest, LeadsBackToTheLobbyWhateverFailsBeforeTheDeal) {
    enterLobby(oneRound);
    // The cost is well-formed JSON, so the failure comes when it is evaluated and not when it is
    // parsed.
    setCell("power_ups", 10, "in_game_cost",
            R"([{"type":"cell","rowSet":"currencies","rowKey":"2","column":"amount","operator":">=",)"
            R"("target":{"type":"func","func":"points/10/20/30"}}])");
    perform("allow can't be played; tap buttonPlay; until modalMessage; wait 1; tap okay; until buttonPlay");

    enterLobby(oneRound);
    perform("allow can't be played; tap buttonPlay; until modalPreGameInfo");
    // Here the scene is already loaded and fails for want of an object that the deal needs, while
    // the dialog is still in front.
    Scene::find("sharedDeckArea")->destroy();
    perform("until modalMessage; wait 1; tap okay; until buttonPlay");
}

TEST_F(PlayStateTest, DealsNoPocketCardsOnceTheGameIsGivenUp) {
    deal(deadEnd);
    game()->playArea()->startPocketReward(5);
    // Long enough for the reward to begin, too short for its cards to be laid. The 3 seconds after
    // the result give latecomers time to show up.
    perform("wait 0.3");
    game()->toPostGame();
    perform("result; wait 3");
    EXPECT_EQ(stage.driver().tree("sharedPlayArea").find("pocketBoost"), std::string::npos);
}

// Anywhere below the top bar, a tap in every other frame from the first moment on.
TEST_F(PlayStateTest, ComesToOneEndUnderAHailOfTaps) {
    for (int seed = 1; seed <= 4; ++seed) {
        SCOPED_TRACE(seed);
        // Seeds 1 to 4 pick the indices 1, 2, 3 and 0, so each level has one turn: 903, 905, 918,
        // 902.
        const int level = std::array{threeRounds, 903, 905, longStreak}[std::size_t(seed % 4)];
        perform("options --level " + std::to_string(level) + " --seed " + std::to_string(seed) + "; wait 0");
        const Ref<PlayState> played = game();
        int ends = 0, before = 0;
        played->onPostGameBegin.listen(nobody, [&] {
            ++ends;
            // Taken when the ending begins, because the random taps may have bought something by
            // then. The counter less the coins found in this game is what the player had left.
            before = shown(Currency::CoinsFound) - Game::Context<LocalCoinManager>()->coinCount();
        });
        played->onQuitConfirm.listen(nobody, [&] { ++ends; });
        // Ends early once the game is decided. Otherwise the steps below play what is left after
        // 400 taps.
        for (int taps = 0; taps < 400 && !played->isDecided(); ++taps) {
            ChatInvoker::hideChat(); // it would lead away from the table
            stage.driver().tap(glm::vec2(stage.chance().whole(0, 1920), stage.chance().whole(150, 1080)));
        }
        perform("play all; result; wait 5");
        EXPECT_EQ(ends, 1);
        // No 0 is allowed for, as the button to leave sits in the top bar, which the taps do not
        // reach.
        EXPECT_EQ(experience(), played->won() ? 3 : 1);
        expectTheCoinsShown(before);
    }
}

TEST_F(PlayStateTest, TakesWhatWasSpentAndPaysNothingAfterAQuit) {
    deal(threeRounds);
    const int before = coinsOnServer();
    perform("play 3; play 0");
    const int spent = buyTwoUndos();
    game()->quitConfirmed();
    perform("until buttonPlay; wait 2");
    // The undos stay paid, 30 coins in all, though the game itself brings nothing.
    EXPECT_EQ(coinsOnServer(), before - spent);
    EXPECT_EQ(shown(Currency::Coins), before - spent);
}

TEST_F(PlayStateTest, LaysFewerCoinsBeforeTheRich) {
    enterLobby(oneRound);
    setSetting("coins_of_least_share", "5000");
    setSetting("least_share_of_coins", "0.2");
    // The share is 1 - owned / 5000, but at least 0.2: 1000 coins give 0.8 and thus 80, and 4000
    // already give the least share. Debts count as owning nothing.
    for (const auto &[owned, laid] : {std::pair{0, 100}, {1000, 80}, {4000, 20}, {5000, 20}, {6000, 20}, {-50, 100}})
        EXPECT_EQ(TableCoins::shareOf(100, owned), laid) << owned;
}

TEST_F(PlayStateTest, KeepsAllCoinsOfAGameBelowTheCap) {
    enterLobby(oneRound);
    // Repeated a thousand times because the choice can differ from call to call.
    for (int game = 0; game < 1000; ++game)
        ASSERT_LT(TableCoins::choose(0) + TableCoins::besideTheTable(), Helpers::settingInt("max_game_coins"));
}

TEST_F(PlayStateTest, CountsCoinsUpToTheCapOnTopOfTheServersBalance) {
    enterLobby(deadEnd);
    setSetting("max_game_coins", "100");
    perform("tap buttonPlay; play 0");
    const auto coins = Game::Context<LocalCoinManager>();
    const auto balance = (*Game::Me())["currencies"]->get({Currency::Coins});
    const int before = shown(Currency::Coins);
    // The cap is checked before a find is added. The first 60 and the second are counted in full,
    // as the sum was still below 100 each time, and at 120 the last 10 are dropped.
    for (const int found : {60, 60, 10})
        coins->foundCoins(found);
    balance->set("amount", before + 50);
    // The 50 new coins of the server and the 120 found make 170.
    EXPECT_EQ(shown(Currency::CoinsFound), before + 170);
    EXPECT_EQ(coins->getFinalCoinCount(), 120);
    // From here on the counter no longer follows the balance, so the next 200 coins must not show.
    coins->removeListener();
    balance->set("amount", before + 250);
    EXPECT_EQ(shown(Currency::CoinsFound), before + 170);
    EXPECT_EQ(coins->getFinalCoinCount(), 120);
}

} // namespace
