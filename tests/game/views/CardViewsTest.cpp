/*
 * Checks that what the screen shows of cards, deck and pile agrees with the rules, also when taps,
 * undos or a new window size come in the middle of an animation. A test deals a fixed level, acts
 * through a script or directly on a view or its model, and lets frames pass before it looks. View
 * and model of a card share one name, so a test can change the state on one side and read the
 * picture on the other. References to views turn false once their object is gone, which is how the
 * end of a flight is noticed.
 */
#include "engine/device/Screen.h"
#include "engine/draw/Image.h"
#include "engine/input/HitTest.h"
#include "engine/object/Resources.h"
#include "engine/object/Scene.h"
#include "game/cards/DrawPile.h"
#include "game/cards/PlayCard.h"
#include "game/cards/PlayPile.h"
#include "game/powerups/PowerupManager.h"
#include "game/round/SharedObjectManager.h"
#include "game/table/MoveHistory.h"
#include "game/table/PlayArea.h"
#include "game/views/SharedCard.h"
#include "game/views/SharedDeckArea.h"
#include "game/views/SharedDrawCard.h"
#include "game/views/SharedPlayArea.h"
#include "game/views/SharedPlayCard.h"
#include "game/views/SharedPlayPile.h"
#include "postgame/report/ChestManager.h"
#include "tests/support/Sight.h"
#include "tests/support/StagedGameTest.h"

using namespace engine;

