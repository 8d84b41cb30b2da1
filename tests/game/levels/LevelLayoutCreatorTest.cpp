/*
 * Feeds layouts to a LevelLayoutCreator and looks at the cards it makes or at the problem it
 * reports. The order is init(), then setUpCards() for a round, then createLayout(), with ranks
 * left open in the layout dealt from the deck of the host.
 */
#include "tests/game/RulesTest.h"

namespace {

class LevelLayoutCreatorTest : public RulesTest {
protected:
    // Declared before layout, which is built on it.
    HeadlessGame host{{layoutOf({{{1, 0}}})}};
    LevelLayoutCreator layout{host};
};

TEST_F(LevelLayoutCreatorTest, ReadsCardsFromTheBottomUp) {
    ASSERT_EQ(layout.init(R"({"rounds": [[
        {"x": 12.5, "y": 13.5, "z": 5, "cardNum": 7, "face_down": 2, "suit": 3, "chest": 0, "trap": 6, "name": "top"},
        {"x": 12.49, "y": 0, "z": 2, "cardNum": 0, "face_down": 1, "suit": -1, "rot": 30, "trap": 5}]]})"),
              1);
    layout.setUpCards(0);
    const auto read = layout.createLayout(0);
    const PlayCard &low = *read[0], &top = *read[1];

    // The card with z 5 is listed first but comes out last, and its z becomes its place, 1.
    EXPECT_EQ(std::tuple(top.id(), top.zIndex(), top.rank(), top.name()), std::tuple(1, 1, 7, "top"));
    // Halves go to the even number: 12.5 to 12, but 13.5 to 14.
    EXPECT_EQ(top.position(), glm::vec2(12, 14));
    // A chest counts by its key alone, even with the value 0, while a face_down of 2 leaves the
    // card open.
    EXPECT_TRUE(top.hasChest() && !top.faceDown() && top.trap() == Trap::None &&
                top.cardInfo()->suit() == Suit::Spades);
    EXPECT_TRUE(!low.hasChest() && low.faceDown() && low.trap() == Trap::Horse && low.rotation() == 30);
    EXPECT_TRUE(low.rank() >= Rank::Ace && low.cardInfo()->suit() <= Suit::Spades);
    EXPECT_EQ(layout.highestZindex(), 2);
    EXPECT_EQ(layout.getCardCount(1), 0);
}

TEST_F(LevelLayoutCreatorTest, FixedRanksLeaveTheDeckBeforeOpenOnesAreDealt) {
    // 48 open cards and four fixed sevens: unless the sevens left the deck first, open cards could
    // be dealt more of them.
    Round round(48, {0, 0});
    round.insert(round.end(), 4, {7, 0});
    layout.init(layoutOf({round}));
    host.deck().initalizeRandomizedDeck(52);
    layout.setUpCards(0);
    const auto read = layout.createLayout(0);
    for (int rank = Rank::Ace; rank <= Rank::King; ++rank)
        EXPECT_EQ(std::ranges::count(read, rank, &PlayCard::rank), 4) << rank;

    // Whole decks of 52 are made, so 53 cards need 104.
    for (const auto &[count, size] : {std::pair{0, 0u}, {52, 52u}, {53, 104u}})
        EXPECT_EQ(host.deck().initalizeRandomizedDeck(count).size(), size);
}

TEST_F(LevelLayoutCreatorTest, ABrokenLayoutHasNoRoundsAndSaysWhy) {
    // One bad round spoils the whole layout: the last two begin with a good round, followed by an
    // empty one or by a rank above King.
    const std::string broken[] = {"",
                                  "{",
                                  "[1]",
                                  R"({"rounds": []})",
                                  R"({"rounds": [[{"x": 0, "y": 0, "z": 0, "cardNum": 1}]]})",
                                  layoutOf({{{1, 0}}, {}}),
                                  layoutOf({{{1, 0}}, {{14, 0}}})};
    for (const std::string &text : broken) {
        EXPECT_EQ(layout.init(text), 0) << text;
        EXPECT_NE(layout.problem(), "") << text;
    }
}

} // namespace
