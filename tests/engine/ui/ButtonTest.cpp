#include "engine/ui/Button.h"

#include "engine/draw/CanvasGroup.h"
#include "engine/draw/Image.h"
#include "tests/engine/input/PlayerTest.h"

using namespace engine;

namespace {

class ButtonTest : public PlayerTest {
protected:
    ButtonTest() {
        panel = place("panel", canvas, {0, 0}, {600, 400});
        object = plate("button", panel, {0, 0}, {200, 100});
        button = object->add<Button>();
        button->click.listen(nobody, [this] { ++clicks; });
    }

    Ref<SceneObject> panel, object;
    Ref<Button> button;
    int clicks = 0;
};

} // namespace

TEST_F(ButtonTest, IsTapped) {
    tap(object);
    EXPECT_EQ(clicks, 1);
    tap({960, 700});
    EXPECT_EQ(clicks, 1);
    // Between two frames.
    Input::pointerPressed(0, {960, 540});
    Input::pointerReleased(0, {960, 540});
    frame();
    EXPECT_EQ(clicks, 2);
}

TEST_F(ButtonTest, BelongsToTheFirstFingerOnIt) {
    press({940, 540}, 0);
    tap({980, 540}, 1);
    EXPECT_NE(button->target()->tintedColour(), white); // still held
    press({980, 540}, 1);
    release({940, 540}, 0);
    release({980, 540}, 1);
    EXPECT_EQ(clicks, 1);
    tap({980, 540}, 1);
    EXPECT_EQ(clicks, 2);
}

TEST_F(ButtonTest, IsOffWithItselfOrAnyGroupAbove) {
    const auto group = panel->add<CanvasGroup>(), outer = canvas->add<CanvasGroup>();
    struct Case {
        bool own, group, outer;
        int clicks;
    };
    for (const Case &off :
         {Case{true, true, true, 1}, {false, true, true, 0}, {true, false, true, 0}, {true, true, false, 0}}) {
        clicks = 0;
        button->setInteractable(off.own);
        group->setInteractable(off.group);
        outer->setInteractable(off.outer);
        tap(object);
        button->submit();
        EXPECT_EQ(clicks, off.clicks * 2);
        EXPECT_EQ(button->target()->tintedColour() == white, off.clicks == 1);
    }
}

TEST_F(ButtonTest, ShowsThatItIsPressed) {
    const auto isPressed = [&] { return button->target()->tintedColour() != white; };
    press({960, 540});
    EXPECT_TRUE(isPressed());
    move({960, 800}); // off the button
    EXPECT_FALSE(isPressed());
    move({960, 560});
    EXPECT_TRUE(isPressed());
    button->resetLook();
    EXPECT_FALSE(isPressed());
    release({960, 560});
    EXPECT_EQ(clicks, 1);
    press({960, 540});
    object->setActive(false);
    object->setActive(true);
    EXPECT_FALSE(isPressed());
}

TEST_F(ButtonTest, ShowsThePicturesOfItsStates) {
    const Ref<Sprite> rest = new Sprite, off = new Sprite, other = new Sprite;
    const auto picture = place("picture", panel, {0, 0}, {10, 10});
    const auto image = picture->add<Image>();
    image->setSprite(rest);
    const auto pictured = picture->add<Button>();
    set(pictured, "disabledSprite", Ref<Object>(off));

    pictured->setInteractable(false);
    EXPECT_EQ(image->sprite(), off);
    EXPECT_EQ(image->tintedColour(), white);
    // A copy that is made meanwhile knows the button's own picture.
    const auto copy = SceneObject::copy(picture, panel);
    copy->component<Button>()->setInteractable(true);
    EXPECT_EQ(copy->component<Image>()->sprite(), rest);
    pictured->setInteractable(true);
    EXPECT_EQ(image->sprite(), rest);
    // So does one that got another picture meanwhile.
    pictured->setInteractable(false);
    image->setSprite(other);
    pictured->setInteractable(true);
    EXPECT_EQ(image->sprite(), other);
    for (const Ref<Sprite> &sprite : {rest, off, other})
        sprite->destroy();
}
