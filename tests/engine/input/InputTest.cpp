/*
 * Plays taps, swipes, wheel turns and keys into Input and compares what comes out with text. Small
 * components on plates append the events they get to a shared story, and told() hands that story
 * over and empties it, so an expectation covers just what happened since the last call. A test can
 * also hang a function on a moment through plots, which tell() runs from inside the handler. Input
 * that is fed in takes effect when a frame runs; press(), move(), release() and tap() run it
 * themselves.
 */
#include "engine/draw/CanvasGroup.h"
#include "engine/draw/Mask.h"
#include "engine/input/KeyEvent.h"
#include "engine/object/Register.h"
#include "engine/object/Waiting.h"
#include "tests/engine/input/PlayerTest.h"

using namespace engine;

namespace {

// Shared by all witnesses and longer-lived than a test, so the fixture has to empty it.
std::string story;
std::map<std::string, std::function<void(PointerEvent &)>> plots; // what a witness does at a moment, by "name moment"

// The exchange leaves an empty story behind, so a call whose result is dropped serves to forget
// what came before.
std::string told() {
    return std::exchange(story, {});
}

// Tells what happens to it: "a down, a up, ".
class Teller : public Component {
protected:
    // Writes before it runs the plot, so the moment is in the story even when the plot destroys
    // this object or fails. The pointer's number is added only when it isn't 0: finger 0 gives "a
    // down, ", finger 1 "other down 1, ". The key for plots leaves the number out, so one plot
    // serves every finger.
    void tell(const char *moment, PointerEvent &event) {
        const std::string line = std::string(object().name()) + " " + moment;
        story += line + (event.pointer ? " " + std::to_string(event.pointer) : "") + ", ";
        if (const auto plot = plots.find(line); plot != plots.end())
            plot->second(event);
    }
};

class Tapped : public Teller, public IPointerDown, public IPointerUp, public IPointerClick {
    REGISTERED;

public:
    void pointerDown(PointerEvent &event) override { tell("down", event); }
    void pointerUp(PointerEvent &event) override { tell("up", event); }
    // A click that ends a drag gets a name of its own, so a plot for "a click" doesn't run for it.
    void pointerClick(PointerEvent &event) override { tell(event.dragged ? "click after drag" : "click", event); }
};
REGISTER(Tapped, Component) {}

class Dragged : public Teller, public IPotentialDrag, public IBeginDrag, public IDrag, public IEndDrag {
    REGISTERED;

public:
    void potentialDrag(PointerEvent &event) override { tell("may drag", event); }
    void beginDrag(PointerEvent &event) override { tell("begin", event); }
    void drag(PointerEvent &event) override { tell("drag", event); }
    void endDrag(PointerEvent &event) override { tell("end", event); }
};
REGISTER(Dragged, Component) {}

class Receiver : public Teller, public IDrop, public IScroll, public IPointerEnter, public IPointerExit {
    REGISTERED;

public:
    void drop(PointerEvent &event) override { tell("drop", event); }
    void scroll(PointerEvent &event) override { tell("scroll", event); }
    void pointerEnter(PointerEvent &event) override { tell("enter", event); }
    void pointerExit(PointerEvent &event) override { tell("exit", event); }
};
REGISTER(Receiver, Component) {}

class Keys : public Component, public IKeyListener {
    REGISTERED;

public:
    // Going down, a key that matches none of the four shortcuts leaves no trace, while keyUp()
    // writes down whatever key it gets.
    void keyDown(const KeyEvent &event) override {
        for (const char *shortcut : {"D", "Shift+D", "Control+Shift+D", "Left Ctrl"})
            if (event.is(shortcut))
                story += std::string(object().name()) + " " + shortcut + (event.repeated ? " again, " : ", ");
    }
    void keyUp(const KeyEvent &event) override { story += std::string(object().name()) + " no " + event.key + ", "; }
};
REGISTER(Keys, Component) {}

class InputTest : public PlayerTest {
protected:
    // Plots capture locals of the test that set them by reference, so they must be gone before the
    // next test feeds any input.
    InputTest() {
        story.clear();
        plots.clear();
    }

