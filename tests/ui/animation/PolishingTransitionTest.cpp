/*
 * Drives a transition over a panel of three pieces and reads their scale, place and scrolling
 * after chosen stretches of time. show() builds the panel with automatic play off, so nothing
 * moves until a test asks for an enter or an exit. A shared counter tells how often the callbacks
 * came. The last test builds a tray instead and raises its add signal by hand.
 */
#include "ui/animation/PolishingTransition.h"

#include "engine/ui/ScrollView.h"
#include "tests/support/EngineTest.h"
#include "ui/lists/MonoTray.h"

using namespace engine;

class PolishingTransitionTest : public EngineTest {
protected:
    // The fields become attributes of the transition's own tag, which the raw text then closes.
    // Piece a has a working ScrollView, b one that is off from the start, and c none.
    void show(const std::string &fields) {
        panel = build("<object name='panel'><PolishingTransition autoPlay='false' " + fields + R"(/>
            <object name="a" x="-100"><ScrollView/></object>
            <object name="b"><ScrollView enabled="false"/></object>
            <object name="c" x="100"/></object>)");
        transition = panel->component<PolishingTransition>();
        frame();
    }
    float size(const char *name) const { return panel->child(name)->transform().localScale().y; }
    float x(const char *name) const { return panel->child(name)->transform().anchoredPosition().x; }

    Ref<SceneObject> panel;
    Ref<PolishingTransition> transition;
    int calls = 0;
    const std::function<void()> count = [this] { ++calls; };
};

TEST_F(PolishingTransitionTest, PiecesPopInTurnAndTheLastOneCallsBack) {
    show("");
    transition->playEnter(count, 0.1f);
    play(0.38);
    EXPECT_EQ(size("a"), 1);
    EXPECT_GT(size("b"), 0.5f);
    EXPECT_EQ(size("c"), 0);
    // The checks fall at 0.38, 0.64 and 0.66 seconds in all, so the callback has to come within
    // the last 0.02.
    play(0.26);
    EXPECT_EQ(calls, 0);
    play(0.02);
    EXPECT_EQ(calls, 1);
}

TEST_F(PolishingTransitionTest, AllAtOnceLeavesTogetherAndNeverTurnsOver) {
    show("exitVariant='All At Once'");
    transition->playExit(count);
    // Looks after each frame, as a size that dips below zero and comes back would not show at the
    // end.
    for (int i = 0; i < 13; ++i) {
        frame();
        EXPECT_GE(size("c"), 0);
    }
    EXPECT_EQ(size("c"), 0);
    EXPECT_EQ(calls, 1);
}

TEST_F(PolishingTransitionTest, EveryEnterUndoesEveryExitEvenHalfWay) {
    for (const std::string enter : {"PopIn", "SlideIn"})
        for (const std::string exit : {"PopOut", "SlideOut"})
            for (const double between : {0.1, 1.0}) {
                SCOPED_TRACE(exit + " " + enter);
                calls = 0;
                show("enterVariant='All At Once' enterTransition='" + enter + "' exitTransition='" + exit + "'");
                transition->playExit(count);
                // After 0.1 seconds the exit is cut short, after 1.0 it has ended. Both callbacks
                // are due either way, hence two calls.
                play(between);
                transition->playEnter(count);
                play(1);
                EXPECT_EQ(x("a"), -100);
                EXPECT_EQ(x("c"), 100);
                EXPECT_EQ(size("c"), 1);
                EXPECT_EQ(calls, 2);
            }
}

TEST_F(PolishingTransitionTest, ScrollingRestsBetweenExitAndEnter) {
    show("");
    transition->playExit();
    // The second exit finds the list already switched off and must not take that for its normal
    // state, or the enter would leave it off.
    transition->playExit();
    EXPECT_FALSE(panel->child("a")->component<ScrollView>()->isEnabled());
    transition->playEnter();
    EXPECT_TRUE(panel->child("a")->component<ScrollView>()->isEnabled());
    EXPECT_FALSE(panel->child("b")->component<ScrollView>()->isEnabled());
}

TEST_F(PolishingTransitionTest, CallsBackWithoutPiecesOrWithAWrongName) {
    show("");
    transition->playExit(count);
    transition->playByName("Explode", count, 0, "");
    for (const char *name : {"a", "b", "c"})
        panel->child(name)->destroy();
    frame();
    transition->playEnter(count, 0.2f);
    play(1);
    // One call each for the exit whose pieces were destroyed, the unknown name and the enter
    // without pieces.
    EXPECT_EQ(calls, 3);
    EXPECT_EQ(complaints.size(), 1u);
}

TEST_F(PolishingTransitionTest, CellsOfOneFrameEnterTogetherAndAreNotSeenBefore) {
    panel = build("<object><PolishingTransition targettingScenario='Chicklets'/><MonoTray/></object>");
    const auto add = [&] {
        const auto cell = SceneObject::make("cell", panel), content = SceneObject::make("content", cell);
        panel->component<MonoTray>()->OnAdd.raise(cell);
        return content;
    };
    const auto first = add(), second = add();
    // No frame has passed yet, so the content must be shrunk while the signal is being raised, or
    // it would flash up at full size.
    EXPECT_EQ(first->transform().localScale().y, 0);
    play(0.44);
    EXPECT_EQ(second->transform().localScale().y, 1);
    const auto pooled = add();
    // A cell taken out before its frame gets its full size back, while the first one, still in the
    // panel, is at zero again.
    pooled->parent()->setParent(nullptr);
    frame();
    EXPECT_EQ(pooled->transform().localScale().y, 1);
    EXPECT_EQ(first->transform().localScale().y, 0);
}
