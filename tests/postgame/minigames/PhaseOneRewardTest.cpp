/*
 * Offers the dialog with the three cards on a table dealt with a long streak, takes cards by
 * scripted taps and compares what the player then holds. The constructor deals, so a test starts
 * with a table in play and calls offer when it is ready. Coins are looked for in two places:
 * coinsFound while the game goes on, and the held currency once it has ended. Most expected
 * amounts are read from the settings, so that changing a setting does not break the tests.
 */
#include "contract/Currency.h"
#include "contract/PhaseOnePrize.h"
#include "core/config/SettingId.h"
#include "core/config/Settings.h"
#include "data/markup/MarrowenMLNode.h"
#include "data/tables/TypeSelect.h"
#include "engine/base/Time.h"
#include "engine/object/Scene.h"
#include "events/schedule/EventSync.h"
#include "game/table/PlayArea.h"
#include "postgame/minigames/MinigamesManager.h"
#include "shop/currencies/LocalCoinManager.h"
#include "tests/support/StagedGameTest.h"

using namespace engine;

namespace {

constexpr int longStreak = 918;

class PhaseOneRewardTest : public StagedGameTest {
protected:
    PhaseOneRewardTest() { deal(longStreak); }

    static Ref<MinigamesManager> rewards() { return Game::Context<MinigamesManager>(); }
    static bool isOpen() { return Scene::find("modalPhaseOneReward").exists(); }
    static int coinsFound() { return Game::Context<LocalCoinManager>()->coinCount(); }
    // Makes the offers one right after the other with no time between them, so the later ones
    // arrive while the first is still being shown.
    static void offer(int times = 1) {
        while (times-- > 0)
            rewards()->makePhaseOneReward();
    }
};

TEST_F(PhaseOneRewardTest, ThePuzzleAndTheClubCardPayWhatTheyShow) {
    // Two offers allow two cards: the dialog stays after the first tap and goes after the second.
    offer(2);
    perform("tap deckCard; wait 0.6; expect rewardArea +1 puzzle piece");
    perform("tap clubCard; wait 0.6; expect rewardArea Club cards +1; gone modalPhaseOneReward");
    EXPECT_EQ(held("currencies", "7"), Helpers::settingMML(SettingId::PuzzleCardReward)->target());
    EXPECT_EQ(held("currencies", "9"), Helpers::settingMML(SettingId::ClubCardReward)->target());
    // Both prizes are noted in the streak's list as well as paid, one token each, and neither of
    // them may count as coins.
    EXPECT_EQ(rewards()->streakOneML()->tokens().size(), 2);
    EXPECT_EQ(coinsFound(), 0);
}

TEST_F(PhaseOneRewardTest, AFinishedPuzzlePaysCoinsEvenIfTheGameEndsInMidFlight) {
    // The puzzle's own id as its last completion marks it as finished, so the deck card has no
    // piece to give and pays coins.
    const auto puzzle = EventSync::Current(EventType::Puzzle);
    (*Game::Me())["collections"]->getOrCreate({puzzle->subType()})->set("last_completion_event", puzzle->id());
    const int coins = held("currencies", "2");
    offer();
    perform("tap deckCard; wait 0.2");
    // At 0.2 seconds the card is still on its way. The prize must survive the change to the
    // post-game, and neither the dialog nor the card may be left behind.
    game()->toPostGame();
    perform("play all");
    EXPECT_FALSE(isOpen());
    EXPECT_FALSE(Scene::find("deckCard"));
    EXPECT_FALSE(rewards()->rewardAvailable(PhaseOnePrize::PuzzlePiece));
    // Compared with the amount held before the offer, because the game is over and its coins have
    // gone to the player.
    EXPECT_EQ(held("currencies", "2"), coins + Helpers::settingInt(SettingId::CoinCardReward));
    EXPECT_EQ(held("currencies", "7"), 0);
}

TEST_F(PhaseOneRewardTest, BeforeTheLobbyShowsThePuzzleItsCardHoldsCoins) {
    // Makes the unlock depend on 7 wins, which this player lacks, so the deck card pays coins
    // instead of a piece. The game goes on here, hence the check of coinsFound.
    setCell("feature_unlocks", 26, "req_ml",
            R"([{"type":"cell","rowSet":"stats","rowKey":"wins","column":"c","operator":">=","target":"7"}])");
    offer();
    perform("tap deckCard; gone modalPhaseOneReward");
    EXPECT_EQ(coinsFound(), Helpers::settingInt(SettingId::CoinCardReward));
    EXPECT_EQ(held("currencies", "7"), 0);
}

// They show themselves over wild card and undo. A finger may still be on its way when they have left.
TEST_F(PhaseOneRewardTest, WhoTapsOnACardThatShowsItselfUsesNoPowerup) {
    // Plays a card first, so that undo has a move to take back when it is tapped at the end.
    perform("tap run1; wait 1");
    // The places are read before the offer, while both buttons can be found. The taps then land
    // there whatever covers them.
    const auto wild = Driver::tapPoint("buttonWild"), undo = Driver::tapPoint("buttonUndo");
    const int wildCards = held("power_ups", "1"), undos = held("power_ups", "10");
    const auto tapBoth = [&](double seconds) {
        // Measured in unscaled time, so the tapping lasts as long as asked even if the game's own
        // time is slowed or stopped.
        for (const double end = Time::unscaled() + seconds; Time::unscaled() < end;)
            for (const auto &button : {wild, undo})
                stage.driver().tap(*button);
        EXPECT_EQ(held("power_ups", "1"), wildCards);
        EXPECT_EQ(held("power_ups", "10"), undos);
    };
    offer();
    tapBoth(2.6);
    perform("tap clubCard");
    tapBoth(2.5);
    // The counterpart: the same buttons use one powerup each once the cards have left, so the
    // unchanged counts above do not come from dead buttons.
    perform("tap buttonUndo; wait 1; tap buttonWild; wait 1");
    EXPECT_EQ(held("power_ups", "1"), wildCards - 1);
    EXPECT_EQ(held("power_ups", "10"), undos - 1);
}

TEST_F(PhaseOneRewardTest, EachCardIsTakenOnceAndAFourthOfferOpensNothing) {
    for (const std::string card : {"clubCard", "deckCard", "gunCard"}) {
        offer();
        perform("until " + card + "; wait 2.5");
        // The club card is taken in the first round, so it must be missing from the two later
        // ones.
        EXPECT_EQ(Scene::find("clubCard").exists(), card == "clubCard");
        perform("tap " + card + "; wait 3.5");
    }
    // Taking the last card does not yet end the availability. The fourth offer finds nothing to
    // show and ends it.
    EXPECT_TRUE(rewards()->phaseOneAvailable());
    offer();
    EXPECT_FALSE(isOpen());
    EXPECT_FALSE(rewards()->phaseOneAvailable());
}

TEST_F(PhaseOneRewardTest, WaitsWhileTheTableIsShotAtAndClosesWithItsLastCard) {
    // One offer more than there are cards, so the surplus must not keep the dialog open after the
    // last card.
    offer(4);
    perform("tap gunCard; wait 3");
    EXPECT_FALSE(stage.driver().until("clubCard", 0.1)) << "it would cover the line that calls for a shot";
    EXPECT_EQ(game()->playArea()->pendingShots(), Helpers::settingInt(SettingId::ShotsOfPhaseOne));
    // Playing on the table ends the wait for shots. The club and deck cards then come back without
    // a new offer.
    perform("tap run1; wait 0.5; tap run2; wait 0.5; tap run3; tap clubCard; tap deckCard; gone modalPhaseOneReward");
    EXPECT_EQ(held("currencies", "9"), 1);
}

TEST_F(PhaseOneRewardTest, AQuitTakesTheFlyingCardsAlong) {
    offer();
    // Half a second into the offer the cards are in flight. After the quit they get 0.05 seconds,
    // too little to finish a flight, so they have to be removed with the table.
    perform("wait 0.5");
    game()->quitConfirmed();
    perform("wait 0.05");
    EXPECT_FALSE(isOpen());
    EXPECT_FALSE(Scene::find("gunCard"));
}

} // namespace