namespace {

constexpr int oneRound = 901, keysAndLock = 903, horse = 905, sixtyCards = 916, deadEnd = 917;

class CardViewsTest : public StagedGameTest {
protected:
    static SharedObjectManager &views() { return *Game::Context<SharedObjectManager>(); }
    static SharedDeckArea &deck() { return *views().sharedDeckArea(); }
    // Reads the rank from the card as drawn, so that it can be compared with the one the rules
    // hold.
    static int rankOnPile() { return views().sharedPlayPile()->faceUpTransform()->component<SharedCard>()->num(); }
    static Ref<SharedPlayCard> view(std::string_view name) { return Scene::find(name)->component<SharedPlayCard>(); }
    // The name must belong to a card still on the table, as the result of the search is used
    // unchecked.
    static PlayCard &model(std::string_view name) {
        return **std::ranges::find(game()->playArea()->playCards(), name, &PlayCard::name);
    }
    static bool shows(const Ref<SharedPlayCard> &card, std::string_view path) {
        return card->object().child(path)->isActive();
    }
    static std::size_t stacked() { return deck().object().child("StateCards")->componentsBelow<SharedCard>().size(); }
    static bool canDraw() { return sight::words(*Scene::find("buttonDraw")).empty(); }
    void wait(double seconds) { stage.driver().step(seconds); }
};

TEST_F(CardViewsTest, ACardInTheAirLandsOnThePileAlsoWhenTheWindowChanges) {
    deal(oneRound);
    const auto place = [](const Ref<SceneObject> &object) { return object->transform().worldPosition(); };
    for (const auto &[tapped, flying] : {std::pair("card2", "card2"), std::pair("buttonDraw", "sharedDrawCard")}) {
        Screen::setSize({1920, 1080});
        wait(0.5);
        perform(std::string("tap ") + tapped + "; wait 0.2");
        const auto card = Scene::find(flying);
        ASSERT_TRUE(card) << flying;
        // The new size comes while the card is under way and moves the pile it is heading for.
        Screen::setSize({1024, 768});
        glm::vec3 last{0};
        // A landed card is gone, so its place is noted in each frame and the last one compared
        // with the pile. The limit of 60 frames ends the loop for a card that never lands.
        for (int frames = 0; card && frames < 60; ++frames, wait(Driver::frameLength))
            last = place(card);
        EXPECT_LT(glm::distance(last, place(views().sharedPlayPile()->faceUpTransform())), 60) << flying;
    }
}

TEST_F(CardViewsTest, AFaceComesFromTheTables) {
    deal(oneRound);
    const auto card = SharedCard::Make(Suit::Hearts, 7, true);
    const auto image = [&](const char *name) {
        return card->object().child(std::string("StateFront/") + name)->component<Image>();
    };
    EXPECT_EQ(image("value")->sprite(), Resources::load<Sprite>("cards/rank7"));
    EXPECT_EQ(image("value")->colour(), Colour::parse("suitRed"));
    EXPECT_EQ(image("suit")->sprite(), Resources::load<Sprite>("cards/suitHearts"));

    card->updateCardValue(NumSuit(12, Suit::Clubs)); // a person, in colours of her own
    EXPECT_EQ(image("value")->sprite(), Resources::load<Sprite>("cards/queenBlack"));
    EXPECT_EQ(image("value")->colour(), white);
    EXPECT_EQ(image("corner")->sprite(), Resources::load<Sprite>("cards/rank12"));
    EXPECT_EQ(image("corner")->colour(), Colour::parse("suitBlack"));

    // These values are shown by one whole picture, with value, corner and suit hidden. The rank of
    // -1 follows directly on the pocket 7 and must show the same picture.
    for (const auto &[value, face] :
         {std::pair(NumSuit(0, Suit::Wild), "cards/cardWild"), std::pair(NumSuit(7, Suit::Pocket), "cards/cardPocket7"),
          std::pair(NumSuit(-1, Suit::Clubs), "cards/cardPocket7")}) {
        card->updateCardValue(value);
        EXPECT_EQ(card->cardFront()->sprite(), Resources::load<Sprite>(face));
        EXPECT_FALSE(image("value")->isActive() || image("corner")->isActive() || image("suit")->isActive());
    }

    setSetting("no_suits_on_cards", "1");
    // An ordinary card after the special ones must bring its value back, while the setting keeps
    // the suit hidden.
    card->updateCardValue(NumSuit(2, Suit::Clubs));
    EXPECT_TRUE(image("value")->isActive());
    EXPECT_FALSE(image("suit")->isActive());

    setSetting("size_of_large_rank", "(70, 90)");
    // The size is tested on a card made after the setting was changed.
    const auto sized = SharedCard::Make(Suit::Clubs, 3, true);
    EXPECT_EQ(sized->object().child("StateFront/value")->transform().rect().size(), glm::vec2(70, 90));
}

TEST_F(CardViewsTest, ACardEndsOnTheSideAskedForLastAndHidesItsMarksBehind) {
    deal(oneRound);
    const auto card = view("card5");
    model("card5").addCoin(10);
    model("card5").addChest();
    EXPECT_FALSE(shows(card, "container/chestMark"));
    // The second flip arrives while the first is still turning, and the side asked for last must
    // win.
    card->flip(true);
    wait(0.1);
    card->flip(false);
    wait(0.6);
    EXPECT_EQ(card->inWords(), "StateBack");
    perform("tap card2; wait 0.6; expect card5 StateCoinLarge");
    EXPECT_TRUE(shows(card, "container/chestMark"));
    EXPECT_EQ(card->object().child("container")->transform().localScale(), glm::vec3(1));
    // Ten coins gave the large coin; a call with 9 after it must change the picture to the small
    // one.
    model("card5").addCoin(9);
    perform("expect card5 StateCoinSmall");
}

TEST_F(CardViewsTest, ATapIsAnsweredAtOnceAlsoByACardOnItsEdge) {
    deal(oneRound);
    // The container tilts when a tap is refused, and it does so in the same frame as the tap.
    const Transform &refused = view("card4")->object().child("container")->transform();
    view("card4")->tapCard();
    EXPECT_NE(refused.angle(), 0);
    wait(0.3);
    // This tap falls into the shaking that the first one began. The angle is compared modulo 360,
    // so that a full turn also counts as upright.
    view("card4")->tapCard();
    wait(1.5);
    EXPECT_NEAR(std::remainder(refused.angle(), 360.0f), 0, 0.01);

    const float size = view("card2")->object().transform().worldScale().x;
    // The three taps follow each other without a frame between them, so each card must be playable
    // before the one above it has flown off.
    for (const char *name : {"card2", "card3", "card4"})
        view(name)->tapCard();
    EXPECT_GT(view("card2")->object().transform().worldScale().x, size);
    // A played card must no longer take taps, or it would catch those meant for the cards beneath.
    EXPECT_FALSE(sight::tapPoint(view("card2")->object()));
    wait(0.25);
    // By now card5 is turning over. Opposite corners of its object must stay more than 100 apart,
    // so that it can be hit even when its picture is seen from the edge.
    const auto corners = view("card5")->object().transform().worldCorners();
    EXPECT_GT(corners[2].x - corners[0].x, 100);
}

TEST_F(CardViewsTest, ThePileShowsItsTrueTopCardWhateverLandsLast) {
    deal(oneRound);
    wait(1);
    view("card2")->tapCard();
    // The draw starts while card2 is still flying, so two cards are on their way to the pile at
    // once, and the rules decide which is on top.
    deck().tapFaceDown();
    wait(1);
    const int top = game()->playPile()->topRank();
    EXPECT_EQ(rankOnPile(), top);

    deck().tapFaceDown();
    // The undo calls the drawn card back in mid-flight, and the pile must again show the rank from
    // before that draw.
    game()->moveHistory()->undoMove();
    wait(1);
    EXPECT_EQ(rankOnPile(), top);
}

TEST_F(CardViewsTest, RewardsArriveOnceAfterTheCardHasGone) {
    deal(oneRound);
    model("card2").addCoin(12);
    model("card2").addChest();
    int landed = 0, counted = 0, chests = 0;
    Game::Context<ChestManager>()->onChestAnimationComplete.listen(nobody, [&] { ++chests; });
    const auto card = view("card2");
    // The first callback tells that the card has landed, the second that its coins have been
    // counted.
    card->playPlayAnimation(
        glm::vec3(500, 100, 0), [&] { ++landed; }, [&] { ++counted; });
    wait(0.4);
    EXPECT_EQ(sight::find("flyingPiece", sight::isDrawn).size(), 12u);
    wait(0.2);
    EXPECT_FALSE(card);
    // After 0.6 seconds the card is gone and the chest done, but the 12 coins are still flying.
    // The later check shows that nothing is reported twice.
    EXPECT_EQ(std::tuple(landed, counted, chests), std::tuple(1, 0, 1));
    wait(2);
    EXPECT_EQ(std::tuple(landed, counted, chests), std::tuple(1, 1, 1));
}

TEST_F(CardViewsTest, ShotAndClearedCardsCallBackAlsoWhenTheyGoEarly) {
    deal(oneRound);
    int calls = 0;
    view("card2")->playShotAnimation([&] { ++calls; }, [&] { ++calls; });
    view("card3")->playClearAnimation([&] { ++calls; });
    view("card4")->playClearAnimation([&] { ++calls; });
    // The object goes before its animation has run, yet its callback must still come: two calls
    // from the shot and one from each cleared card make 4.
    view("card4")->object().destroy();
    wait(2.1);
    EXPECT_EQ(calls, 4);
    perform("gone card2 0.1; gone card3 0.1");
}

TEST_F(CardViewsTest, AKeySendsAFuseToEachLockAndReportsOnce) {
    // With no lock there is nothing to fly to, so both reports come within half a second. With
    // three, the same lock card is named three times and gets three fuses, and the second report
    // waits for them.
    for (const std::size_t locks : {0u, 3u}) {
        deal(keysAndLock);
        std::string told;
        view("card2")->playKeyAnimation(
            std::vector(locks, Scene::find("card4")), [&] { told += "play "; }, [&] { told += "fuse"; });
        wait(0.5);
        EXPECT_EQ(sight::find("fuse", sight::isDrawn).size(), locks);
        EXPECT_EQ(told, locks ? "play " : "play fuse");
        wait(1);
        EXPECT_EQ(told, "play fuse");
        EXPECT_TRUE(sight::find("fuse", sight::isDrawn).empty());
    }
}

TEST_F(CardViewsTest, AHorseThatIsCalledBackReturnsToItsCardAndCanLeapAgain) {
    deal(horse);
    const auto card = view("card2");
    const auto animal = card->doublePlayTransform();
    // After 0.5 seconds the undo meets the horse early in its leap, after 3 seconds long past it.
    // Both times it must be back below its card and visible.
    for (const double later : {0.5, 3.0}) {
        card->tapCard();
        wait(later);
        game()->moveHistory()->undoMove();
        wait(3);
        EXPECT_TRUE(animal->isBelow(card->object()) && sight::isDrawn(*animal));
    }
    // The first tap sends off the horse and leaves card2 on the table, the second plays the card
    // itself, and then the horse is gone for good.
    perform("tap card2; tap card3; tap card2; wait 3");
    EXPECT_FALSE(animal);
}

TEST_F(CardViewsTest, TheStackFollowsTheCountUpToNine) {
    deal(deadEnd);
    // The counts go down and up again, so cards must be both removed and added; 24 and 9 both show
    // nine. The stack changes at once, while the number may take up to a second.
    for (const auto &[count, shown] : {std::pair(24, 9u), {9, 9u}, {8, 8u}, {2, 2u}, {7, 7u}}) {
        game()->drawPile()->init(count);
        EXPECT_EQ(stacked(), shown);
        EXPECT_TRUE(
            stage.driver().stepUntil([&] { return stage.driver().shows("cardsLeft", std::to_string(count)); }, 1));
    }
}

TEST_F(CardViewsTest, TheDeckRestsForAllItsReasons) {
    deal(oneRound);
    perform("wait 1; tap buttonDraw");
    EXPECT_FALSE(canDraw());
    Game::Context<PowerupManager>()->playWild();
    wait(1);
    EXPECT_FALSE(canDraw());
    // A second reason to rest is added while the wild card still gives the first. Playing card2
    // ends the first, but the deck stays closed until the second is lifted too.
    deck().disableDrawButton();
    perform("tap card2; wait 1");
    EXPECT_FALSE(canDraw());
    deck().enableDrawButton();
    EXPECT_TRUE(canDraw());

    // A wild card counts before it has landed, and a card below it may land later.
    perform("tap card3");
    Game::Context<PowerupManager>()->playWild();
    // Looks at each frame, since a landing card might open the deck for just a moment.
    for (int frames = 0; frames < 60; ++frames, wait(Driver::frameLength))
        ASSERT_FALSE(canDraw()) << frames;
}

TEST_F(CardViewsTest, AnEmptyDeckOffersCardsOnlyDuringPlay) {
    deal(deadEnd);
    perform("play 9; wait 1; expect sharedDeckArea StateBuy");
    game()->moveHistory()->undoMove();
    perform("wait 1; expect cardsLeft 1");
    // Once the postgame has begun, burning the last card must leave a plainly empty deck instead
    // of the offer to buy.
    game()->onPostGameBegin.raise();
    game()->drawPile()->burnCard();
    EXPECT_EQ(deck().inWords(), "StateEmpty");
}

TEST_F(CardViewsTest, AHastyTapOnTheEmptyDeckBuysNothing) {
    deal(deadEnd);
    // The point is taken once and kept, like a finger that goes on tapping the same spot while the
    // deck beneath it changes.
    const auto deckPoint = Driver::tapPoint("buttonDraw");
    ASSERT_TRUE(deckPoint);
    const auto tapDeck = [&](float pause) {
        stage.driver().tap(*deckPoint);
        wait(pause);
        return game()->drawPile()->pileSize();
    };
    for (int left = game()->drawPile()->pileSize(); left > 0;)
        EXPECT_EQ(tapDeck(0.6f), --left);
    // This tap comes 0.6 seconds after the last card was drawn and must not buy. The next one, two
    // seconds later, does.
    EXPECT_EQ(tapDeck(2), 0);
    EXPECT_GT(tapDeck(1), 0);
}

TEST_F(CardViewsTest, EveryKindOfFlightLandsOnceOnItsTarget) {
    deal(oneRound);
    const auto from = Scene::find("card2"), to = views().sharedPlayPile()->faceUpTransform();
    // Runs through the kinds by number, so TossBack has to stay the last of them for a new kind to
    // be covered.
    for (int kind = 0; kind <= int(CardAnimation::TossBack); ++kind) {
        SCOPED_TRACE(kind);
        int landings = 0;
        const auto flying = SharedDrawCard::Make(9, from, to, CardAnimation(kind), [&](const NumSuit &card) {
            // Counts a landing just when the right card is handed over, so a wrong card fails the
            // test like a missing one.
            landings += card.cardNum() == 9 && card.suit() == Suit::Clubs;
        });
        const Transform &place = flying->object().transform();
        // Comparing a corner and not the centre also shows that the flight starts at the size and
        // angle of its source.
        EXPECT_LT(glm::distance(place.worldCorners()[0], from->transform().worldCorners()[0]), 1);
        wait(1);
        EXPECT_EQ(landings, 1);
        EXPECT_FALSE(flying);
    }
}

TEST_F(CardViewsTest, AllCardsLieBetweenTheBarsOnEveryScreenAndUseItsRoom) {
    deal(sixtyCards);
    for (const char *screen : {"size 1920x1080", "size 1440x1080", "size 1280x720", "size 3840x2160",
                               "size 2400x1080; notch 120 120 40 0"}) {
        SCOPED_TRACE(screen);
        perform(std::string(screen) + "; wait 0.5");
        const Rect safe = CanvasManager::SafeArea();
        const float unit = deck().object().transform().worldScale().y;
        // The bars take 270 units below and 140 above, scaled like the deck. On a safe area 1080
        // high with a unit of 1, the cards have from 270 to 940, which is 670.
        const Rect room{safe.x, safe.y + 270 * unit, safe.width, safe.height - (270 + 140) * unit};
        glm::vec2 low(1e9), high(0);
        for (const auto &card : game()->playArea()->playCards())
            for (const glm::vec2 corner : card->cardSceneObject()->transform().worldCorners()) {
                ASSERT_TRUE(room.contains(corner)) << card->name();
                low = glm::min(low, corner);
                high = glm::max(high, corner);
            }
        // The cards keep their proportions, so one direction limits their size; it is enough that
        // the larger share exceeds 0.9.
        const glm::vec2 used = (high - low) / room.size();
        EXPECT_GT(std::max(used.x, used.y), 0.9);
    }
}

TEST_F(CardViewsTest, FlyingCardsKeepTheirSizeOnEveryScreen) {
    const auto height = [](const SceneObject &card) {
        return card.transform().rect().height * card.transform().worldScale().y;
    };
    for (const std::string size : {"1280x720", "3840x2160"}) {
        SCOPED_TRACE(size);
        perform("options --level 901 --size " + size + "; play 0; wait 1");
        const auto played = view("card2");
        const float atRest = height(played->object());
        played->tapCard();
        // A tapped card grows by about a tenth at once, and this ratio has to be the same on the
        // small and the large screen.
        EXPECT_NEAR(height(played->object()) / atRest, 1.1, 0.1);

        perform("tap buttonDraw");
        const float onPile = height(*views().sharedPlayPile()->faceUpTransform());
        float onLanding = 0;
        // Keeps the height from the last frame before the drawn card disappears. If no card flew,
        // it stays 0 and the comparison fails.
        for (const auto drawn = Scene::first<SharedDrawCard>(); drawn; wait(Driver::frameLength))
            onLanding = height(drawn->object());
        EXPECT_NEAR(onLanding / onPile, 1, 0.1);
    }
}

} // namespace