    // A button of 200 x 100 in a list of 600 x 600, and a place to drop things on its right.
    void makeList() {
        list = plate("list", canvas, {0, 0}, {600, 600});
        list->add<Dragged>();
        // The button is a child of the list and has no drag handler of its own, so a drag that
        // starts on it goes to the list.
        button = plate("button", list, {0, 0}, {200, 100});
        button->add<Tapped>();
        box = plate("box", canvas, {600, 0}, {200, 200});
        box->add<Receiver>();
    }

    // Names from front to back with a space between them, and an empty text when nothing is hit.
    static std::string under(glm::vec2 point) {
        std::string names;
        for (const Ref<SceneObject> &object : Input::under(point))
            names += (names.empty() ? "" : " ") + std::string(object->name());
        return names;
    }

    Ref<SceneObject> list, button, box;
};

constexpr glm::vec2 centre{960, 540};
// The middle of the box that makeList() puts 600 to the right: 960 + 600.
constexpr glm::vec2 onBox{1560, 540};

} // namespace

// --- What is hit ---

TEST_F(InputTest, TheFrontIsHitFirst) {
    // Order 1 puts this canvas above the fixture's, which has order 0, so its lid comes first
    // whatever the order of siblings below.
    const auto front = makeCanvas("front", 1);
    const auto a = plate("a", canvas, {0, 0}, {100, 100});
    const auto child = plate("child", a, {0, 0}, {50, 50});
    const auto b = plate("b", canvas, {0, 0}, {100, 100});
    plate("lid", front, {0, 0}, {10, 10});
    // Within a canvas a later sibling is in front of an earlier one, and a child in front of its
    // parent: b, then child, then a.
    EXPECT_EQ(under(centre), "lid b child a");
    b->toBack();
    EXPECT_EQ(under(centre), "lid child a b");
    // Asks one canvas alone, so the lid on the other isn't counted: child, a and b make 3.
    EXPECT_EQ(Input::under(centre, *canvas->component<Canvas>()).size(), 3u);
    front->setActive(false);
    // A plate that takes no taps drops out of the hits, but one that is merely transparent stays
    // in.
    child->component<Plate>()->setTakesTaps(false);
    a->component<Plate>()->setColour(transparent);
    EXPECT_EQ(under(centre), "a b");
    a->component<Plate>()->setEnabled(false);
    EXPECT_EQ(under(centre), "b");
    plate("loose", nullptr, centre, {100, 100}); // on no canvas
    EXPECT_EQ(under(centre), "b");
}

// The card reaches 100 to each side and 50 up and down from its middle, and the points lie just
// inside or outside the shape it shows on the screen.
TEST_F(InputTest, TurnedElementsAreHitExactly) {
    struct Case {
        const char *what;
        glm::vec3 angles;
        glm::vec3 scale;
        glm::vec2 inside, outside; // from the middle; an inside of 0 0 and an outside of 0 0 means never hit
    };
    // Turned by 45 degrees, the point 69 69 lies 69 x 1.414 = 97.6 along the card's length, still
    // below 100, while 90 0 lies 63.6 across it, beyond 50. At 60 degrees the half width shrinks
    // to 100 x 0.5 = 50, hence 49 and 51. Half a turn about both x and y shows the front again, so
    // that card is hit, unlike one seen from the back. No depth at all, as with a scale of 1 1 0,
    // must not stop the hit.
    const Case cases[] = {
        {"upright", {0, 0, 0}, {1, 1, 1}, {99, 49}, {99, 51}},
        {"turned by 45 degrees", {0, 0, 45}, {1, 1, 1}, {69, 69}, {90, 0}},
        {"mirrored", {0, 0, 0}, {-1, 1, 1}, {-99, 49}, {101, 0}},
        {"flattened by a turn of a card", {0, 0, 0}, {1, 1, 0}, {99, 49}, {101, 0}},
        {"seen at an angle", {0, 60, 0}, {1, 1, 1}, {49, 0}, {51, 0}},
        {"seen from the back", {0, 180, 0}, {1, 1, 1}, {}, {}},
        {"its back turned back", {180, 180, 0}, {1, 1, 1}, {99, 49}, {101, 0}},
        {"on its edge", {0, 90, 0}, {1, 1, 1}, {}, {}},
        {"shrunk to nothing", {0, 0, 0}, {0, 0, 0}, {}, {}},
    };
    const auto card = plate("card", canvas, {0, 0}, {200, 100});
    for (const Case &turned : cases) {
        SCOPED_TRACE(turned.what);
        card->transform().setLocalAngles(turned.angles);
        card->transform().setLocalScale(turned.scale);
        // For the cards that can't be hit both points are the middle itself, and both checks
        // expect nothing.
        EXPECT_EQ(under(centre + turned.inside), turned.inside == glm::vec2(0) ? "" : "card");
        EXPECT_EQ(under(centre + turned.outside), "");
    }
}

