/*
 * Checks the dialog of received items and the cells that show single tokens: their layout and
 * texts, the flight of their icons, and what is paid or reported on landing. Objects come from
 * templates or small markup, play moves time on, and the results are read as words, numbers of
 * flying pictures or calls of a counting callback. The counter is shared within a test, so loops
 * reset it with std::exchange. The last test covers server answers that wait for the dialog to go.
 */
#include "data/markup/Expressions.h"
#include "engine/draw/Image.h"
#include "engine/ui/Button.h"
#include "game/scoring/ScoreManager.h"
#include "postgame/payouts/ChickletMLToken.h"
#include "postgame/payouts/ModalItemReceived.h"
#include "postgame/payouts/PayoutHold.h"
#include "postgame/report/RewardManager.h"
#include "server/commands/catalogue/ShopCommands.h"
#include "shop/currencies/SharedCurrencyDisplay.h"
#include "tests/ui/rewards/RewardsTest.h"
#include "ui/dialogs/ModalMessage.h"

using namespace engine;

class PayoutTest : public RewardsTest {
protected:
    // Shows the first token of the text alone. The returned reference turns false when the cell is
    // destroyed, which the test of its flight uses.
    static Ref<ChickletMLToken> cell(const std::string &tokenText) {
        const auto made = Template::load("chicklet/chickletPayoutItem")->make()->component<ChickletMLToken>();
        made->setToken(Helpers::FirstToken(ml(tokenText)));
        return made;
    }
    // Sets up the game context. It has to run before a manager is added to Game::Context(), as the
    // two tests with points and collection items do.
    void beginContext() {
        const auto game = build(R"(<object name="Game"><Game/></object>)")->component<Game>();
        game->setEnabled(false);
        game->beginWith("ui/progressBar");
        game->ready();
    }
    // A chicklet that has not popped up yet is scaled to 0, so any scale above that counts as
    // shown.
    static long popped(const Ref<ModalItemReceived> &modal) {
        return std::ranges::count_if(modal->payout()->chicklets(),
                                     [](const auto &one) { return one->transform().localScale().x > 0; });
    }
    // Searches the topmost layer and not the cell, because the pictures fly there.
    static long flying() {
        const auto pictures = CanvasManager::GetLayer(CanvasManager::Layer::TopMost)->componentsBelow<Image>(true);
        return std::ranges::count_if(pictures, [](const auto &one) { return one->object().name() == "flyingPiece"; });
    }
};

TEST_F(PayoutTest, LayoutAndPaceFollowTheNumberOfItemsAndAllFit) {
    // Each row holds the number of items, the expected state and how many have popped up after 1.3
    // seconds. The step from 9 to 10 items is where the grid takes over. The early numbers rise
    // from 1 to 3, so longer lists pop up at a faster pace.
    const std::tuple<int, const char *, int> cases[] = {{0, "StateSingle", 0},
                                                        {1, "StateSingle", 1},
                                                        {9, "StateMultiple", 2},
                                                        {10, "StateGrid", 3},
                                                        {14, "StateGrid", 3}};
    for (const auto &[count, state, early] : cases) {
        const auto modal = ModalItemReceived::Make(kinds(count));
        play(1.3);
        EXPECT_EQ(modal->inWords(), state);
        EXPECT_EQ(popped(modal), early);
        const Transform &items = modal->payout()->object().transform();
        // The rect does not include the object's own scale, so it is multiplied in before the
        // comparison with the room. One unit is left for rounding.
        const glm::vec2 size = items.rect().size() * items.localScale().x;
        const Rect room = modal->stateObject()->transform().rect();
        EXPECT_TRUE(size.x <= room.width + 1 && size.y <= room.height + 1) << count;
        // Long enough for the whole list to pop up, so this claim is not the hurried one of the
        // next test.
        play(10);
        modal->onClose.listen(nobody, counting());
        modal->tapClaim();
        play(1.2);
        EXPECT_EQ(std::exchange(calls, 0), 1);
    }
    EXPECT_TRUE(complaints.empty());
}

TEST_F(PayoutTest, EarlyClaimHurriesTheRestAndASecondChangesNothing) {
    const auto modal = ModalItemReceived::Make(kinds(4));
    // Claimed before anything has popped up. The items must still show first and fly afterwards.
    modal->tapClaim();
    modal->tapClaim();
    play(1);
    EXPECT_EQ(popped(modal), 4);
    EXPECT_EQ(flying(), 0);
    play(0.46);
    // The four items send 1, 2, 3 and 4 pieces, 10 in all. A second claim that counted would send
    // more.
    EXPECT_EQ(flying(), 1 + 2 + 3 + 4);
    play(2);
    EXPECT_FALSE(modal);
    EXPECT_EQ(flying(), 0);
}

