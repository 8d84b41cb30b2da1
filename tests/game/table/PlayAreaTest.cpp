/*
 * Plays small tables to check covering, undo, dealing, coins, fire gifts and the pocket power. A
 * test lays out cards and deck with begin, acts through tap, draw, undo and the game's events, and
 * then reads the table, the pile or the game's text log. Deals, flights and the end of a game take
 * time, so pass or settle must run before their results can be seen. An undo concerns the newest
 * move, which makes the order of calls part of what is tested.
 */
#include "data/markup/MarrowenMLNode.h"
#include "data/markup/tokens/MarrowenMLLeafCell.h"
#include "game/table/FireGifts.h"
#include "tests/game/RulesTest.h"

using engine::nobody;

namespace {

using PlayAreaTest = RulesTest;

// Gives each triple of row set, row key and amount a cell token of its own, in the order given.
// The tests read tokens by index, so that order counts.
MarrowenML::ML rewardOf(std::initializer_list<std::tuple<const char *, const char *, int>> amounts) {
    engine::ValueList tokens;
    for (const auto &[rowSet, key, amount] : amounts)
        tokens.add(engine::ValueMap{{"type", "cell"},
                                    {"rowSet", rowSet},
                                    {"rowKey", key},
                                    {"column", "amount"},
                                    {"operator", ">="},
                                    {"target", amount}});
    return MarrowenML::Make(tokens);
}

// The cases fit a card 180 wide and 252 high. Unturned cards still touch when exactly 180 apart;
// after a quarter turn the limit is (180 + 252) / 2 = 216, between 215 and 217. At 45 degrees the
// offset (170, 200) measures about 262 along the diagonal: the lower card reaches 153 of it, and a
// half width of 90 falls short where a half height of 126 does not. A card at the same height or
// below covers nothing.
TEST_F(PlayAreaTest, ACardCoversWhatItTouchesBelowIt) {
    const PlayCard lower(1, {0, 0, 1}, Suit::Clubs, 0, false, 0, false, 0);
    const std::tuple<glm::vec3, int, bool> cases[] = {
        {{180, 0, 2}, 0, true},   {{181, 0, 2}, 0, false},    {{180, 252, 2}, 0, true},
        {{0, 0, 1}, 0, false},    {{0, 0, 0}, 0, false},      {{215, 0, 2}, 90, true},
        {{217, 0, 2}, 90, false}, {{170, 200, 2}, 45, false}, {{170, 200, 2}, -45, true}};
    for (const auto &[place, angle, covers] : cases)
        EXPECT_EQ(PlayCard(1, place, Suit::Clubs, angle, false, 1, false, 0).covers(lower), covers)
            << place.x << " " << angle;
}

TEST_F(PlayAreaTest, UndoTurnsAnUncoveredCardBackUnlessAllWereRevealed) {
    begin({{2, 0, Trap::None, true}, {2, 0}}, {1});
    EXPECT_FALSE(tap(0));
    tap(1);
    EXPECT_TRUE(cards[0]->showsFace());
    undo();
    EXPECT_FALSE(cards[0]->showsFace());
    EXPECT_EQ(pile().checkPlayable(), cards[1]);

    // After a reveal the undo puts the covering card back as before, but the card below it stays
    // open without being playable.
    game->onRevealUsed.raise();
    game->settle();
    tap(1);
    undo();
    EXPECT_TRUE(cards[0]->showsFace() && !cards[0]->playable());
}

TEST_F(PlayAreaTest, ALargeRoundIsDealtFasterAndTakesNoTapsMeanwhile) {
    // The deal takes one gap for each card after the first: 4 * 0.15 = 0.6 seconds for five cards,
    // 19 * 0.1 = 1.9 for twenty. The checks lie 0.01 seconds before and after that moment.
    for (const auto &[count, seconds] : {std::pair{5u, 4 * 0.15f}, {20u, 19 * 0.1f}}) {
        begin({layoutOf({{{2, 0}}, Round(count, {3, 0})}), 1, {1}});
        tap(0);
        table().setPause(false); // as a stampede that ends late does
        game->pass(seconds - 0.01f);
        // A 3 fits on the 2 of the pile, so nothing but the running deal can refuse this tap.
        table().playCards().back()->cardTapped();
        EXPECT_FALSE(game->isRoundActive());
        EXPECT_EQ(pile().topRank(), 2);
        game->pass(0.02f);
        EXPECT_TRUE(game->isRoundActive());
        EXPECT_FALSE(game->moveHistory().canUndo());
    }
}

TEST_F(PlayAreaTest, ADrawTellsOfMissedCardsAndTheFireModeCardDelaysTheEnd) {
    // The deck starts with the card that opens the pile. A 2 fits on that 1, so drawing the 3
    // misses a card; the 3 and the last 1 then let both 2s be played.
    begin({{2, 0}, {2, 0}}, {1, 3, 1});
    int missed = 0;
    table().onCardMissed.listen(nobody, [&] { ++missed; });
    draw();
    EXPECT_EQ(missed, 1);

    // The waiting fire mode card holds back the end: the game is not yet cleared after 0.6
    // seconds, but it is after 0.8.
    game->fireModeCard = true;
    tap(1);
    draw();
    tap(0);
    game->pass(0.6f);
    EXPECT_FALSE(game->isCleared());
    undo(); // the empty table is final
    game->pass(0.2f);
    EXPECT_TRUE(game->isCleared());
    EXPECT_EQ(table().playCardCount(), 0);
}

TEST_F(PlayAreaTest, TheUndoButtonFollowsWhatCanBeUndone) {
    begin({{2, 0}, {6, 1}, {7, 2}, {12, 3}}, {1, 5});
    std::string button;
    // The words come when the button changes, not with each move, so a draw after a tap adds none.
    game->moveHistory().onSetUndoButton.listen(nobody, [&](bool on) { button += on ? "on " : "off "; });
    tap(0);
    draw();
    game->onExtraCardsUsed.raise(1, nullptr);
    tap(1);
    undo();
    undo();
    EXPECT_EQ(std::exchange(button, ""), "on off on ");
    EXPECT_EQ(pile().topRank(), 2);

    // A card from the panel cannot be undone. It turns the button off, the next tap turns it on,
    // the first undo turns it off again, and the second finds nothing to take back.
    game->playFromPanel(Rank::Wild);
    tap(2);
    undo();
    undo();
    EXPECT_EQ(std::exchange(button, ""), "off on off ");
    EXPECT_EQ(pile().topRank(), Rank::Wild);

    // The pocket power's cards are played from the table, but stay as they lie.
    tap(2);
    game->playFromPanel(5);
    table().startPocketReward(5);
    game->settle();
    button.clear();
    (*std::ranges::find(table().playCards(), "pocketBoostCard1", &PlayCard::name))->cardTapped();
    // This undo leaves the 6 of the pocket power on the pile and the button silent. Of the two
    // undos further down, the first takes back the draw and the second again does nothing.
    undo();
    EXPECT_EQ(button, "");
    draw();
    undo();
    undo();
    EXPECT_EQ(button, "on off ");
    EXPECT_EQ(pile().topRank(), 6);
}

TEST_F(PlayAreaTest, TheUndoButtonIsOffWhileAKeyFliesAndOnceTheTableIsCleared) {
    begin({{3, 0, Trap::Lock}, {2, 1, Trap::Key}}, {1});
    std::string button;
    game->moveHistory().onSetUndoButton.listen(nobody, [&](bool on) { button += on ? "on " : "off "; });
    tap(1);
    // The tap first counts as a move, then the flight of the key blocks its undo until it has
    // settled.
    EXPECT_EQ(std::exchange(button, ""), "on off ");
    game->settle();
    EXPECT_EQ(std::exchange(button, ""), "on ");
    game->fireModeCard = true;
    tap(0);
    EXPECT_EQ(button, "off ");
}

TEST_F(PlayAreaTest, CoinsAndChestGoToCleanCards) {
    for (int i = 0; i < 20; ++i) {
        begin({{2, 0}, {3, 0}, {4, 1, Trap::Horse}, {5, 2}}, {1});
        table().addCoins(30);
        // The split between these two cards is left open and just the sum is fixed, hence the
        // twenty rounds.
        EXPECT_EQ(cards[0]->coins() + cards[3]->coins(), 30);
        table().addChest();
        const auto chest = *std::ranges::find_if(cards, &PlayCard::hasChest);
        EXPECT_TRUE(chest->coins() == 0 && chest->trap() == Trap::None);
    }
    begin({{2, 0, Trap::Key}, {3, 0}, {4, 0}}, {1});
    table().addCoins(30);
    EXPECT_EQ(cards[2]->coins(), 30);
}

TEST_F(PlayAreaTest, AReplayedCardGivesAgainWhatIsPaidAgain) {
    begin({{2, 0}, {9, 1}}, {1});
    const auto reward = rewardOf({{"currencies", "2", 5}});
    cards[0]->addChest();
    cards[0]->addCoin(7);
    cards[0]->addReward(reward);
    cards[0]->addPowerupReward(reward, nullptr);
    cards[0]->setDoubleXPCard(nullptr);
    tap(0);
    // The first play tells of all five extras. After the undo the two rewards are not given a
    // second time, while the chest, the double and the coins are.
    EXPECT_EQ(std::exchange(game->told, ""), "chest gift reward double 7coins ");
    undo();
    EXPECT_EQ(table().getRandomPlayCards(false).size(), 2u);
    tap(0);
    EXPECT_EQ(game->told, "chest double 7coins ");
}

TEST_F(PlayAreaTest, FireGiftsAddUpToThePayout) {
    const auto payout = rewardOf({{"currencies", "2", 300}, {"currencies", "5", 12}, {"power_ups", "14", 2}});
    std::string kinds;
    std::map<std::string, double> sums;
    for (const auto &gift : splitIntoGifts(*payout, 4)) {
        const auto token = std::dynamic_pointer_cast<MarrowenMLLeafCell>(gift->tokens().at(0));
        kinds += token->rowKey() + " ";
        sums[token->rowKey()] += token->target();
    }
    // The power-up stays whole as one gift of 2 and comes first, while 300 is cut into four gifts
    // and 12 into three. The sums by key must give the payout again.
    EXPECT_EQ(kinds, "14 2 2 2 2 5 5 5 ");
    EXPECT_EQ(sums, (std::map<std::string, double>{{"14", 2}, {"2", 300}, {"5", 12}}));
    EXPECT_EQ(payout->tokens()[0]->target(), 300);
}

TEST_F(PlayAreaTest, GiftsWithoutACardWaitForTheNextRound) {
    begin({layoutOf({{{2, 0}}, {{3, 0}, {4, 1}, {5, 2}}}), 1, {1}});
    game->gifts = rewardOf({{"currencies", "2", 3}});
    table().distributeFireRewards();
    // The table refuses taps from the handing out of gifts until the end of the stampede is
    // reported.
    EXPECT_FALSE(tap(0));
    table().stampedeAnimationOver();
    EXPECT_TRUE(game->playSensibly());
    EXPECT_EQ(game->told, "gift gift gift ");
}

TEST_F(PlayAreaTest, TheLastCardsTakeAllGifts) {
    const auto coinsOnTable = [&] {
        double coins = 0;
        for (const auto &card : table().playCards())
            if (card->playReward())
                coins += card->playReward()->tokens().at(0)->target();
        return coins;
    };
    begin({layoutOf({{{2, 0}}, {{3, 0}, {4, 1}}}), 1, {1}});
    game->gifts = rewardOf({{"currencies", "2", 7}});
    table().distributeFireRewards();
    // The one card of the first round takes 1 of the 7. No round follows the second, so its two
    // cards must carry the other 6 between them.
    EXPECT_EQ(coinsOnTable(), 1);
    table().stampedeAnimationOver();
    EXPECT_TRUE(tap(0));
    EXPECT_EQ(table().playCards().size(), 2u);
    EXPECT_EQ(coinsOnTable(), 6);
}

TEST_F(PlayAreaTest, ThePocketPowerDealsARunOnTop) {
    // A 9 is followed by 8, 9, 8, 9 and a 2 by 3, 2, 3, 2, with ids from 10000 to 10003.
    for (const auto &[rank, neighbour] : {std::pair{9, 8}, {2, 3}}) {
        begin({{5, 0}}, {1});
        table().startPocketReward(rank);
        EXPECT_FALSE(table().takesTaps());
        game->settle();
        EXPECT_FALSE(cards[0]->playable());
        // The list is read again to include the new cards. The old card keeps index 0 and becomes
        // playable once all four above it are gone.
        cards = table().playCards();
        for (std::size_t i = 1; i <= 4; ++i)
            EXPECT_EQ(std::pair(cards[i]->id(), cards[i]->rank()), std::pair(9999 + int(i), i % 2 ? neighbour : rank));
        game->playFromPanel(rank);
        EXPECT_TRUE(tap(1) && tap(2) && tap(3) && tap(4) && cards[0]->playable());
    }
}

} // namespace
