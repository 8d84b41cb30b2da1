#include "engine/device/Screen.h"
#include "engine/input/HitTest.h"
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
    static std::shared_ptr<PlayCard> cardThatFits() {
        const auto table = game()->playArea();
        for (const auto &card : table->playCards())
            if (!card->hasClosedLock() && table->checkPlayable(*card) &&
                Rank::goesOn(card->rank(), game()->playPile()->topRank()))
                return card;
        return nullptr;
    }

    // Says what took the tap away: a pause of the table, or something that lies in front of the card.
    std::string tapCard(const std::shared_ptr<PlayCard> &card) {
        const Transform &place = card->cardSceneObject()->transform();
        const glm::vec2 middle = place.toWorld({place.rect().centre(), 0});
        const Ref<SceneObject> hit = HitTest::topmost(middle);
        const std::string taker = !game()->playArea()->takesTaps() ? "a pause" : hit ? sight::pathOf(*hit) : "nothing";
        const bool carriedHorse = card->carriesHorse();
        stage.driver().tap({middle.x, float(Screen::size().y) - middle.y});
        ++taps;
        const bool isPlayed = !game() || !game()->playArea()->holds(*card) || carriedHorse != card->carriesHorse();
        stage.driver().step(std::uniform_real_distribution<double>(0.12, 0.27)(random));
        return isPlayed ? "" : taker;
    }

    void playRound() {
        while (game() && game()->isRoundActive() && !game()->isDecided()) {
            const auto card = cardThatFits();
            if (!card)
                perform("tap buttonDraw; wait 0.2");
            else if (const std::string taker = tapCard(card); !taker.empty() && taker != "a pause")
                ADD_FAILURE() << "a tap on a " << card->rank() << " was lost to " << taker;
        }
    }

    std::mt19937 random{7};
    int taps = 0;
};

TEST_F(QuickTapsTest, NoneIsLostAtTheTable) {
    const int threeRounds = 902, keys = 903, balloons = 904, horse = 905, longStreak = 916;
    for (const int level : {threeRounds, keys, balloons, horse, longStreak}) {
        // On that day the cards carry finds.
        perform("options --player regular --time 2027-03-01T12:00 --level " + std::to_string(level));
        for (int round = 0; round < (level == threeRounds ? 3 : 1); ++round) {
            stage.driver().stepUntil([] { return game() && game()->isRoundActive(); }, 20);
            playRound();
        }
    }
    EXPECT_GT(taps, 80);
}

TEST_F(QuickTapsTest, NoneIsLostInTheFirstLessonOnceItPointsAtACard) {
    perform("options --tutorials on --platform GooglePlay; tap buttonGuest; tap buttonAccept; follow 2");
    stage.driver().stepUntil(Vostrand::Tutorial::Tapigator::Tapigating, 5);
    for (int rank = 4; rank <= 7; ++rank)
        EXPECT_EQ(tapCard(cardThatFits()), "") << rank;
    perform("follow 5; gone sharedTutorialDialog");
    playRound();
}

} // namespace