TEST_F(PayoutTest, EqualItemsAddUpAndHiddenOnesStayOut) {
    // 100 and 50 of the same row become one item of 150, and the token with display 2 is left out.
    const auto payout = ml(token("2", 100) + "," + token("2", 50) + "," + token("1", 5, R"(, "display": 2)"));
    // The second dialog is made from the same payout. If adding up changed the payout itself, the
    // sum would differ this time.
    for (int time = 0; time < 2; ++time)
        EXPECT_EQ(words(&ModalItemReceived::Make(payout)->payout()->object()), "150 Coin");
}

TEST_F(PayoutTest, CellFliesOnceWithTenIconsAtMost) {
    // Icons follow the amount up to 10: 250 gives 10, 3 gives 3, and 0.5 gives none because it is
    // less than a whole one.
    for (const auto &[amount, icons] : {std::pair(250.0, 10), {3.0, 3}, {0.5, 0}}) {
        const auto item = cell(token("2", amount));
        item->aToB(counting());
        item->aToB(counting());
        EXPECT_EQ(flying(), icons);
        // The second call starts no flight and calls back at once. The first calls back when its
        // flight ends, even when there are no icons, which makes 2.
        EXPECT_EQ(calls, 1);
        play(2.5);
        EXPECT_EQ(std::exchange(calls, 0), 2);
        // The cell removes itself after its flight.
        EXPECT_FALSE(item);
    }
}

TEST_F(PayoutTest, CellFindsTheRowOfEachKindOfToken) {
    table("collections", R"({"4": {"id": 4, "name": "Canyon"}})");
    table("club_collection_items", R"({"3": {"id": 3, "name": "Spur", "sprite": "icons/star"}})");
    // The part of the key before the bar names the row: "4|7" leads to Canyon and "3|88" to Spur.
    // The third token has no key at all and finds its row by the type in its data.
    EXPECT_EQ(words(&cell(token("4|7", 1, "", "collection_pieces"))->object()), "1 Canyon Piece C2");
    EXPECT_EQ(words(&cell(token("3|88", 2, "", "club_collection_items"))->object()), "2 Spur");
    EXPECT_EQ(words(&cell(R"({"type": "row", "rowSet": "power_ups", "target": 1, "data": {"type": 1}})")->object()),
              "1 Wild");
    cell(token("14", 1))->tapMe();
    EXPECT_EQ(words(&Scene::first<ModalMessage>()->object()), "Coin  Round.  Okay");
}

TEST_F(PayoutTest, PointsOnACardCountWhenTheyLandThoughTheCardHasGone) {
    beginContext();
    const auto score = Game::Context()->add<ScoreManager>();
    const auto card = build(R"(<object name="card"><object name="first"/>
        <object name="second"><ChickletMLTokenCardReward _spriteObj="#second"/></object></object>)");
    const auto reward = card->componentBelow<ChickletMLToken>();
    reward->setToken(Helpers::FirstToken(ml(token("5", 300))));
    reward->aToB(counting(), 1);
    play(1.2);
    // The 300 points fly as a single picture, unlike the payout cell above, which sends ten for
    // 250.
    EXPECT_EQ(flying(), 1);
    EXPECT_EQ(score->score(), 0);
    // Destroyed in mid-flight. The points and the callback must still arrive, so nothing that runs
    // on landing may need the card or its token.
    card->destroy();
    play(1.2);
    EXPECT_EQ(score->score(), 300);
    EXPECT_EQ(calls, 1);
}

TEST_F(PayoutTest, CollectionItemOnACardIsReportedWhenItLands) {
    apply(R"({"ins": [{"0": "ObjDef", "object": "user", "rowSets": {"collection_items": ["type"]}}]})");
    table("collection_items", R"({"6": {"id": 6, "collection_id": 2, "sprite": "icons/star"}})");
    beginContext();
    const auto rewards = Game::Context()->add<RewardManager>();
    const auto reward = Template::load("chicklet/chickletCardReward")->make()->component<ChickletMLToken>();
    reward->setToken(Helpers::FirstToken(ml(token("6", 1, "", "collection_items"))));
    // Without a callback the flight must work as well. The item is missing from the report at 0.5
    // seconds and there at 1.5.
    reward->aToB(nullptr, 0);
    play(0.5);
    EXPECT_TRUE(rewards->collectionPieces().empty());
    play(1);
    EXPECT_EQ(rewards->collectionPieces().size(), 1u);
}

