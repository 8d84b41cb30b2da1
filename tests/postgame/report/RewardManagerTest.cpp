/*
 * Checks how RewardManager splits a stampede payout into a main part and gifts, and how it adds up
 * rewards for the report. The fixture runs a level before it fetches the manager, since that
 * belongs to the game's context. brief turns a list of tokens into one short text, so a single
 * comparison covers order, rows and amounts.
 */
#include "postgame/report/RewardManager.h"

#include "data/markup/Amounts.h"
#include "data/markup/tokens/MarrowenMLLeafCell.h"
#include "tests/support/StagedGameTest.h"

using namespace engine;

namespace {

class RewardManagerTest : public StagedGameTest {
protected:
    RewardManagerTest() {
        perform("options --level 901");
        stage.run();
        rewards = Game::Context<RewardManager>();
    }

    static ValueMap currency(int id, int amount) { return Helpers::AmountToken("currencies", id, amount); }
    static ValueMap powerup(int id) { return Helpers::AmountToken("power_ups", id, 1); }
    // "c2:40 p10:1 " for 40 coins and an undo.
    static std::string brief(const MarrowenML::ML &reward) {
        std::string text;
        for (const auto &token : reward->tokens()) {
            // The cast to a reference throws for a token that is no leaf cell, which fails the
            // test. The amount is printed without its fraction.
            auto &cell = dynamic_cast<MarrowenMLLeafCell &>(*token);
            text += cell.rowSet().substr(0, 1) + cell.rowKey() + ":" + std::to_string(int(cell.target())) + " ";
        }
        return text;
    }

    Ref<RewardManager> rewards;
};

TEST_F(RewardManagerTest, HalvesMoneyAndTakesTurnsWithTheRest) {
    const auto payout = MarrowenML::Make(
        ValueList{powerup(1), currency(2, 5), powerup(10), currency(1, 1), currency(7, 4), currency(5, 10)});
    rewards->spiltStampedeReward(payout);
    // Coins and points land on both sides: 10 becomes 5 and 5, and 5 is printed as 2 and 2. The
    // rest stays whole on one side, with p10 in the main part and p1, c1 and c7 among the gifts.
    EXPECT_EQ(brief(rewards->stampedeModeMainML()), "c2:2 p10:1 c5:5 ");
    EXPECT_EQ(brief(rewards->stampedeModeGiftsML()), "p1:1 c2:2 c1:1 c7:4 c5:5 ");

    // Changes one gift in place. The main part and the payout must keep their numbers, so the
    // split may not share its tokens with either of them.
    std::dynamic_pointer_cast<MarrowenMLLeaf>(rewards->stampedeModeGiftsML()->tokens()[1])->setData("target", 99);
    EXPECT_EQ(brief(rewards->stampedeModeMainML()), "c2:2 p10:1 c5:5 ");
    EXPECT_EQ(payout->tokens()[1]->target(), 5);
}

TEST_F(RewardManagerTest, ReportsSumsWithoutPoints) {
    // Before anything is added both strings are an empty list, which can be parsed like any other.
    EXPECT_EQ(rewards->getStampedeRewardStringWithoutXP(), "[]");
    EXPECT_EQ(rewards->getPowerupRewardsString(), "[]");
    const auto gift = MarrowenML::Make(ValueList{currency(2, 3), currency(5, 100)});
    rewards->addToStampedeML(gift);
    rewards->addToStampedeML(MarrowenML::Make(ValueList{currency(2, 4)}));
    rewards->addToPowerupRewardML(gift);
    // Coins of 3 and 4 add up to 7 and the 100 points are dropped. The powerup string below keeps
    // its points.
    EXPECT_EQ(brief(MarrowenML::Make(Value(rewards->getStampedeRewardStringWithoutXP()))), "c2:7 ");
    EXPECT_EQ(brief(MarrowenML::Make(Value(rewards->getPowerupRewardsString()))), "c2:3 c5:100 ");
    // The gift went into two sums and still reads as it did, so adding up must work on copies.
    EXPECT_EQ(brief(gift), "c2:3 c5:100 ");

    // Two items are reported and one is counted. They differ in that the first has 0 as its
    // leading number.
    rewards->gotCollectionItem({0, 5});
    rewards->gotCollectionItem({3, 17});
    EXPECT_EQ(rewards->collectionPieces().size(), 1u);
}

} // namespace
