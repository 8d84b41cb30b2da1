/*
 * Binds the views of a reward track, its text, bar, list and mark, and checks what they show for a
 * given standing. The ladder has the rungs 10, 30, 50 and 100, and stand() moves the player along
 * it. The helpers bind the view anew on each call and let a second play before they read it, so
 * that tweens have come to rest.
 */
#include "engine/draw/Image.h"
#include "progression/milestones/RewardMilestoneProgressBar.h"
#include "progression/milestones/RewardMilestoneTray.h"
#include "tests/progression/milestones/TrackTest.h"
#include "ui/lists/MonoTray.h"

using namespace engine;

class TrackViewsTest : public TrackTest {
protected:
    TrackViewsTest() { targets({{10}, {30}, {50}, {100}}); }

    // In all seven modes.
    std::string texts(int track) {
        std::string all;
        for (int mode = 0; mode < 7; ++mode) {
            bind(R"(<Text text="?"/><PolishingTextTween/><RewardMilestonePolishingTextTween _text="#v"/>)");
            bound->component<RewardMilestoneView>()->process(
                ValueMap{{"_reward_milestone", track}, {"_display", mode}});
            play(1);
            // A view that hides itself is noted as "-", which keeps it apart from one that shows
            // an empty text.
            all += (bound->isShown() ? shown() : "-") + "|";
        }
        return all;
    }
    Ref<RewardMilestoneProgressBar> bar(const std::string &mode, int milestone = -1, int track = 1) {
        bind(
            R"(<Image/><PolishingImageFill _image="#v"/><RewardMilestoneProgressBar _fillBar="#v" _progressDisplay=")" +
            mode + "\"/>");
        bound->component<RewardMilestoneProgressBar>()->init(track, milestone, true);
        return bound->component<RewardMilestoneProgressBar>();
    }
    float filled(const Ref<RewardMilestoneProgressBar> &which) {
        play(1);
        return which->object().component<Image>()->fillAmount();
    }
};

TEST_F(TrackViewsTest, WritesTheProgressInEachMode) {
    stand(10, 37);
    // 37 lies between 30 and 50, so 7 of 20, or 35%, and 50 comes next. The last mode counts from
    // the claimed 10 towards 30 and may run over: 27 of 20.
    EXPECT_EQ(texts(1), "37 / 100|7 / 20|0%|35%|50|3|27/20|");
    stand(100, 120);
    EXPECT_EQ(texts(1), "120 / 0|-|0%|0%|0|∞|-|");
    EXPECT_EQ(texts(2), "0 / 0|-|0%|0%|0|∞|-|");
}

TEST_F(TrackViewsTest, FillsABarInEachMode) {
    stand(10, 35);
    // 35 of 100 is 0.35. From the last claim, 10, the way to 30 is more than done and the bar
    // stops at 1. From the rung below, 30, it is 5 of 20, or 0.25; milestone 2 is then full and
    // milestone 4 not yet begun.
    for (const auto &[mode, milestone, fill] : {std::tuple{"None", -1, 0.f},
                                                {"MilestonesProgress", -1, 0.35f},
                                                {"BasedOnLastClaim", -1, 1},
                                                {"BasedOnCurrentProgress", -1, 0.25f},
                                                {"BasedOnCurrentProgress", 2, 1},
                                                {"BasedOnCurrentProgress", 3, 0.25f},
                                                {"BasedOnCurrentProgress", 4, 0},
                                                {"MilestoneClaimed", 1, 1},
                                                {"MilestoneClaimed", 2, 0}}) {
        EXPECT_FLOAT_EQ(filled(bar(mode, milestone)), fill) << mode << milestone;
        EXPECT_EQ(filled(bar(mode, milestone, 2)), 0) << mode;
    }
}

TEST_F(TrackViewsTest, CatchesUpAfterTheLastPause) {
    const auto view = bar("MilestonesProgress");
    // Each pause() hands back its own function to resume. The bar stays at 0 until both have been
    // called and then shows 50 of 100.
    const auto first = view->pause(), second = view->pause();
    stand(0, 50);
    first();
    EXPECT_EQ(filled(view), 0);
    second();
    EXPECT_EQ(filled(view), 0.5f);
    stand(0, 75);
    EXPECT_EQ(filled(view), 0.75f);

    int calls = 0;
    // Fills the bar whatever the progress is; updateData() brings it back to 75 of 100.
    view->animateToFull([&] { ++calls; });
    EXPECT_EQ(filled(view), 1);
    EXPECT_EQ(calls, 1);
    view->updateData();
    EXPECT_EQ(filled(view), 0.75f);
}

TEST_F(TrackViewsTest, MovesAListOverTheLadder) {
    bind(R"(<MonoTray ChickletTemplateDefault="ui/rowCell"/><RewardMilestoneTray _tray="#v"/>)");
    const auto list = bound->component<RewardMilestoneTray>();
    const auto listed = [&] {
        std::string all;
        for (const auto &cell : bound->componentsBelow<TieInDispatcher>())
            all += cell->lastDataSource()->getString("target") + " ";
        return all;
    };
    list->process(ValueMap{{"_reward_milestone", 1}, {"_min_target", 10}, {"_max_target", 30}});
    EXPECT_EQ(listed(), "10 30 ");
    // Both ends are inclusive, and -1 leaves the upper end open.
    for (const auto &[from, to, cells] : {std::tuple{30, 50, "30 50 "}, {50, -1, "50 100 "}, {0, 30, "10 30 "}}) {
        list->updateTargets(from, to);
        EXPECT_EQ(listed(), cells);
    }
}

TEST_F(TrackViewsTest, PlacesAMarkAlongItsParent) {
    const auto root = build(R"(<object width="400"><object name="mark"><TieInDispatcher/><ChickletTieredProgressPrize/>
                               </object></object>)");
    const auto mark = root->child("mark");
    mark->component<TieInDispatcher>()->dispatch(
        ValueMap{{"maxRequired", 5000}, {"maxScore", 20000.0}, {"lastChicklet", 1}});
    // 5000 of 20000 is a quarter of the parent's width, 100 of 400. The position counts from the
    // middle, so 100 - 200 = -100.
    EXPECT_EQ(mark->transform().localPosition().x, -100);
}
