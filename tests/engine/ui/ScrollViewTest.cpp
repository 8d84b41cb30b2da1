#include "engine/ui/ScrollView.h"

#include "engine/object/Register.h"
#include "engine/ui/Button.h"
#include "tests/engine/input/PlayerTest.h"

using namespace engine;

namespace {

// Scrolls the list around it, and isn't clicked by a drag, as the game's own buttons do.
class ListButton : public Button, public IBeginDrag, public IDrag, public IEndDrag {
    REGISTERED;

public:
    void beginDrag(PointerEvent &event) override {
        _view = object().componentAbove<ScrollView>();
        _view->beginDrag(event);
    }
    void drag(PointerEvent &event) override { _view->drag(event); }
    void endDrag(PointerEvent &event) override { std::exchange(_view, nullptr)->endDrag(event); }
    void pointerClick(PointerEvent &event) override {
        if (!_view)
            Button::pointerClick(event);
    }

private:
    Ref<ScrollView> _view;
};
REGISTER(ListButton, Button) {}

class ScrollViewTest : public PlayerTest {
protected:
    // A list of 400 x 400 in the middle of the screen, with 2000 units of content that hangs on its upper edge.
    ScrollViewTest() { view = makeView("list", canvas, {0, 0}, {400, 400}, {400, 2000}, false); }

    Ref<ScrollView> makeView(const char *name, const Ref<SceneObject> &parent, glm::vec2 middle, glm::vec2 size,
                             glm::vec2 contentSize, bool horizontal) {
        const auto window = plate(name, parent, middle, size);
        const auto content = place("content", window, {0, 0}, contentSize);
        const glm::vec2 corner = horizontal ? glm::vec2(0, 0.5f) : glm::vec2(0.5f, 1);
        content->transform().setAnchors(corner, corner);
        content->transform().setPivot(corner);
        const auto made = window->add<ScrollView>();
        made->setContent(content);
        made->setHorizontal(horizontal);
        made->setVertical(!horizontal);
        frame();
        return made;
    }

    static float scrolled(const Ref<ScrollView> &view) {
        const glm::vec2 place = view->content()->transform().anchoredPosition();
        return view->horizontal() ? -place.x : place.y;
    }

    Ref<ScrollView> view;
};

constexpr glm::vec2 centre{960, 540};

} // namespace

TEST_F(ScrollViewTest, FollowsTheFingerAndGlidesOn) {
    const float threshold = 16;
    pull(centre, centre + glm::vec2(30, 116), 0.1);
    const float way = glm::length(glm::vec2(30, 116));
    EXPECT_NEAR(scrolled(view), 116 * (1 - threshold / way), 2);
    const float atRelease = scrolled(view);
    release(centre + glm::vec2(30, 116));
    play(3);
    EXPECT_GT(scrolled(view), atRelease + 300); // about half a second's way at 1000 units a second
    EXPECT_LT(scrolled(view), atRelease + 700);
    EXPECT_NEAR(view->position().y, 1 - scrolled(view) / 1600, 0.001);
}

TEST_F(ScrollViewTest, ARestingFingerThrowsNothing) {
    pull(centre, centre + glm::vec2(0, 150), 0.1);
    play(0.2);
    const float before = scrolled(view);
    release(centre + glm::vec2(0, 150));
    play(1);
    EXPECT_EQ(scrolled(view), before);
}

TEST_F(ScrollViewTest, SwingsBackFromItsEnds) {
    pull(centre, centre - glm::vec2(0, 200), 0.2);
    EXPECT_LT(scrolled(view), -50);  // it gives way
    EXPECT_GT(scrolled(view), -150); // but less than the finger moved
    release(centre - glm::vec2(0, 200));
    play(1);
    EXPECT_NEAR(scrolled(view), 0, 0.01);

    view->setPosition({0, 0});
    EXPECT_NEAR(scrolled(view), 1600, 0.01);
    float furthest = 0;
    swipe(centre, centre + glm::vec2(0, 150), 0.06);
    for (int i = 0; i < 100; ++i) {
        frame();
        furthest = std::max(furthest, scrolled(view));
    }
    EXPECT_GT(furthest, 1620);
    EXPECT_NEAR(scrolled(view), 1600, 0.01);
}

TEST_F(ScrollViewTest, AMoveByCodeEndsTheGlide) {
    swipe(centre, centre + glm::vec2(0, 150), 0.1);
    Transform &content = view->content()->transform();
    content.setAnchoredPosition({0, 700});
    play(1);
    EXPECT_EQ(scrolled(view), 700);
    swipe(centre, centre + glm::vec2(0, 150), 0.1);
    view->setInertia(false);
    const float before = scrolled(view);
    play(1);
    EXPECT_EQ(scrolled(view), before);
}

