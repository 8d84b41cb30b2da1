/*
 * Checks what the play pile accepts and what the draw pile hands out. Most tests fix the draws and
 * follow the top rank through plays, draws and undos; those about chance repeat a deal or empty a
 * large deck and judge the ranks as a whole. The string kept by TestGame shows which signals the
 * rules gave on the way.
 */
#include "tests/game/RulesTest.h"

#include <set>

namespace {

using PilesTest = RulesTest;
constexpr int wild = Rank::Wild;

TEST_F(PilesTest, ThePileTakesNeighboursAndWhatThePanelGives) {
    struct Case {
        int rank, top;
        // Whether a pocket card is taken depends on the setting: 5 on 9 goes without it, but with
        // bridges only it must be a neighbour, as 5 on 4. Equal ranks and a wild top refuse it in
        // both cases.
        bool pocket, taken, takenAsBridge;
    };
    const Case cases[] = {
        {7, 6, false, true, true},     {7, 8, false, true, true},         {7, 7, false, false, false},
        {7, 9, false, false, false},   {1, 13, false, true, true},        {13, 1, false, true, true},
        {1, 2, false, true, true},     {9, wild, false, true, true},      {1, Rank::None, false, false, false},
        {wild, 1, false, true, true},  {wild, wild, false, false, false}, {wild, 9, false, true, true},
        {5, 9, true, true, false},     {5, 4, true, true, true},          {5, 5, true, false, false},
        {5, wild, true, false, false}, {2, 1, true, true, true},          {9, 13, true, true, false},
    };
    for (const int bridge : {0, 1})
        for (const Case &each : cases) {
            setSettings({{"pocket_cards_bridge_only", bridge}});
            // The single draw is the opening card, which puts the wanted rank on top.
            begin({{5, 0}}, {each.top});
            const bool taken = bridge ? each.takenAsBridge : each.taken;
            SCOPED_TRACE(std::to_string(each.rank) + " on " + std::to_string(each.top));
            EXPECT_EQ(pile().playCard(std::make_shared<NumSuit>(each.rank), each.pocket), taken);
            EXPECT_EQ(pile().topRank(), taken ? each.rank : each.top);
            // Only the bridge setting announces a refusal, and not on a wild card.
            EXPECT_EQ(game->told, bridge && each.pocket && !taken && each.top != wild ? "refused " : "");
        }
}

TEST_F(PilesTest, EachRuleRefusesADrawForItsOwnReasons) {
    using enum RuleSet;
    // What happens with a table card that fits, with a pocket card, and with a wild card: drawn, or refused.
    const std::pair<RuleSet, std::string> cases[] = {{Default, "ddd"},           {ForcePlayable, "Rdd"},
                                                     {ForcePocket, "dRd"},       {ForceWild, "ddR"},
                                                     {ForcePlayOrPocket, "RRd"}, {ForcePlay, "RRR"}};
    const char *shaken[] = {"", "pocket ", "wild "};
    for (const auto &[rule, outcomes] : cases)
        for (const std::size_t reason : {0u, 1u, 2u}) {
            // The opening card is 1, so a 2 on the table fits and a 7 doesn't. A draw that goes
            // through shows the 10.
            begin({{reason == 0 ? 2 : 7, 0}}, {1, 10}, rule);
            game->pocket = reason == 1 ? 6 : Rank::None;
            game->wild = reason == 2;
            const bool refused = outcomes[reason] == 'R';
            EXPECT_EQ(draw(), refused ? 1 : 10) << engine::enumName(rule) << reason;
            EXPECT_EQ(game->told, refused ? shaken[reason] : "");
        }

    // Built by hand, since begin() would start the game before the wild card could be owned. The
    // opening card comes even under a rule that would refuse a later draw.
    TestGame opening({layoutOf({{{2, 0}}}), 1, {1}, ForcePlay});
    opening.wild = true;
    opening.start();
    EXPECT_EQ(opening.playPile().topRank(), 1);
}

TEST_F(PilesTest, HelpBeginsWithTheSecondDrawInARowAndAimsAtWhatABalloonWillShow) {
    setSettings({{"force_playable_chance", 1}, {"force_playable_chance_max", 1}});
    std::set<int> afterAPlay, helped;
    for (int i = 0; i < 200; ++i) {
        begin({layoutOf({{{2, 0}, {5, 1, Trap::BalloonUp}, {12, 2, Trap::Lock}}}), 4, {1}});
        tap(0);
        afterAPlay.insert(draw());
        helped.insert(draw());
        // The 5 rises with the play and with both draws. The second draw must fit the 8 it
        // becomes, not the 7 it still shows, hence 7 or 9; the locked 12 attracts nothing.
        EXPECT_EQ(cards[1]->rank(), 8);
    }
    EXPECT_GT(afterAPlay.size(), 5u); // by chance
    EXPECT_EQ(helped, (std::set{7, 9}));
}

TEST_F(PilesTest, ARankComesTwiceInARowOnlyWhenNoOtherIsLeft) {
    begin({layoutOf({{{5, 0}}}), 200});
    std::vector<int> ranks;
    while (deck().pileSize() > 0)
        ranks.push_back(draw());
    // From the first pair onwards all ranks must be the same. Without a pair the range is empty
    // and the check holds.
    const auto twice = std::ranges::adjacent_find(ranks);
    EXPECT_TRUE(std::all_of(twice, ranks.end(), [&](int rank) { return rank == ranks.back(); }));
    // The deck is empty, so this adds nothing to the 200 cards, the opening one included.
    draw();
    EXPECT_EQ(pile().cardStack().size(), 200u);
}

TEST_F(PilesTest, AnUndoneDrawComesBeforeTheForcedCards) {
    begin({{5, 0}}, {1, 8, 11});
    draw();
    const auto drawn = pile().activeCard();
    undo();
    undo(); // not the opening card
    EXPECT_EQ(pile().topRank(), 1);
    draw();
    // The undone 8 is back in front of the 11 that was next in line.
    EXPECT_EQ(pile().activeCard(), drawn);
    EXPECT_EQ(draw(), 11);
}

TEST_F(PilesTest, ExtraCardsComeOneByOneAndAnApprovalNeverRunsOut) {
    begin({{5, 0}}, {1});
    game->onExtraCardsUsed.raise(5, nullptr);
    game->pass(0.25f);
    // The cards are still arriving: 3 of the 5 after a quarter of a second.
    EXPECT_EQ(deck().pileSize(), 3);
    game->settle();
    for (const int left : {4, 3, 2, 1, 0, 0}) {
        deck().burnCard();
        EXPECT_EQ(deck().pileSize(), left);
    }

    // With the last argument true, the count stays at 1 however often a card is drawn.
    deck().init(1, {}, true);
    draw();
    draw();
    EXPECT_EQ(deck().pileSize(), 1);
    EXPECT_EQ(game->told, "draw draw ");
}

} // namespace
