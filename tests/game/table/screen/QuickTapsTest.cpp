/*
 * Plays whole levels at a quick, random pace and fails when a tap on a fitting card is lost to
 * anything but a pause of the table. Each turn looks for a card that fits, notes what lies in
 * front of it, taps it and then asks whether the table has changed; without such a card it draws
 * or buys. With two thumbs each release comes one tap late, so presses overlap. All pauses come
 * from one generator with a fixed seed.
 */
#include "engine/input/HitTest.h"
#include "engine/input/Input.h"
#include "game/cards/DrawPile.h"
#include "game/cards/PlayCard.h"
#include "game/cards/PlayPile.h"
#include "game/table/PlayArea.h"
#include "tests/support/Driver.h"
#include "tests/support/Sight.h"
#include "tests/support/StagedGameTest.h"
#include "tutorial/guides/Tapigator.h"

#include <random>

using namespace engine;

namespace {

// A quick player, who taps the middle of a card that fits every 0.15 to 0.3 seconds, whatever else goes on.
class QuickTapsTest : public StagedGameTest {
protected:
    // Null means that no open card goes on the pile, upon which playRound turns to the deck.
    static std::shared_ptr<PlayCard> cardThatFits() {
        const auto table = game()->playArea();
        for (const auto &card : table->playCards())
            if (!card->hasClosedLock() && table->checkPlayable(*card) &&
                Rank::goesOn(card->rank(), game()->playPile()->topRank()))
                return card;
        return nullptr;
    }

    static glm::vec2 middleOf(const PlayCard &card) {
        const Transform &place = card.cardSceneObject()->transform();
        return place.toWorld({place.rect().centre(), 0});
    }

    // With two thumbs, the other one rests where it was until this one is down.
    void tap(glm::vec2 point) {
        // With two thumbs, a tap at A presses thumb 0 there. The next tap, at B, presses thumb 1
        // at B and then releases thumb 0 at A, where it rested. The very first release is of a
        // thumb that was not down.
        Input::pointerPressed(thumb, point);
        stage.driver().step(Driver::frameLength);
        if (hasTwoThumbs)
            thumb = 1 - thumb;
        Input::pointerReleased(thumb, hasTwoThumbs ? std::exchange(resting, point) : point);
        stage.driver().step(Driver::frameLength);
    }

    // Says what took the tap away: a pause of the table, or something that lies in front of the card.
    std::string tapCard(const std::shared_ptr<PlayCard> &card) {
        // Place and hit must be taken before the tap, as afterwards the card may be on its way or
        // the whole game gone.
        const glm::vec2 middle = middleOf(*card);
        const Ref<SceneObject> hit = HitTest::topmost(middle);
        const std::string taker = !game()->playArea()->takesTaps() ? "a pause" : hit ? sight::pathOf(*hit) : "nothing";
        const bool carriedHorse = card->carriesHorse();
        tap(middle);
        ++taps;
        // The tap that ends a game may leave no game to ask, which counts as played. A card that
        // gave up its horse stays on the table but was played too.
        const bool isPlayed = !game() || !game()->playArea()->holds(*card) || carriedHorse != card->carriesHorse();
        // This pause comes on top of the two frames that the tap itself took.
        stage.driver().step(std::uniform_real_distribution<double>(0.12, 0.27)(random));
        return isPlayed ? "" : taker;
    }

    void playRound() {
        // The game is looked up anew each time, since the last tap may have ended it.
        while (game() && game()->isRoundActive() && !game()->isDecided()) {
            const auto card = cardThatFits();
            if (!card)
                perform(game()->drawPile()->pileSize() ? "tap buttonDraw; wait 0.2" : "tap buttonBuyCards; wait 2");
            else if (const std::string taker = tapCard(card); !taker.empty() && taker != "a pause")
                ADD_FAILURE() << "a tap on a " << card->rank() << " was lost to " << taker;
        }
    }

    void playLevels(const std::vector<int> &levels) {
        for (const int level : levels) {
            // On that day the cards carry finds.
            perform("options --player regular --time 2027-03-01T12:00 --level " + std::to_string(level));
            for (int round = 0; round < (level == threeRounds ? 3 : 1); ++round) {
                // Each round has to be dealt before taps count, and playRound would return at once
                // if it began earlier.
                stage.driver().stepUntil([] { return game() && game()->isRoundActive(); }, 20);
                playRound();
            }
        }
    }

    static constexpr int threeRounds = 902, keys = 903, balloons = 904, horse = 905, longStreak = 916;
    std::mt19937 random{7};
    bool hasTwoThumbs = false;
    int thumb = 0;
    glm::vec2 resting{0};
    int taps = 0;
};

TEST_F(QuickTapsTest, NoneIsLostAtTheTable) {
    playLevels({threeRounds, keys, balloons, horse, longStreak});
    // Guards against a run that passes because it hardly tapped.
    EXPECT_GT(taps, 80);
}

// Also on a card on which the other thumb still rests.
TEST_F(QuickTapsTest, NoneIsLostToTheOtherThumb) {
    hasTwoThumbs = true;
    playLevels({keys, longStreak});
    EXPECT_GT(taps, 40);
}

TEST_F(QuickTapsTest, NoneIsLostInTheFirstLessonOnceItPointsAtACard) {
    perform("options --tutorials on --platform GooglePlay; tap buttonGuest; tap buttonAccept; follow 2");
    stage.driver().stepUntil(Vostrand::Tutorial::Tapigator::Tapigating, 5);
    // The lesson is played in the order 4, 5, 6, 7. Unlike in playRound, a tap lost to a pause
    // fails here as well.
    for (int rank = 4; rank <= 7; ++rank)
        EXPECT_EQ(tapCard(cardThatFits()), "") << rank;
    perform("follow 5; gone sharedTutorialDialog");
    playRound();
}

TEST_F(QuickTapsTest, TwoThumbsPlayInTheFirstLessonToo) {
    perform("options --tutorials on --platform GooglePlay; tap buttonGuest; tap buttonAccept; follow 2");
    stage.driver().stepUntil(Vostrand::Tutorial::Tapigator::Tapigating, 5);
    hasTwoThumbs = true;
    // A copy of the list, so that cards can still be found in it after they have left the table.
    const auto cards = game()->playArea()->playCards();
    for (int rank = 4; rank <= 7; ++rank)
        tap(middleOf(**std::ranges::find(cards, rank, &PlayCard::rank)));
    // One more tap, beside the cards, lifts the thumb that still rests on the 7.
    tap({0, 0});
    EXPECT_EQ(game()->playPile()->topRank(), 7);
}

} // namespace