TEST_F(InputTest, MasksClipAndGroupsLetThrough) {
    plate("behind", canvas, {0, 0}, {400, 400});
    // The window has no plate, so it is never in the list itself and only clips what is inside it.
    const auto window = place("window", canvas, {0, 0}, {100, 100});
    const auto mask = window->add<Mask>();
    plate("content", window, {0, 0}, {300, 300});
    window->transform().setAngle(45);
    // In the turned window this point lies 60 x 0.707 = 42.4 along both sides, within its half
    // size of 50.
    EXPECT_EQ(under(centre + glm::vec2(60, 0)), "content behind");
    // This one lies 48 x 1.414 = 67.9 along one side: beyond the mask's 50, but within the
    // content's 150. A mask that clipped by an upright box around the window would let it through,
    // as that box reaches 70.7.
    EXPECT_EQ(under(centre + glm::vec2(48, 48)), "behind");
    mask->setEnabled(false);
    EXPECT_EQ(under(centre + glm::vec2(48, 48)), "content behind");

    const auto group = window->add<CanvasGroup>();
    group->setInteractable(false);
    EXPECT_EQ(under(centre), "content behind"); // what is switched off still blocks
    // Now the content is gone from the hits, and what lies behind it is reached.
    group->setBlocksTaps(false);
    EXPECT_EQ(under(centre), "behind");
}

// --- Events ---

TEST_F(InputTest, EventsComeInOrder) {
    makeList();
    struct Case {
        const char *what;
        std::function<void()> act;
        const char *story;
    };
    // A move of 15 stays a tap and one of 20 becomes a drag. When the list takes over, the button
    // hears its up before the list begins, and no click. On a drop the box hears enter before the
    // drag begins, drop before the list's end, and exit last.
    const Case cases[] = {
        {"a tap", [&] { tap(centre); }, "button down, list may drag, button up, button click, "},
        {"a tap that shakes", [&] { swipe(centre, centre + glm::vec2(15, 0), 0.1); },
         "button down, list may drag, button up, button click, "},
        {"a tap between two frames",
         [&] {
             // Press and release both arrive before the frame, which still has to send the whole
             // tap and not just the last state.
             Input::pointerPressed(0, centre);
             Input::pointerReleased(0, centre);
             frame();
         },
         "button down, list may drag, button up, button click, "},
        {"a drag of the list takes the press from its button", [&] { swipe(centre, centre + glm::vec2(20, 0), 0.02); },
         "button down, list may drag, button up, list begin, list drag, list end, "},
        {"a drop", [&] { swipe(centre, onBox, 0.02); },
         "button down, list may drag, box enter, button up, list begin, list drag, box drop, list end, box exit, "},
        {"the system takes the finger away",
         [&] {
             press(centre);
             // Taking the finger away ends the press with an up but no click, and the release that
             // follows finds nothing to end.
             Input::pointerCanceled(0);
             frame();
             release(centre);
         },
         "button down, list may drag, button up, "},
        {"the wheel",
         [&] {
             move(onBox);
             // No frame runs between the wheel and the next move, so the box must get the scroll
             // before the pointer leaves it.
             Input::wheelTurned({0, 1});
             move({10, 10});
         },
         "box enter, box scroll, box exit, "},
    };
    for (const Case &one : cases) {
        SCOPED_TRACE(one.what);
        one.act();
        EXPECT_EQ(told(), one.story);
        // Keeps the cases apart in time, so that no tap counts as a quick successor of the one
        // before.
        play(1);
    }
}

