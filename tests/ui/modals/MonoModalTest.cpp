/*
 * Takes dialogs through their whole life: opening by key or by data, pausing, the back key,
 * closing, retaining and restoring. Most tests get a dialog from window(), let the player step
 * simulated time so that animations and time limits run, and then look at the scene. A Ref turns
 * false once its object is destroyed, and that is how a closed dialog is told from one that is
 * only hidden.
 */
#include "core/config/Config.h"
#include "core/creation/Creation.h"
#include "data/tables/TypeSelect.h"
#include "engine/device/Screen.h"
#include "engine/value/Json.h"
#include "tests/support/GameTest.h"
#include "ui/binding/TieInDataSource.h"
#include "ui/input/EventMeditator.h"
#include "ui/input/InputManager.h"
#include "ui/input/ModalBlocker.h"
#include "ui/input/SharedBlocker.h"
#include "ui/modals/GiveWay.h"
#include "ui/modals/StackableModal.h"

using namespace engine;

class MonoModalTest : public GameTest {
protected:
    // Escape closes dialogs under this platform but not under AppleAppStore, so the tests of the
    // back key depend on this starting value.
    MonoModalTest() { Config::setDistributionPlatform(DistributionPlatform::GooglePlay); }

    // The component is put inside the window template and make() is called here, so callers get a
    // dialog that is already open. A subclass such as StackableModal may be passed too, as it is
    // looked up by its base. With closeOnShade, a tap beside the dialog, say at (20, 20), closes
    // it.
    static Ref<MonoModal> window(const std::string &component = "<MonoModal/>") {
        const auto modal =
            build(R"(<use template="modal/window" name="dialog" closeOnShade="true">)" + component + "</use>")
                ->component<MonoModal>();
        modal->make();
        return modal;
    }
};

TEST_F(MonoModalTest, OpensByKeyWithItsDataBeforeItIsAnnounced) {
    // The data column holds JSON inside a string, so it is decoded a second time before the
    // callback can read n as 3.
    TypeSelect::registerTable(std::make_shared<TypeTable>(
        "prefabs", json::decode(R"({"1": {"key": "gem", "path": "dev/dialogs/small", "data": "{\"n\": 3}"}})").map()));
    std::string order;
    MonoModal::OnModalOpen().listen(nobody, [&](const auto &) { order += " open"; });
    MonoModal::Make([&](const Ref<MonoModal> &modal) { order += json::encode(modal->data()); }, "gem");
    EXPECT_EQ(order, R"({"n":3} open)");
    MonoModal::Make("none");
    EXPECT_EQ(complaints.size(), 1u);

    EXPECT_FALSE(MonoModal::Make(ValueMap{{"title", "no template"}}));
    EXPECT_TRUE(MonoModal::Make(ValueMap{{"_prefab", "dev/dialogs/small"}}));
    EXPECT_EQ(MonoModal::OpenModals().size(), 1u); // by data it isn't announced
}

TEST_F(MonoModalTest, LeavesNoShadeWhenItCannotOpen) {
    TypeSelect::registerTable(std::make_shared<TypeTable>("prefabs", json::decode(R"({
        "1": {"key": "bare", "path": "modal/window"}, "2": {"key": "gem", "path": "dev/dialogs/small", "data": "{}"}})")
                                                                         .map()));
    // The first two mistakes name the window template without the component that window() puts
    // into it, the third names a path that doesn't exist, and the last throws while the dialog is
    // being prepared.
    const std::function<void()> mistakes[] = {
        [] { MonoModal::Make("bare"); },
        [] {
            MonoModal::Make(ValueMap{{"_prefab", "modal/window"}});
        },
        [] {
            MonoModal::Make(ValueMap{{"_prefab", "modal/nowhere"}});
        },
        [] { MonoModal::Make([](const auto &) { throw std::runtime_error("no such row"); }, "gem"); },
    };
    for (const auto &mistake : mistakes) {
        complaints.clear();
        guarded(mistake);
        // Gives closing animations time to end, so that a shade which is merely fading isn't taken
        // for one left behind.
        player.step(0.6);
        EXPECT_EQ(complaints.size(), 1u);
        // A shade may stay only together with a dialog whose close button can be reached. A shade
        // alone would cover the game with no way to remove it.
        EXPECT_EQ(bool(Scene::find("shade")), player.until("close", 0));
    }
}

