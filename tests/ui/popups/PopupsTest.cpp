/*
 * Checks how long small pop-ups live, what they show meanwhile, and that their callbacks come once
 * and not early. The callbacks come from counting(), which raises the fixture's calls, and
 * expectLife() compares that count with the pop-up's end.
 */
#include "tests/ui/rewards/RewardsTest.h"
#include "ui/popups/SharedBlockingText.h"
#include "ui/popups/SharedNotAllowedPopup.h"
#include "ui/popups/SharedPopupText.h"
#include "ui/popups/SharedQuickPopUp.h"
#include "ui/popups/SharedTextPlaceable.h"

using namespace engine;

class PopupsTest : public RewardsTest {
protected:
    // Looks 0.06 s before the expected end and 0.08 s after it: for 1.5 s, at 1.44 and 1.58. The
    // count is set back to zero, so calls can follow one another.
    void expectLife(const Ref<Component> &popup, double seconds) {
        play(seconds - 0.06);
        EXPECT_TRUE(popup);
        EXPECT_EQ(calls, 0);
        play(0.14);
        EXPECT_FALSE(popup);
        EXPECT_EQ(std::exchange(calls, 0), 1);
    }
    static constexpr auto red = SharedQuickPopUp::ColoredText::Red;
};

TEST_F(PopupsTest, EachGoesAfterItsTimeAndCallsBackOnce) {
    expectLife(SharedPopupText::Make("Without its table", counting()), 1.5);
    // Each of the three missing lengths gives a complaint. They are cleared here so that the last
    // check sees only later ones.
    EXPECT_EQ(std::exchange(complaints, {}).size(), 3u);
    table("animations", R"({"1": {"name": "popup_text_default_open_time", "length": 0.3},
        "2": {"name": "popup_text_default_display_time", "length": 1},
        "3": {"name": "popup_text_default_close_time", "length": 0.2}})");
    expectLife(SharedPopupText::Make("Round 2", counting()), 1.5);
    // A display time of 0 leaves opening and closing: 0.3 + 0.2 = 0.5.
    expectLife(SharedPopupText::Make("Round 2", counting(), 0), 0.5);
    expectLife(SharedNotAllowedPopup::Make({}, 2, counting()), 2.3);
    expectLife(SharedQuickPopUp::Make({}, 40, 1, 2, true, "", "", red, counting()), 1.4);

    // Of the two callbacks only one may run, and not before the panel is gone.
    const auto panel = SharedBlockingText::Make("Aim", counting(), counting());
    panel->show();
    play(0.2);
    panel->hide(); // it is never shown
    expectLife(panel, 0.5);
    EXPECT_TRUE(complaints.empty());
}

TEST_F(PopupsTest, ValueRisesInItsParentAndMayStay) {
    const auto parent = build(R"(<object name="card" scale="2"/>)");
    const auto popup = SharedQuickPopUp::Make({}, 40, 1, 2, false, "+1", "", red, counting(), parent);
    popup->updateDisplayValue("10", "1200", counting());
    EXPECT_EQ(words(parent), "10");
    play(3);
    EXPECT_EQ(words(parent), "1,200");
    // The rise of 40 is measured in the parent, whose scale of 2 makes it 80 in the world.
    EXPECT_FLOAT_EQ(popup->object().transform().worldPosition().y, 80);
    // One call is for the pop-up, the other for the updated value.
    EXPECT_EQ(calls, 2);
}

TEST_F(PopupsTest, IntenseWordGrowsAndReddens) {
    const auto word = SharedTextPlaceable::Make("Hit", {}, 25)->object().componentBelow<Text>();
    play(0.6);
    EXPECT_NEAR(word->object().transform().localScale().x, 2.81, 0.01);
    EXPECT_EQ(word->colour(), (Colour{1, 0, 0, 1}));
    play(0.4);
    EXPECT_FALSE(word);
}