TEST_F(InputTest, WhatHandlesItsOwnDragIsStillClicked) {
    makeList();
    // With a drag handler on the button itself the list hears nothing. The press isn't taken away,
    // and the finger is released after 40 of the button's 100, so a click follows, marked as
    // dragged and sent before the end.
    button->add<Dragged>();
    swipe(centre, centre + glm::vec2(40, 0), 0.02);
    EXPECT_EQ(told(), "button down, button may drag, button begin, button drag, button up, button click after drag, "
                      "button end, ");
}

TEST_F(InputTest, AClickNeedsPressAndReleaseOnOneElement) {
    const auto a = plate("a", canvas, {-200, 0}, {100, 100}), b = plate("b", canvas, {200, 0}, {100, 100});
    a->add<Tapped>();
    b->add<Tapped>();
    // Pressed on a and released over b: a hears its up, nobody gets a click, and b hears nothing
    // as it was never pressed.
    swipe(middleOf(a), middleOf(b), 0.1);
    EXPECT_EQ(told(), "a down, a up, ");
    // Clicks in quick succession are counted.
    int clicks = 0;
    plots["a click"] = [&](PointerEvent &event) { clicks = event.clicks; };
    tap(a);
    tap(a);
    EXPECT_EQ(clicks, 2);
    // A second's pause ends the series, so the next click counts as the first again.
    play(1);
    tap(a);
    EXPECT_EQ(clicks, 1);
}

TEST_F(InputTest, WhoTapsTwiceOnWhatClosesDoesNotTapOnWhatLiesBehind) {
    const auto shop = plate("shop", canvas, {0, 0}, {100, 100}), okay = plate("okay", canvas, {0, 0}, {100, 100});
    shop->add<Tapped>();
    okay->add<Tapped>();
    // The click only starts the leaving; okay stays for another second, as a window that fades out
    // would.
    plots["okay click"] = [&](PointerEvent &) { after(1, nobody, [&] { okay->destroy(); }); };
    tap(centre);
    play(1.1); // however long it takes to leave
    EXPECT_EQ(told(), "okay down, okay up, okay click, ");
    // Shop has been uncovered for about a tenth of a second, so both taps are still taken for okay
    // and reach nobody. After another 0.4 seconds shop is heard.
    tap(centre);
    tap(centre);
    EXPECT_EQ(told(), "");
    play(0.4);
    tap(centre);
    EXPECT_EQ(told(), "shop down, shop up, shop click, ");

    // So it is with what slides away, but who still meets it is heard.
    play(2);
    const auto handle = plate("handle", canvas, {0, 0}, {100, 100});
    handle->add<Tapped>();
    // Captured by reference, so a new value further down changes what the same plot does.
    float step = 400;
    plots["handle click"] = [&](PointerEvent &) { handle->transform().setAnchoredPosition({step, 0}); };
    tap(centre);
    play(0.2);
    // The handle has gone 400 to the right and the finger now meets shop, but only 0.2 seconds
    // later, so the tap is dropped.
    tap(centre);
    EXPECT_EQ(told(), "handle down, handle up, handle click, ");
    // It may also leave the finger first and vanish later, with all that still covered the rest.
    play(2);
    handle->transform().setAnchoredPosition({0, 0});
    // Covers shop even after the handle has slid away. At the second tap the handle left 0.7
    // seconds ago but shop has been open for just 0.2, and it is the latter that counts.
    const auto shade = plate("shade", canvas, {0, 0}, {1000, 1000});
    handle->toFront();
    const auto vanish = [&] {
        shade->destroy();
        handle->setActive(false);
    };
    tap(centre);
    after(0.5, nobody, vanish);
    play(0.7);
    tap(centre);
    EXPECT_EQ(told(), "handle down, handle up, handle click, ");
    handle->setActive(true);
    play(1);
    handle->transform().setAnchoredPosition({0, 0});
    step = 5;
    tap(centre - glm::vec2(48, 0));
    // The handle now reaches from -45 to 55 around the centre. The first point, -48, would miss
    // it, but -43 still meets it, so the second click is heard at once.
    tap(centre - glm::vec2(43, 0));
    EXPECT_EQ(told(), "handle down, handle up, handle click, handle down, handle up, handle click, ");

    // What has long been seen there counts, though the tapped thing is still about.
    play(2);
    handle->transform().setAnchoredPosition({0, 0});
    const auto group = handle->add<CanvasGroup>();
    // The handle stays in sight but lets taps through, so shop can be reached from this click on.
    plots["handle click"] = [&](PointerEvent &) { group->setBlocksTaps(false); };
    tap(centre);
    play(0.5);
    // Vanishes right before the tap. Shop has been within reach for half a second by then, so the
    // tap counts all the same.
    handle->destroy();
    told();
    tap(centre);
    EXPECT_EQ(told(), "shop down, shop up, shop click, ");
}

