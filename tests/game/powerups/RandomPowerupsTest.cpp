// Random games on the real table, with its panel, its `PowerupManager` and the server. The many games without a screen
// are those of RandomGamesTest.cpp.

#include "contract/Currency.h"
#include "data/markup/Expressions.h"
#include "data/markup/tokens/MarrowenMLLeafCell.h"
#include "engine/device/Screen.h"
#include "engine/object/Scene.h"
#include "engine/object/Waiting.h"
#include "game/cards/DrawPile.h"
#include "game/cards/PlayCard.h"
#include "game/table/MoveHistory.h"
#include "game/table/PlayArea.h"
#include "game/views/SharedCard.h"
#include "game/views/SharedPlayPile.h"
#include "postgame/report/RewardManager.h"
#include "shop/currencies/LocalCoinManager.h"
#include "tests/game/powerups/PowerupsTest.h"
#include "ui/canvas/ScreenPosition.h"

#include <set>

using namespace engine;

namespace {

// `auditStock` subtracts what is left from this number to learn how many were used.
constexpr int stockOfBar = 50;
constexpr std::array levelsWithTraps{7, 18, 26, 28, 33, 44, 50, 53, 57, 60};

// The parameter is the power-up that the bar grants most often.
class RandomPowerupsTest : public PowerupsTest, public testing::WithParamInterface<int> {
protected:
    void beginGame(int seed);
    void keepBooks();
    void actAtRandom();
    void auditCards();
    void auditViews();
    void auditStock();
    void auditPay();

    // Where it is now, whatever lies in front of it.
    void tapAt(const Ref<SceneObject> &object) {
        // An action whose target is missing or hidden does nothing, so callers needn't check
        // first.
        if (!object || !object->isShown())
            return;
        const glm::vec3 middle = ScreenPosition(object).position();
        // The position counts from the bottom, the tap from the top: on a screen 900 high, 200
        // becomes 700.
        stage.driver().tap(glm::vec2(middle.x, float(Screen::size().y) - middle.y));
    }

