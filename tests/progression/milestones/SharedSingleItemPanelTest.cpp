// What the shipped events never ask of the panel. tests/stage/progression/ plays through those.
#include "data/rows/MarrowenRow.h"
#include "data/tables/TypeSelect.h"
#include "events/banners/EventLook.h"
#include "events/panels/ModalEvents.h"
#include "progression/milestones/RewardMilestones.h"
#include "tests/support/StagedGameTest.h"

using namespace engine;

namespace {

constexpr int hunt = 500; // its type of event, and its track

// Opens the panel of one event in the staged game, with the type's row changed for the case at
// hand, and reads what it shows.
class SharedSingleItemPanelTest : public StagedGameTest {
protected:
    void SetUp() override {
        perform("options --template contexts/contextMain --player regular --time 2027-03-03T15:00; until buttonPlay");
    }
    void open(const ValueMap &typeChanges = {}) {
        for (const auto &event : EventLook::KnownEvents())
            if (event->type()->id() == hunt) {
                // The changes have to lie over the type before the dialog is made, as the panel is
                // to show them from the start.
                event->type()->setOverrides(typeChanges);
                ModalEvents::Make(event->id());
            }
        perform("until singleItemPanel/collected; wait 2; look");
    }
};

TEST_F(SharedSingleItemPanelTest, AClubsEventLeadsToAClubOnceTheyAreOpen) {
    perform("own currencies 500 12");
    open({{"object", "alliance"}});
    // The player owns 12, but without a club none of them count for a clubs event.
    perform("expect singleItemPanel/collected 0; expect singleItemPanel aren't in a club");
    perform("expect singleItemPanel/play Join a club; tap singleItemPanel/play; gone modalEvents");

    // A required level of 99 keeps the clubs shut for this player, so the panel shows the lock in
    // place of the button.
    TypeSelect::Select("feature_unlocks", 13)->setOverrides({{"req_ml", R"([{"type": "cell", "rowSet": "users",
        "rowKey": "", "column": "level", "operator": ">=", "target": 99}])"}});
    open({{"object", "alliance"}});
    perform("until singleItemPanel/clubsLocked; gone singleItemPanel/play");
}

TEST_F(SharedSingleItemPanelTest, ClaimsOfAnEarlierRunDontCountAndATrackMayBeMissing) {
    perform("own currencies 500 3");
    const auto own = RewardMilestones::OwnRow(hunt);
    own->set("last_claim", 90);
    // One second before the start of this run, so the claim at 90 belongs to an earlier one. If it
    // counted, the 3 collected now could make nothing ready.
    own->set("last_claim_time", own->getInt("start_time") - 1);
    open();
    perform("until ladder/StateReady; tap modalEvents/close; gone modalEvents");

    open({{"reward_milestones", 9}});
    perform("expect singleItemPanel/collected 0; tap modalEvents/close; gone modalEvents");
}

TEST_F(SharedSingleItemPanelTest, ShowsAnEventThatBeginsThoughThePlayerCantJoinIt) {
    // Starts anew two minutes before midnight. The skip of four minutes carries the open dialog
    // past the beginning of the event.
    perform("options --template contexts/contextMain --player regular --time 2027-03-01T23:58; until buttonPlay");
    TypeSelect::Select("events", hunt)->setOverrides({{"object", "alliance"}});
    perform("tap eventBanner; browse modalEvents/next singleItemPanel; skip 4m; until joining/StateLoading");
    perform("until singleItemPanel/collected; expect singleItemPanel/play Join a club");
}

} // namespace