TEST_F(InputTest, ATapOnWhatLeavesBelowTheFingerWasStillMeantForIt) {
    makeList();
    const auto okay = plate("okay", canvas, {0, 0}, {100, 100});
    okay->add<Tapped>();
    press(centre);
    // Goes while the finger is still down. The release must not turn into a click on the button
    // that is now under it, and okay is no longer there to hear an up.
    okay->destroy();
    frame();
    release(centre);
    EXPECT_EQ(told(), "okay down, ");
    play(0.2);
    tap(centre);
    // The button below is still shielded from the tap, but the list is told of a possible drag, so
    // scrolling can start at once.
    EXPECT_EQ(told(), "list may drag, ");
}

// Its page or list may take the button away, and the next tap is meant for what came there.
TEST_F(InputTest, ASwipeThatBeginsOnAButtonIsNoTapOnIt) {
    makeList();
    const auto handlesDrags = plate("handles drags", canvas, {0, 0}, {100, 100});
    handlesDrags->add<Tapped>();
    handlesDrags->add<Dragged>();
    const auto plain = plate("plain", canvas, {0, 0}, {100, 100});
    plain->add<Tapped>();
    const auto next = plate("next", canvas, {0, 0}, {100, 100});
    next->add<Tapped>();
    // From front to back: each one is hidden after its swipe, which brings the next one under the
    // finger for the following round.
    for (const auto &swiped : {plain, handlesDrags, button}) {
        SCOPED_TRACE(swiped->name());
        next->setActive(false);
        // Ends 250 away, outside all three, which reach 50 or 100 from the centre.
        swipe(centre, centre + glm::vec2(250, 0), 0.02);
        swiped->setActive(false);
        next->setActive(true);
        told();
        // Comes right after the exchange with no pause. After a tap it would be dropped, but after
        // a swipe it has to be heard.
        tap(centre);
        EXPECT_EQ(told(), "next down, next up, next click, ");
        play(2);
    }
}