TEST_F(ScrollViewTest, ItsButtonsScrollAndAreTapped) {
    for (const bool handsOn : {false, true}) {
        SCOPED_TRACE(handsOn);
        int clicks = 0;
        const auto item = plate("item", view->content(), {0, 0}, {400, 2000});
        const Ref<Button> button = handsOn ? Ref<Button>(item->add<ListButton>()) : item->add<Button>();
        button->click.listen(nobody, [&] { ++clicks; });
        tap(centre);
        EXPECT_EQ(clicks, 1);
        swipe(centre, centre + glm::vec2(0, 150), 0.1);
        EXPECT_EQ(clicks, 1);
        EXPECT_GT(scrolled(view), 100);
        // The first touch only stops the list.
        tap(centre);
        EXPECT_EQ(clicks, 1);
        const float before = scrolled(view);
        play(0.5);
        EXPECT_EQ(scrolled(view), before);
        tap(centre);
        EXPECT_EQ(clicks, 2);
        // What it stops beyond an end swings back, and a tap that follows isn't meant for what comes there.
        view->setPosition({0, 1});
        swipe(centre, centre - glm::vec2(0, 400), 0.1);
        tap(centre);
        play(0.6);
        tap(centre);
        EXPECT_EQ(clicks, 2);
        play(0.4);
        tap(centre);
        EXPECT_EQ(clicks, 3);
        // It is sooner back from less far, as when a list has lost its last cell.
        Transform &content = view->content()->transform();
        content.setAnchoredPosition(content.anchoredPosition() - glm::vec2(0, 40));
        tap(centre);
        clicks = 0;
        play(0.6);
        tap(centre);
        EXPECT_EQ(clicks, 1);
        item->destroy();
        view->setPosition({0, 1});
        play(1);
    }
}

// No spring takes it back there.
TEST_F(ScrollViewTest, ContentThatStandsAsideOfAListIsTappedLikeAnyOther) {
    int clicks = 0;
    view->content()->transform().setAnchoredPosition({60, 0});
    plate("item", view->content(), {0, 0}, {400, 2000})->add<Button>()->click.listen(nobody, [&] { ++clicks; });
    play(1);
    tap(centre);
    tap(centre);
    EXPECT_EQ(clicks, 2);
}

TEST_F(ScrollViewTest, NestedViewsShareTheDirections) {
    const auto strip = makeView("strip", view->content(), {0, 800}, {400, 300}, {1500, 300}, true);
    const glm::vec2 onStrip = middleOf(&strip->object());
    swipe(onStrip, onStrip - glm::vec2(150, 20), 0.1);
    play(2);
    EXPECT_GT(scrolled(strip), 130);
    EXPECT_EQ(scrolled(view), 0);
    const float before = scrolled(strip);
    swipe(onStrip, onStrip + glm::vec2(20, 150), 0.1);
    play(2);
    EXPECT_GT(scrolled(view), 130);
    EXPECT_EQ(scrolled(strip), before);
}

TEST_F(ScrollViewTest, TheWheelMovesWhatCanFollow) {
    const auto strip = makeView("strip", canvas, {600, 0}, {400, 300}, {1500, 300}, true);
    int changes = 0;
    view->change.listen(nobody, [&] { ++changes; });
    move(centre);
    Input::wheelTurned({0, -2});
    frame();
    EXPECT_EQ(scrolled(view), 150);
    EXPECT_EQ(changes, 1);
    Input::wheelTurned({0, 5});
    frame();
    EXPECT_EQ(scrolled(view), 0); // no further than the end
    frame();
    EXPECT_EQ(changes, 2);
    move(centre + glm::vec2(600, 0));
    Input::wheelTurned({0, -2});
    frame();
    EXPECT_EQ(scrolled(strip), 150);
    // Two fingers that move sideways on a trackpad.
    Input::wheelTurned({2, -0.5f});
    frame();
    EXPECT_EQ(scrolled(strip), 300);
    move(centre);
    Input::wheelTurned({2, -0.5f});
    frame();
    EXPECT_EQ(scrolled(view), 0);
}