TEST_F(PayoutTest, CardIconIsTiltedWithinItsOwnPlace) {
    table("power_ups", R"({"1": {"id": 1, "name": "Wild", "sprite": "icons/star", "icon_orientation": "Card"}})");
    for (const char *path : {"chicklet/chickletPayoutItem", "ui/rewardCell", "ui/priceTag"}) {
        const auto made = Template::load(path)->make();
        const Transform &icon = made->child("icon")->transform();
        // Copied before the token is set, so the picture is measured against the untouched place,
        // even if setToken should resize the icon.
        const glm::vec2 place = icon.rect().size();
        made->component<ChickletMLToken>()->setToken(Helpers::FirstToken(ml(token("1", 1, "", "power_ups"))));
        const Transform &picture = made->child("icon")->child("sprite")->transform();
        EXPECT_NEAR(picture.worldAngles().z, 45, 0.01) << path;
        EXPECT_NEAR(picture.rect().width, place.x * 0.8, 0.01) << path;
    }
}

TEST_F(PayoutTest, SaleCellTellsOfTapsAndOfAMissingSound) {
    const auto sale = build(R"(<object name="sale"><ChickletMLTokenSale amountLabel="#amount"/><TieInDispatcher/>
        <object name="amount"><Text/><TieInReceiver/><Button/></object></object>)");
    const auto item = sale->component<ChickletMLToken>();
    // Without a token this stays silent. The single complaint counted below comes from the second
    // playSound, when the token's row lacks the sound.
    item->playSound();
    item->setToken(Helpers::FirstToken(ml(token("2", 2500))));
    item->setCallback(counting());
    // The button lies on a child object, and its click must reach the callback set on the cell
    // above it.
    sale->componentBelow<Button>()->click.raise();
    EXPECT_EQ(words(sale), "2,500");
    EXPECT_EQ(calls, 1);
    item->playSound();
    ASSERT_EQ(complaints.size(), 1u);
    EXPECT_NE(complaints[0].find("Couldn't find atob_audio in currencies(2)."), std::string::npos);
}

TEST_F(PayoutTest, ListCellsShowTheFirstAmountOfTheirRow) {
    // Two kinds of list cell take the same dispatched payout: the first writes the amount as "x5",
    // the second lets its MLDisplay write "5". The 9 of the second token appears in neither.
    const auto list = build(R"(<object name="list">
        <object name="a"><ChickletMLTokenReward/><TieInDispatcher/><object name="amount"><Text/><TieInReceiver/></object></object>
        <object name="b"><ChickletRewardPlacements/><TieInDispatcher/>
            <object name="reward"><MLDisplay/><TieInReceiver _applyTo="MLDisplay"/></object></object></object>)");
    for (const auto &[tokens, text] : {std::pair(token("2", 5) + "," + token("1", 9), "x5 5"), {"", ""}}) {
        for (const char *name : {"a", "b"})
            list->child(name)->component<TieInDispatcher>()->dispatch(ValueMap{{"payout", "[" + tokens + "]"}});
        EXPECT_EQ(words(list), text);
    }
}

TEST_F(PayoutTest, AnswersAreHeldUntilTheDialogHasGoneInWhateverWay) {
    const auto purse = SharedCurrencyDisplay::Make(2);
    // One answer brings both the payout of 60 and the new amount of 100. The purse must stay at
    // 40, which is 100 less the 60, as long as the dialog is there.
    answer(R"({"code": 1, "payout": [)" + token("2", 60) + R"(], "ins": [{"0": "update", "data": {"amount": 100},
        "meta": {"object": "user", "object_id": "8", "row_set": "currencies", "key": "2"}}]})");
    ServerBase::BonusCode("HOWDY", PayoutHold::Answer(nullptr, false, note("paid")));
    play(3);
    EXPECT_EQ(takeNotes(), "paid=1 ");
    EXPECT_EQ(words(&purse->object()), "40");
    // Removed without a claim. The hold must end with the dialog itself, or later answers would
    // wait for ever.
    Scene::first<ModalItemReceived>()->object().destroy();
    play(1.2);
    EXPECT_EQ(words(&purse->object()), "100");

    answer(R"({"code": 0})");
    // With code 0 there is no dialog, although a payout was handed over, and so nothing may stay
    // paused.
    ServerBase::BonusCode("HOWDY", PayoutHold::Answer(kinds(1)));
    play(1);
    EXPECT_FALSE(Scene::first<ModalItemReceived>());
    EXPECT_FALSE(ServerRequest::ProcessResponsesPaused());

    // The display moves to a powerup and shows 0, not the 3 that stands in the token.
    purse->setMML(ml(token("1", 3, "", "power_ups")));
    play(1.2);
    EXPECT_EQ(words(&purse->object()), "0");
}