TEST_F(InputTest, FingersAreIndependent) {
    makeList();
    const auto other = plate("other", canvas, {-600, 0}, {200, 200});
    other->add<Tapped>();
    press(middleOf(other), 1);
    press(centre, 2);
    EXPECT_EQ(Input::touches().size(), 2u);
    // Finger 2 starts a drag while finger 1 rests, so the button loses its press to the list. The
    // other plate keeps its own press and gets its click.
    move(centre + glm::vec2(50, 0), 2);
    release(middleOf(other), 1);
    release(centre + glm::vec2(50, 0), 2);
    EXPECT_EQ(told(), "other down 1, button down 2, list may drag 2, button up 2, list begin 2, list drag 2, "
                      "other up 1, other click 1, list end 2, ");
}

TEST_F(InputTest, HandlersMayDestroyOrHideAnything) {
    for (const char *moment : {"button down", "button up", "button click", "list may drag", "list begin", "list drag",
                               "list end", "box enter", "box drop", "box exit"})
        for (const bool destroys : {true, false}) {
            SCOPED_TRACE(std::string(moment) + (destroys ? " destroys" : " hides"));
            makeList();
            // Runs in the middle of the event's delivery. The list takes its button along, so even
            // the object that is hearing the event may go.
            const auto end = [&](PointerEvent &) {
                for (const Ref<SceneObject> &object : {list, box})
                    if (destroys && object)
                        object->destroy();
                    else if (object)
                        object->setActive(false);
            };
            plots = {{moment, end}};
            // The tap reaches the moments from down to click, and the swipe below the rest, as
            // long as the list is still there.
            tap(centre);
            if (list && list->isActive())
                swipe(centre, onBox, 0.02);
            EXPECT_FALSE(list && list->isActive());
            // The chosen moment has to be the last one told: nothing that is gone or hidden hears
            // anything afterwards.
            EXPECT_TRUE(told().ends_with(std::string(moment) + ", "));
            for (const Ref<SceneObject> &object : {list, box})
                if (object)
                    object->destroy();
            // A tap soon after something has vanished below the finger would be dropped, so the
            // next round has to wait.
            play(2);
        }
    EXPECT_TRUE(complaints.empty());
}

TEST_F(InputTest, AFailingHandlerEndsAlone) {
    makeList();
    // Using an empty Ref makes the handler fail. That costs one complaint, and the click after it
    // is still sent.
    plots["button up"] = [](PointerEvent &) { Ref<SceneObject>()->destroy(); };
    tap(centre);
    EXPECT_EQ(told(), "button down, list may drag, button up, button click, ");
    EXPECT_EQ(complaints.size(), 1u);
}

TEST_F(InputTest, AnEventCanBeSentToOneObject) {
    makeList();
    PointerEvent event;
    // The result tells whether the object itself has such a handler; a parent's handler doesn't
    // count.
    EXPECT_TRUE(Input::send(*button, &IPointerDown::pointerDown, event));
    EXPECT_FALSE(Input::send(*button, &IDrag::drag, event)); // the list isn't asked
    EXPECT_EQ(told(), "button down, ");
}

// --- The raw state ---

TEST_F(InputTest, TouchesCanBePolled) {
    // Reads as finger, phase and whole units moved along x: "0Moved10 " is finger 0, moved by 10.
    const auto now = [&] {
        std::string text;
        for (const Touch &touch : Input::touches())
            text += std::to_string(touch.finger) + std::string(enumName(touch.phase)) +
                    std::to_string(int(touch.movement.x)) + " ";
        return text;
    };
    press({100, 100});
    EXPECT_EQ(now(), "0Began0 ");
    EXPECT_TRUE(Input::mouseButton());
    frame();
    EXPECT_EQ(now(), "0Stationary0 ");
    // Both moves fall into one frame and add up to 5 + 5 = 10. Finger 3 comes and goes within that
    // frame, yet shows as begun now and as ended in the next one, so whoever polls once a frame
    // can't miss it.
    Input::pointerMoved(0, {105, 100});
    Input::pointerPressed(3, {0, 0});
    Input::pointerReleased(3, {0, 0});
    Input::pointerMoved(0, {110, 100});
    frame();
    EXPECT_EQ(now(), "0Moved10 3Began0 ");
    release({110, 100});
    EXPECT_EQ(now(), "0Ended0 3Ended0 ");
    frame();
    EXPECT_EQ(now(), "");
    EXPECT_EQ(Input::mousePosition(), glm::vec2(110, 100));
}

