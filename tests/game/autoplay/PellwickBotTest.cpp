/*
 * Drives a PellwickBot on a staged game, first by its own play() and then move by move, and checks
 * the table, the deck and the pile after it.
 */
#include "game/autoplay/PellwickBot.h"

#include "game/cards/DrawPile.h"
#include "game/cards/PlayPile.h"
#include "game/powerups/PowerupManager.h"
#include "game/table/PlayArea.h"
#include "tests/support/StagedGameTest.h"

using PellwickBotTest = StagedGameTest;

TEST_F(PellwickBotTest, MakesOnlyTheMovesThatItIsTold) {
    deal(901);
    const auto bot =
        std::make_shared<PellwickBot>(game()->playArea(), game()->drawPile(), Game::Context<PowerupManager>());
    bot->useWildCards(true).wildCardsCount(1).useRevealAll(false).setPocket({2, 5}).play();
    perform("wait 3");
    EXPECT_EQ(game()->playArea()->playCardCount(), 6);
    // The pocket was set to 2 and 5, so 3 and 12 are refused.
    EXPECT_TRUE(bot->canUsePocketCard(5));
    EXPECT_FALSE(bot->canUsePocketCard(3));
    EXPECT_FALSE(bot->canUsePocketCard(12));

    bot->playCard(game()->playPile()->checkPlayable());
    bot->drawCard();
    bot->useWildCard();
    // Of the three moves just one takes a card from the table, 6 to 5; the wild card came last and
    // lies on top.
    EXPECT_EQ(game()->playArea()->playCardCount(), 5);
    EXPECT_EQ(game()->drawPile()->pileSize(), 8);
    EXPECT_EQ(game()->playPile()->topRank(), Rank::Wild);
}