TEST_F(MonoModalTest, ShortPauseDoesNotFlicker) {
    const auto modal = window();
    const auto button = Scene::find("close")->component<Graphic>();
    player.step(0.5);
    modal->interactabilityPause(1);
    // The tint waits a little: 0.1 s into the pause the button is still white, at 0.6 s it is not.
    player.step(0.1);
    EXPECT_EQ(button->tintedColour(), white);
    player.step(0.5);
    EXPECT_NE(button->tintedColour(), white);
}

TEST_F(MonoModalTest, PausesNestAndHoldBackEveryWayOut) {
    const auto modal = window();
    player.step(0.5);
    // Each pause returns a function that releases just that pause. The first also has a time limit
    // of 1 s, which runs out after first() was called; if that counted as another release, the
    // second pause would end too early.
    const auto first = modal->interactabilityPause(1);
    const auto second = modal->interactabilityPause();
    first();
    player.step(2); // its time releases nothing more
    player.key("Escape");
    player.tap(glm::vec2(20, 20));
    ASSERT_TRUE(modal);
    EXPECT_FALSE(modal->rootCanvasGroup()->interactable());

    second();
    // The surplus resume must not push the count below zero, or the pause that follows would be
    // cancelled out and isPaused() would be false.
    modal->interactabilityResume(); // one too many
    EXPECT_TRUE(modal->rootCanvasGroup()->interactable());
    modal->interactabilityPause(0.5f);
    EXPECT_TRUE(modal->isPaused());
    // By now the limit of 0.5 s has ended the pause without any resume, so the tap on the shade
    // works again.
    player.step(1);
    player.tap(glm::vec2(20, 20));
    EXPECT_FALSE(modal);
}

TEST_F(MonoModalTest, BackKeyTakesOnlyTheDialogInFront) {
    const auto top = window(R"(<MonoModal _layer="TopMost"/>)");
    const auto older = window(), newer = window();
    // Neither a key press while escape is paused nor one on the Apple platform may close the
    // dialog in front.
    EventMeditator::escapeSetPaused();
    player.key("Escape");
    EventMeditator::escapeSetUnpaused();
    Config::setDistributionPlatform(DistributionPlatform::AppleAppStore);
    player.key("Escape");
    EXPECT_TRUE(top);

    Config::setDistributionPlatform(DistributionPlatform::GooglePlay);
    player.key("Escape");
    // The layer counts before age: the TopMost dialog goes first although it was made first.
    // Within a layer the newest goes first.
    EXPECT_TRUE(!top && older && newer);
    player.key("Escape");
    EXPECT_TRUE(older && !newer);
}

TEST_F(MonoModalTest, AShadesPartsLeaveWithItsDialog) {
    const auto shade = Template::parse("<object><Image/><BlockerListeners onAnimateOut='#lamp.setActive(false)'/>"
                                       "<object name='lamp'/></object>",
                                       "shade.xml");
    // Built hidden so that the blocker has its template before the object becomes active and
    // make() brings up the shade.
    const auto modal = build("<object hidden='true'><MonoModal/></object>")->component<MonoModal>();
    modal->object().add<ModalBlocker>()->setTemplate(shade);
    modal->object().setActive(true);
    modal->make();
    player.step(0.1);
    const auto lamp = Scene::find("lamp");
    modal->close();
    EXPECT_TRUE(lamp && !lamp->isActive());
    delete shade.get();
}

TEST_F(MonoModalTest, APauseIsToldOnlyOnceTheFocusIsGone) {
    start();
    std::string told;
    InputManager::InputApplicationPause().listen(nobody, [&] { told += "pause "; });
    InputManager::InputApplicationFocus().listen(nobody, [&] { told += "focus "; });
    // The first round leaves the game, the second comes back. The whole trip must give one word of
    // each kind, pause before focus.
    for (const bool leaves : {true, false}) {
        Loop::focus(!leaves);
        Loop::pause(leaves);
    }
    EXPECT_EQ(told, "pause focus ");
}

TEST_F(MonoModalTest, IsGoneAtOnceAndLeavesNothingBehind) {
    const auto modal = window();
    player.step(0.5);
    int closed = 0;
    modal->onClose.listen(nobody, [&] { ++closed; });
    // Closing again from within onClosing must neither recurse nor raise onClose a second time.
    modal->onClosing.listen(nobody, [&] { modal->close(); });
    modal->close();
    EXPECT_EQ(closed, 1);
    EXPECT_FALSE(Scene::find("dialog"));
    // The dialog itself is gone at once; what remains on screen for the closing animation is a
    // separate object, which must also have left the layer half a second later.
    EXPECT_TRUE(Scene::find("afterimage"));
    player.step(0.5);
    EXPECT_TRUE(MonoModal::OpenModals().empty());
    EXPECT_EQ(CanvasManager::GetLayer(CanvasManager::Layer::Modal)->childCount(), 0u);
}

