/*
 * Places an AchievementClaimer in a staged game and watches what it claims and announces. place()
 * attaches a listener that keeps the last announced number in ready, while claimed() counts over
 * the achievement rows, so a test can compare what was said with what was done. Time passes only
 * through perform(), hence the waits before the checks.
 */
#include "progression/achievements/AchievementClaimer.h"
#include "tests/support/Authored.h"

#include "engine/draw/CanvasGroup.h"
#include "engine/object/Scene.h"
#include "progression/achievements/SharedAchievementToast.h"
#include "tests/support/StagedGameTest.h"

using namespace engine;

namespace {

// This player has reached the achievements 1 to 6, which have no group, and 11, the first step of the wins.
class AchievementClaimerTest : public StagedGameTest {
protected:
    void SetUp() override { perform("options --player regular --template dev/gallery; wait 1"); }

    void place(const std::string &mode, const std::string &toast = "shared/sharedAchievementToast") {
        // An empty name leaves the attribute out altogether, so the claimer is built without a
        // toast template.
        const std::string field = toast.empty() ? "" : " _onClaimTemplate='" + toast + "'";
        makeAuthored("<object><AchievementClaimer _claimMode='" + mode + "'" + field + "/></object>", Game::Context())
            ->component<AchievementClaimer>()
            ->onClaimableCountChange.listen(nobody, [this](int count) { ready = count; });
    }
    int claimed() {
        int count = 0;
        for (const auto &achievement : TypeSelect::Select("achievements")->rows())
            count += held("achievements", std::to_string(achievement->id()), "claimed");
        return count;
    }

    int ready = 0;
};

TEST_F(AchievementClaimerTest, ClaimsOneAfterTheOtherAlsoAcrossAScene) {
    place("Automatic");
    perform("wait 1; expect sharedAchievementToast Winning Ways");
    EXPECT_EQ(claimed(), 1);
    // Seven can be claimed at the start, 1 to 6 and 11, so the first claim leaves six.
    EXPECT_EQ(ready, 6);
    perform("open dev/gallery");
    place("Automatic");
    perform("wait 15");
    EXPECT_EQ(claimed(), 7);
    EXPECT_EQ(ready, 0);
    EXPECT_EQ(held("currencies", "2"), 2500);
}

TEST_F(AchievementClaimerTest, GoesOnAfterARefusalAndLeavesTheRestToTheNextOne) {
    perform("network refusing");
    place("Automatic", "");
    perform("wait 3; network good; wait 6");
    EXPECT_EQ(claimed(), 0);
    // Six seconds of good network don't bring the first claimer to try again; all seven stay open
    // for the one placed next.
    EXPECT_EQ(ready, 7);
    place("Automatic", "");
    perform("wait 3");
    EXPECT_EQ(claimed(), 7);
}

TEST_F(AchievementClaimerTest, WatchesEqualStepsTogether) {
    // Sets the cell in the game's own copy of the player. claimed() still gives 0 at the end of
    // the test, so held() doesn't read that copy.
    const auto claim = [](int id) { (*Game::Me())["achievements"]->getOrCreate({id})->set("claimed", 1); };
    setCell("achievements", 12, "group_sequence", 1);
    for (const int id : {12, 13})
        setCell("achievements", id, "requires", "[]");
    place("Manual");
    perform("wait 1");
    EXPECT_EQ(ready, 8);
    EXPECT_EQ(AchievementClaimer::NextAchievementInGroup(1)->id(), 11);
    // With 12 moved to the first step, 11 and 12 are open together: 6 + 2 = 8. Claiming 12 leaves
    // 7. Claiming 11 takes one away but opens 13, so it stays at 7, and claiming 13 leaves the six
    // without a group.
    for (const auto &[id, left] : {std::pair{12, 7}, {11, 7}, {13, 6}}) {
        claim(id);
        EXPECT_EQ(ready, left) << id;
    }
    EXPECT_FALSE(AchievementClaimer::NextAchievementInGroup(1));
    EXPECT_FALSE(Scene::first<SharedAchievementToast>());
    EXPECT_EQ(claimed(), 0);

    SceneObject::remove(Scene::first<AchievementClaimer>());
    claim(1);            // in the frame in which the lobby goes
    perform("wait 0.1"); // without an error
}

TEST_F(AchievementClaimerTest, TheToastWaitsUntilNothingLiesOverTheLobby) {
    perform("options --player diligent --template contexts/contextMain; until buttonPlay; wait 2; tap buttonHamburger");
    (*Game::Me())["stats"]->getOrCreate({"games_finished"})->set("c", 200);
    perform("wait 6");
    EXPECT_FALSE(Scene::first<SharedAchievementToast>());
    perform(
        "open contexts/contextMain; until sharedAchievementToast/name; expect sharedAchievementToast Familiar Face");
    perform("wait 0.5; tap buttonHamburger; wait 0.3"); // it steps aside
    EXPECT_EQ(Scene::first<SharedAchievementToast>()->object().component<CanvasGroup>()->alpha(), 0);
    // It counts as toasted even though it is faded out at this moment.
    EXPECT_EQ(held("achievements", "22", "toasted"), 1);
}

} // namespace