TEST_F(InputTest, EveryListenerHearsEveryKey) {
    place("first", canvas, {0, 0}, {1, 1})->add<Keys>();
    place("second", canvas, {0, 0}, {1, 1})->add<Keys>();
    place("off", canvas, {0, 0}, {1, 1})->add<Keys>()->setEnabled(false);
    // Down and up in one frame are both reported, down to all listeners first, and the key doesn't
    // count as held afterwards.
    Input::keyPressed("D");
    Input::keyReleased("D");
    frame();
    EXPECT_EQ(told(), "first D, second D, first no D, second no D, ");
    EXPECT_TRUE(Input::wentDown("D") && Input::wentUp("D"));
    EXPECT_FALSE(Input::isKeyHeld("D"));

    canvas->child("second")->destroy();
    Input::keyPressed("Left Ctrl");
    Input::keyPressed("D"); // with a modifier that nobody named
    // The first D came with Control alone, which is none of the shortcuts, so it left no trace.
    // The second one, with no release between, is a repeat, and matches only the shortcut that
    // names both modifiers.
    Input::keyPressed("Right Shift");
    Input::keyPressed("D");
    frame();
    EXPECT_EQ(told(), "first Left Ctrl, first Control+Shift+D again, ");
    // D was never released, so it is still held, but it didn't go down in this frame.
    Input::keyReleased("Left Ctrl");
    Input::textTyped("Ho");
    Input::textTyped("wdy");
    frame();
    EXPECT_EQ(Input::typedText(), "Howdy");
    EXPECT_TRUE(Input::isKeyHeld("D"));
    EXPECT_FALSE(Input::wentDown("D"));
    // Typed text lasts for one frame, and the two pieces above were joined because they came in
    // the same one.
    frame();
    EXPECT_EQ(Input::typedText(), "");
}

TEST_F(InputTest, AShortcutWritesNothing) {
    Input::keyPressed("Right Ctrl");
    Input::keyPressed("C");
    // Comes while C is down with Ctrl, so it is dropped.
    Input::textTyped("с");
    // With C up again text is written, although Ctrl is still held.
    Input::keyReleased("C");
    Input::textTyped("に"); // a Japanese input method took Ctrl+M, and ends its word
    Input::keyPressed("Right Alt");
    Input::keyPressed("Q");
    // Ctrl and Alt are both down here and the text is kept, so Ctrl alone can't be the reason to
    // drop it.
    Input::textTyped("@"); // AltGr
    frame();
    EXPECT_EQ(Input::typedText(), "に@");
}

// Or "Send" would take the text before its last letters.
TEST_F(InputTest, APressOrReturnWaitsUntilWhatWasTypedBeforeItIsWritten) {
    const auto send = plate("send", canvas, {0, 0}, {100, 100});
    send->add<Tapped>();
    Input::textTyped("How");
    Input::keyPressed("D");
    // Return has to wait for the frame after "How", while D, pressed just before it, goes down
    // along with the text.
    Input::keyPressed("Return");
    Input::textTyped("dy");
    // Waits behind "dy" in the same way, which takes the tap to the third frame: "How" and D, then
    // Return and "dy", then the tap.
    Input::pointerPressed(0, centre);
    Input::pointerReleased(0, centre);
    frame();
    EXPECT_EQ(Input::typedText(), "How");
    EXPECT_TRUE(Input::wentDown("D"));
    EXPECT_FALSE(Input::wentDown("Return"));
    frame();
    EXPECT_EQ(Input::typedText(), "dy");
    EXPECT_TRUE(Input::wentDown("Return"));
    EXPECT_EQ(told(), "");
    frame();
    EXPECT_EQ(told(), "send down, send up, send click, ");
}