TEST_F(MonoModalTest, ComesBackLastAndWithItsShade) {
    const auto retained = window(), other = window("<StackableModal/>");
    player.step(0.5);
    retained->closeAndRetain();
    player.step(0.5);
    retained->restore();
    player.step(0.5);
    // Restoring puts a dialog at the end of the list, so the order is now the reverse of that in
    // which the two were made.
    EXPECT_EQ(MonoModal::OpenModals(), (std::vector{other, retained}));
    const auto shade = retained->object().component<ModalBlocker>()->blocker();
    // The shade must sit directly behind its own dialog. Further back, it would leave the other
    // dialog uncovered.
    EXPECT_EQ(shade->siblingIndex() + 1, retained->object().siblingIndex());

    MonoModal::CloseModalsOfType<StackableModal>();
    EXPECT_TRUE(retained && !other);
}

TEST_F(MonoModalTest, PopsInToItsScale) {
    Screen::setSize({1440, 1080});
    const auto small = window(R"(<MonoModal scaleMode="Scale75"/>)"), usual = window();
    // After a single frame the dialog is still below 0.3 of its size; 0.3 s later it has reached
    // its final scale, 0.75 or 1.
    player.step(Driver::frameLength);
    EXPECT_LT(small->object().transform().localScale().x, 0.3f);
    player.step(0.3);
    EXPECT_FLOAT_EQ(small->object().transform().localScale().x, 0.75f);
    EXPECT_FLOAT_EQ(usual->object().transform().localScale().x, 1);
}

TEST_F(MonoModalTest, ContinuesExactlyOnceOnEveryWayOut) {
    const std::function<void(MonoModal &)> waysOut[] = {
        [](MonoModal &modal) { modal.close(); },
        [](MonoModal &modal) { modal.object().destroy(); },
        [](MonoModal &modal) { modal.closeAndRetain(), modal.close(); },
        [](MonoModal &) { Scene::load(); },
    };
    for (const auto &wayOut : waysOut) {
        int runs = 0;
        const auto modal = window();
        const auto owner = SceneObject::make("owner");
        modal->then(nobody, [&] { ++runs; });
        // This continuation belongs to an owner that is destroyed before the dialog ends, so it
        // must be dropped. Had it run, the count would be 11 instead of 1.
        modal->then(owner.get(), [&] { runs += 10; });
        owner->destroy();
        wayOut(*modal);
        player.step(0.1);
        EXPECT_EQ(runs, 1);
    }

    bool ran = false;
    const auto hidden = window();
    hidden->closeAndRetain();
    // Registered when the dialog is already retained, and still due when the hidden object is
    // destroyed.
    hidden->then(nobody, [&] { ran = true; });
    hidden->object().destroy();
    player.step(0.1);
    EXPECT_TRUE(ran);
}

TEST_F(MonoModalTest, GivesWayToItsPayoutAndEndsWithIt) {
    const auto offer = window(), payout = window();
    player.step(0.5);
    int ended = 0;
    offer->then(nobody, [&] { ++ended; });
    // The offer is hidden while the payout is open, but it hasn't ended: its continuation runs
    // only after the payout closes, and then the offer is destroyed as well.
    giveWay(*offer, *payout);
    player.step(0.5);
    EXPECT_FALSE(offer->isActive());
    EXPECT_EQ(ended, 0);
    payout->close();
    player.step(0.5);
    EXPECT_FALSE(offer);
    EXPECT_EQ(ended, 1);
    EXPECT_EQ(CanvasManager::GetLayer(CanvasManager::Layer::Modal)->childCount(), 0u);
}

TEST_F(MonoModalTest, SharedBlockerCoversScreensButNoDialogs) {
    const auto screen = window(R"(<MonoModal _layer="UI"/>)");
    player.step(0.5);
    const auto blocker = SharedBlocker::Make();
    player.step(0.1);
    EXPECT_FALSE(player.until("close", 0));
    const auto dialog = window();
    // Both windows have a button called "close". The tap has to reach the one in the dialog above
    // the blocker, not the one in the screen below it.
    EXPECT_TRUE(player.tap("close"));
    EXPECT_TRUE(screen && !dialog);
    blocker->close();
    EXPECT_TRUE(player.until("close"));
}