// A row of 100 comes above 300 in a window of 400: first it is out of sight, with empty room below.
TEST_F(ScrollViewTest, WhatComesAboveIsShownOnceNobodyCanBeAboutToTap) {
    Transform &content = view->content()->transform();
    int clicks = 0;
    plate("item", view->content(), {0, 0}, {400, 2000})->add<Button>()->click.listen(nobody, [&] { ++clicks; });
    const auto grow = [&](float height) {
        content.setSizeDelta({400, height});
        view->setPosition({0, 1});
        play(1);
        content.setSizeDelta({400, height + 100});
        view->keepPlace(100);
    };
    const auto expectStays = [&](double seconds) {
        play(seconds);
        EXPECT_NEAR(scrolled(view), 100, 0.01);
    };
    grow(300);
    expectStays(2.8);
    tap(centre);
    EXPECT_EQ(clicks, 1);
    expectStays(2.8);
    // A panel beside its middle takes the eyes off it too.
    const auto panel = plate("panel", canvas, {-150, 0}, {200, 400});
    expectStays(5);
    panel->destroy();
    expectStays(2.8);
    Loop::focus(false);
    expectStays(5);
    Loop::focus(true);
    expectStays(2.8);
    Loop::focus(false); // on a phone no frame passes while the player is away
    Loop::focus(true);
    expectStays(2.8);
    view->object().setActive(false);
    play(1);
    view->object().setActive(true);
    expectStays(2.8);

    play(0.4);
    EXPECT_LT(scrolled(view), 95);
    tap(centre);
    play(0.3);
    tap(centre);
    EXPECT_EQ(clicks, 1);
    play(1);
    EXPECT_NEAR(scrolled(view), 0, 0.01);
    tap(centre);
    EXPECT_EQ(clicks, 2);

    grow(400); // no room below
    expectStays(10);
}

TEST_F(ScrollViewTest, TwoFingersMoveItByTheirMean) {
    press(centre, 1);
    press(centre + glm::vec2(50, 0), 2);
    for (int i = 1; i <= 20; ++i) {
        Input::pointerMoved(1, centre + glm::vec2(0, 10 * i));
        Input::pointerMoved(2, centre + glm::vec2(50, 10 * i));
        frame();
    }
    EXPECT_NEAR(scrolled(view), 184, 10);
    release(centre + glm::vec2(0, 200), 1);
    const float before = scrolled(view);
    move(centre + glm::vec2(50, 230), 2);
    EXPECT_NEAR(scrolled(view), before + 30, 0.01);
}

TEST_F(ScrollViewTest, ABarShowsWhatIsSeen) {
    const auto track = place("track", canvas, {300, 0}, {20, 400});
    const auto bar = plate("bar", track, {0, 0}, {20, 0});
    set(view, "verticalBar", Ref<Object>(bar));
    view->setPosition({0, 0.5f});
    frame();
    EXPECT_NEAR(bar->transform().anchorMin().y, 0.4f, 0.001f);
    EXPECT_NEAR(bar->transform().anchorMax().y, 0.6f, 0.001f);
    swipe(middleOf(bar), middleOf(bar) + glm::vec2(0, 80), 0.1);
    frame();
    EXPECT_NEAR(bar->transform().anchorMin().y, 0.56f, 0.001f)
        << "follows what goes beyond a tap's slip, without gliding";
    swipe(middleOf(bar), middleOf(bar) + glm::vec2(0, 400), 0.1);
    EXPECT_NEAR(view->position().y, 1, 0.001f);
    view->content()->transform().setSizeDelta({400, 300});
    frame();
    EXPECT_FALSE(bar->isShown());
}

TEST_F(ScrollViewTest, SurvivesBeingHiddenInADrag) {
    pull(centre, centre + glm::vec2(0, 100), 0.1);
    view->object().setActive(false);
    move(centre + glm::vec2(0, 200));
    view->object().setActive(true);
    release(centre + glm::vec2(0, 200));
    play(1);
    swipe(centre, centre + glm::vec2(0, 100), 0.1);
    EXPECT_GT(scrolled(view), 100);
    pull(centre, centre + glm::vec2(0, 100), 0.1);
    view->content()->destroy();
    move(centre);
    release(centre);
    play(0.1);
    EXPECT_TRUE(complaints.empty());
}

TEST_F(ScrollViewTest, IsLetGoWithTheFingerWhateverBecameOfWhatWasTouched) {
    const std::pair<const char *, std::function<void(SceneObject &)>> ends[] = {
        {"destroyed", [](SceneObject &row) { row.destroy(); }},
        {"hidden", [](SceneObject &row) { row.setActive(false); }},
        {"unfocused", [](SceneObject &) { Loop::focus(false); }},
    };
    for (const auto &[how, end] : ends) {
        SCOPED_TRACE(how);
        const auto strip = makeView("strip", view->content(), {0, 800}, {400, 300}, {1500, 300}, true);
        const glm::vec2 onStrip = middleOf(&strip->object());
        pull(onStrip, onStrip - glm::vec2(0, 150), 0.1);
        EXPECT_LT(scrolled(view), -50);
        end(strip->object());
        if (std::string_view(how) != "unfocused") // then nobody hears of it
            release(onStrip);
        play(1);
        EXPECT_NEAR(scrolled(view), 0, 0.5);
        if (strip)
            strip->object().destroy();
    }
}
