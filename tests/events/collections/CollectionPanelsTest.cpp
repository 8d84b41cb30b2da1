/*
 * Plays the collection event and its neighbours on a staged game, from the lobby to the payout.
 * Each test enters at a fixed time, opens the events dialog for a collection or a made-up event,
 * and then drives it with scripted taps, waits and network states. Results are read both from what
 * the screen shows and from the player's rows through held(). The date matters, because it decides
 * whether the collection is still running.
 */
#include "core/time/ServerTime.h"
#include "engine/object/Scene.h"
#include "events/collections/ChickletCollectionItem.h"
#include "events/panels/ModalEvents.h"
#include "events/viewer/ChickletAssetViewer.h"
#include "events/viewer/ModalAssetViewer.h"
#include "tests/support/StagedGameTest.h"

using namespace engine;

namespace {

class CollectionPanelsTest : public StagedGameTest {
protected:
    void enter(const std::string &time) {
        perform("options --template contexts/contextMain --player regular --time " + time +
                "; until buttonPlay; wait 1");
    }
    // The ranch hand's gear, with enough for several turn-ins.
    void openCollection() {
        enter("2027-01-19T12:00");
        // Each of the five items gets 24 pieces, and a turn-in takes 6 hats, so the count of hats
        // goes from 24 to 18 after the first.
        for (int item = 201; item <= 205; ++item)
            perform("own collection_items " + std::to_string(item) + "|183201 24");
        ModalEvents::Make(183201);
        perform("wait 1");
    }
    void openMadeUpEvent(int theme) {
        const int now = ServerTime::Now();
        // The event must be known before the dialog is asked for it by id. It starts at this very
        // second and lasts 999 more.
        Game::Context<EventSync>()->add(
            {{"id", 900}, {"type", 3}, {"theme", theme}, {"phase", 1}, {"start_time", now}, {"end_time", now + 999}});
        ModalEvents::Make(900);
        perform("wait 1");
    }
};

TEST_F(CollectionPanelsTest, ARefusedTurnInCanBeTriedAgainAndItsItemsComeBackToTheirPlaces) {
    openCollection();
    // The reference is held across both turn-ins, so the same item object has to come back; a
    // rebuilt one would leave it dangling.
    const Transform &hat = Scene::first<ChickletCollectionItem>()->object().transform();
    const glm::vec3 place = hat.worldPosition();
    perform("network refusing; tap turnIn; until modalMessage/okay; expect modalMessage There was an issue. Sorry");
    // The refused try must have cost nothing: the count is still 24 when the button is tapped
    // again.
    perform("network good; tap modalMessage/okay; wait 1; expect Hat 24/6; tap turnIn; until modalItemReceived 15");
    perform("tap modalItemReceived/claim; gone modalItemReceived; expect Hat 18/6");
    EXPECT_LT(glm::distance(hat.worldPosition(), place), 1);
}

TEST_F(CollectionPanelsTest, ThePayoutIsShownOnceWheneverTheDialogCloses) {
    // The dialog is closed one second after the tap while the answer is late, then, in a second
    // round, two seconds after the tap.
    for (const char *lines : {"network late; tap turnIn; wait 1", "tap turnIn; wait 2"}) {
        openCollection();
        const int coins = held("currencies", "2");
        perform(lines);
        ModalEvents::CloseOpen();
        // The long wait gives a second payout dialog time to appear; exactly one may be open, and
        // the coins may grow by 250 only once.
        perform("until modalItemReceived; wait 12");
        EXPECT_EQ(MonoModal::OpenModals().size(), 1u);
        EXPECT_EQ(held("currencies", "2"), coins + 250);
    }
}

TEST_F(CollectionPanelsTest, NoSwipeTakesThePanelAwayWhileItsTurnInIsUnderWay) {
    openCollection();
    // The drag falls into the time before the late answer. The panel must still be there two
    // seconds later, with its count not yet lowered.
    perform("network late; tap turnIn; drag 70% 50% 30% 50% 0.3; wait 2; expect Hat 24/6; until modalItemReceived 15");
}

TEST_F(CollectionPanelsTest, WhatIsCompleteAtTheEndIsNotOfferedAndComesByLetter) {
    openCollection();
    const int coins = held("currencies", "2");
    // Six days lead from noon on 19 January to noon on 25 January, after the end. The restart then
    // shows that the completions are recorded while the coins stay as they were.
    perform(
        "until turnIn; skip 6d; gone turnIn; tap modalEvents/close; gone modalEvents; restart; until buttonPlay 30");
    EXPECT_EQ(held("currencies", "2"), coins);
    EXPECT_EQ(held("collections", "201", "completions"), 3);
}

// Three items lie on the level's three cards, which a fast player takes before the items have landed.
TEST_F(CollectionPanelsTest, EveryItemIsCreditedHoweverFastTheGameEnds) {
    // With no pause the remaining cards are played at once, with three seconds the items get time
    // to land; both must credit three.
    for (const std::string pause : {"0", "3"}) {
        perform("options --level 914 --player regular --time 2027-01-19T12:00; play 0; wait " + pause + "; play all");
        int found = 0;
        // Which items lie on the cards isn't fixed, so all five kinds are summed.
        for (int item = 201; item <= 205; ++item)
            found += held("collection_items", std::to_string(item) + "|183201");
        EXPECT_EQ(found, 3) << pause;
    }
}

TEST_F(CollectionPanelsTest, AGoalWithoutTiersStillShowsItsSum) {
    enter("2027-01-25T00:10");
    // Row 3 is the type that openMadeUpEvent() uses, so the cell has to change before the dialog
    // is built.
    setCell("events", 3, "reward_id", 999);
    openMadeUpEvent(4);
    EXPECT_EQ(stage.driver().tree("chickletGoalMark"), "");
    EXPECT_EQ(stage.driver().tree("score").find("…"), std::string::npos);
}

TEST_F(CollectionPanelsTest, TheClubsButtonLeadsToTheSearchOrSaysWhyNot) {
    enter("2027-01-19T12:00");
    openMadeUpEvent(5);
    perform("expect modalEvents Join a club; look");
    // The requirement changes while the dialog is open, so it has to be read at the tap. After the
    // refusal the same button must work again once the list of conditions is empty.
    perform(
        R"(setting alliance_join_req_ml [{"type":"cell","rowSet":"stats","rowKey":"wins","column":"c","operator":">=","target":"99"}])");
    perform("tap modalEvents/play; until modalMessage/okay; expect modalMessage Clubs open after 99 wins.");
    perform("tap modalMessage/okay; setting alliance_join_req_ml []; tap modalEvents/play; gone modalEvents");
}

TEST_F(CollectionPanelsTest, TheArtBrowserShowsThePicturesOfAnEntry) {
    enter("2027-01-19T12:00");
    const auto viewer = ModalAssetViewer::Make();
    const auto shown = [&] { return viewer->object().componentsBelow<ChickletAssetViewer>().size(); };
    perform("wait 1; look");
    viewer->typeTableDropdownChanged(2);
    perform("wait 1; expect entry Ranch Hand's Gear; look");
    EXPECT_EQ(shown(), 5u);
    // An index beyond the entries leaves no pictures. The count is taken without letting time
    // pass, so the old ones must be gone at once.
    viewer->typeRowDropdownChanged(99);
    EXPECT_EQ(shown(), 0u);
    viewer->typeTableDropdownChanged(3);
    EXPECT_EQ(shown(), 2u);
}

} // namespace