    // Counted by the test itself from the events of a game, to be held against what the game says
    // of itself.
    struct Books {
        // Cards are only added during a game, so one that has left both table and pile is noticed.
        std::set<PlayArea::Card> laidOut;
        int drawn = 0; // and not undone
        int deck = 0;  // all that the draw pile was given
        // Wild and pocket cards, which reach the pile without coming from the table or the deck.
        int fromPanel = 0;
        int shots = 0; // granted
        int ends = 0;
    } books;
    std::map<std::pair<std::string, std::string>, int> beforePay; // on the server, as the game ended
    std::set<int> used;                                           // in all games
};

void RandomPowerupsTest::beginGame(int seed) {
    // Seeds of successive games differ by 103, which moves the choice three places on in the list
    // of ten; ten games in a row thus visit every level once.
    const int level = levelsWithTraps[std::size_t(seed) % levelsWithTraps.size()];
    perform("options --template contexts/contextMain --player outOfPowerups --level " + std::to_string(level) +
            " --seed " + std::to_string(seed));
    perform("own currencies 1 20000; own currencies 2 5000; setting powerup_ready_count 2");
    setCell("levels", level, "face_down_stack", 6);
    setCell("power_ups", GetParam(), "draw_weight", 50);
    for (const auto &row : PowerupCatalogue::barRows())
        own(row->id(), stockOfBar);
    // The first use comes out of the stock, later ones have to be bought with gems, so both ways
    // are exercised.
    for (const int thenBought : {PowerupId::WildCard, PowerupId::Undo, PowerupId::ExtraCards})
        own(thenBought, 1);
    begin();
    // Without an event the EventHerd wouldn't be among the power-ups.
    manager()->setPowerupsForEvent(EventSync::Event::Make(Game::Context<EventSync>(), {{"id", 900}, {"phase", 1}}));
    keepBooks();
}

void RandomPowerupsTest::keepBooks() {
    // The first card of the pile has already left the draw pile, so it counts as drawn and is
    // added to the deck.
    books = {.laidOut = {}, .drawn = 1, .deck = game()->drawPile()->pileSize() + 1};
    game()->drawPile()->onDrawCard.listen(nobody, [this](const auto &) { ++books.drawn; });
    game()->moveHistory()->onDrawUndo.listen(nobody, [this] { --books.drawn; });
    game()->onPostGameBegin.listen(nobody, [this] {
        ++books.ends;
        // The snapshot is the base for `auditPay`, so it has to be taken before the rewards are
        // paid out.
        after(0.3f, nobody, [this] {
            beforePay.clear();
            for (const char *rowSet : {"currencies", "power_ups"})
                for (int row = 1; row < 20; ++row)
                    beforePay[{rowSet, std::to_string(row)}] = held(rowSet, std::to_string(row));
            // The server doesn't know yet what was spent.
            beforePay[{"currencies", "2"}] =
                shown(Currency::CoinsFound) - Game::Context<LocalCoinManager>()->coinCount();
        });
    });
    manager()->onWildUsed.listen(nobody, [this] { ++books.fromPanel, used.insert(PowerupId::WildCard); });
    // All ranks are noted under the first one, so a single pocket card of any rank counts as this
    // kind having had its turn.
    manager()->onPocketUsed.listen(nobody, [this](int) { ++books.fromPanel, used.insert(PowerupId::FirstPocketCard); });
    manager()->onUndoUsed.listen(nobody, [this] { used.insert(PowerupId::Undo); });
    // Bought cards join the draw pile, so the deck that `auditViews` expects grows with them.
    manager()->onExtraCardsUsed.listen(nobody, [this](int cards, const auto &) { books.deck += cards; });
    manager()->onExtraCardPurchased.listen(nobody, [this] { used.insert(PowerupId::ExtraCards); });
    manager()->onGunShotUsed.listen(nobody, [this](int shots) { books.shots += shots; });
}

void RandomPowerupsTest::actAtRandom() {
    Random &chance = stage.chance();
    const PlayArea::Cards cards = game()->playArea()->playCards();
    // Must come before the action, as a card that is played or shot by it is gone from the table
    // afterwards.
    books.laidOut.insert(cards.begin(), cards.end());
    const auto fitting = game()->playPile()->checkPlayable();
    const int roll = chance.whole(0, 100);
    // The limits share out the rolls: 15 parts wait, 20 tap any card, 15 one that fits, 15 draw or
    // buy, 8 undo, 3 play a wild card, 6 a pocket card, and the rest go to the bar. If no card
    // fits, rolls from 35 to 49 fall through to the draw pile.
    if (roll < 15 || cards.empty())
        stage.driver().step(0.1 * chance.whole(0, 8));
    else if (roll < 35)
        tapAt(chance.pick(cards)->cardSceneObject());
    else if (roll < 50 && fitting)
        tapAt(fitting->cardSceneObject());
    else if (roll < 65)
        tapAt(Scene::find(game()->drawPile()->pileSize() > 0 ? "buttonDraw" : "buttonBuyCards"));
    else if (roll < 73)
        tapAt(Scene::find("buttonUndo"));
    else if (roll < 76)
        tapAt(Scene::find("buttonWild"));
    else if (roll < 82)
        tapAt(chance.pick(panel()->pocketCards()));
    else
        tapAt(Scene::find("buttonPowerup"));
}

// A card lies on the table or on the pile, or was shot; all others on the pile came from the deck or the panel.
void RandomPowerupsTest::auditCards() {
    const auto &pile = game()->playPile()->cardStack();
    int fromTable = 0, shot = 0;
    for (const auto &card : books.laidOut) {
        const int onPile = int(std::ranges::count(pile, card->cardInfo()));
        const int onTable = int(std::ranges::count(game()->playArea()->playCards(), card)) + card->carriesHorse();
        // A card with this trap counts as two, itself and its horse. With the horse shot and the
        // card still lying there, 2 - 1 - 0 leaves one missing.
        const int missing = (card->trap() == Trap::Horse ? 2 : 1) - onTable - onPile;
        // Less than 0 would mean that a card is on the table and on the pile at once.
        ASSERT_GE(missing, 0);
        fromTable += onPile;
        shot += missing;
    }
    // Shots that are granted but still pending can't have removed a card yet, so they are taken
    // off first.
    ASSERT_LE(shot, books.shots - game()->playArea()->pendingShots());
    // For example, 6 cards from the table, 4 drawn and 1 from the panel make a pile of 11.
    ASSERT_EQ(std::ssize(pile), fromTable + books.drawn + books.fromPanel);
}

// Once all is at rest.
void RandomPowerupsTest::auditViews() {
    // Each card of the deck is either still to be drawn or counted in `drawn`; an undone draw
    // moves it back.
    EXPECT_EQ(game()->drawPile()->pileSize() + books.drawn, books.deck);
    const auto pile = Game::Context<SharedObjectManager>()->sharedPlayPile();
    EXPECT_EQ(pile->faceUpTransform()->component<SharedCard>()->num(), top());
    for (const auto &card : game()->playArea()->playCards()) {
        const auto view = card->cardSceneObject();
        ASSERT_TRUE(view && view->isShown());
        EXPECT_LT(glm::distance(glm::vec2(view->transform().localPosition()), card->position()), 1);
        EXPECT_EQ(view->componentBelow<SharedCard>()->num(), card->rank());
    }
}

void RandomPowerupsTest::auditStock() {
    for (const auto &row : *TypeSelect::Select("power_ups"))
        EXPECT_EQ(onServer(row->id()), PowerupCatalogue::owned(row->id())) << row->id();
    // 20000 is what `beginGame` handed out; all that is missing must appear in the game's own
    // count.
    EXPECT_EQ(held("currencies", "1"), 20000 - game()->gemsSpentThisGame());
    EXPECT_EQ(shown(1), held("currencies", "1"));
    int spent = 0;
    for (const auto &row : PowerupCatalogue::barRows()) {
        // `beginGame` fills the stock up again, so the difference holds the uses of this game
        // alone.
        spent += stockOfBar - onServer(row->id());
        if (onServer(row->id()) < stockOfBar)
            used.insert(row->id());
    }
    EXPECT_EQ(spent, manager()->powerUpsUsed());
}

// What the result names has been paid, besides points and puzzle pieces: those go on to the tournament and the puzzle.
void RandomPowerupsTest::auditPay() {
    perform("result; wait 1");
    const auto rewards = Game::Context<RewardManager>();
    std::map<std::pair<std::string, std::string>, int> named;
    // Both parts can name the same row, so the amounts are added up before they are compared.
    for (const auto &part : {rewards->powerupRewardML(), rewards->totalStampedeRewardsEarned()})
        for (const auto &token : Helpers::TokensOf(part))
            if (const auto cell = std::dynamic_pointer_cast<MarrowenMLLeafCell>(token))
                named[{cell->rowSet(), cell->rowKey()}] += int(cell->target());
    // Coins collected during the game are paid as well, though neither part above holds them.
    named[{"currencies", "2"}] += Game::Context<LocalCoinManager>()->coinCount();
    named.erase({"currencies", "5"});
    named.erase({"currencies", "7"});
    for (const auto &[row, amount] : named) {
        EXPECT_EQ(held(row.first, row.second) - beforePay[row], amount) << row.first << " " << row.second;
    }
}

// Plays until each kind has had its turn.
TEST_P(RandomPowerupsTest, EveryCardAndEveryPowerupIsAccountedFor) {
    const std::set<int> wanted{PowerupId::WildCard, PowerupId::FirstPocketCard, PowerupId::Undo, PowerupId::ExtraCards,
                               GetParam()};
    // Plays at least two games and goes on until `used` holds all wanted kinds. A failed ASSERT in
    // a helper leaves only that helper, so both loops ask `HasFailure` themselves.
    for (int number = 0; (number < 2 || !std::ranges::includes(used, wanted)) && !HasFailure(); ++number) {
        SCOPED_TRACE("game " + std::to_string(number));
        ASSERT_LT(number, 100) << "a power-up is never used";
        beginGame(103 * number + GetParam());
        // Stops with a card left, so that the game is still running for the two audits that
        // follow.
        for (int actions = 0; actions < 250 && game()->getRemainingCardCount() > 1 && !HasFailure(); ++actions) {
            actAtRandom();
            auditCards();
        }
        // The views have to come to rest first, as cards in flight are neither at their place nor
        // fully counted.
        perform("play 0; wait 4");
        auditViews();
        auditStock();
        perform("play all");
        EXPECT_EQ(books.ends, 1);
        auditPay();
        // Lets go of the cards of this game before the next one is set up; `keepBooks` would do so
        // only after that.
        books.laidOut.clear();
    }
}

INSTANTIATE_TEST_SUITE_P(Bar, RandomPowerupsTest,
                         testing::Values(PowerupId::Reveal, PowerupId::DoublePoints, PowerupId::Shot,
                                         PowerupId::DoubleShot, PowerupId::HandfulOfCards, PowerupId::RewardHerd,
                                         PowerupId::EventHerd));

} // namespace
