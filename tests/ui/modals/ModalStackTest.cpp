/*
 * Checks how the stack opens, replaces and closes screens, what it tells them, and what happens
 * when a screen or the stack itself goes out of turn. SlowScreen writes its calls into a shared
 * log, openStack() adds the stack's size messages to it, and taken() reads and empties it. Closing
 * takes half a second, so tests step the player past that before they look at the result.
 */
#include "ui/modals/ModalStack.h"
#include "core/config/Config.h"
#include "core/contexts/Game.h"
#include "engine/layout/LayoutElement.h"
#include "engine/object/Register.h"
#include "engine/object/Waiting.h"
#include "tests/support/GameTest.h"
#include "ui/bars/SharedTopBar.h"
#include "ui/dialogs/ModalMessage.h"
#include "ui/input/InputLock.h"

using namespace engine;

namespace {

std::string calls;

// Notes what the stack does to it, and takes half a second to leave.
class SlowScreen : public StackableModal {
    REGISTERED;

public:
    void toTop() override { calls += std::string(object().name()) + "^ "; }
    void toBackground() override { calls += std::string(object().name()) + "v "; }
    // The delay separates being asked to leave from being closed, so tests can look at the stack
    // in between.
    void stackClose() override {
        after(0.5f, this, [this] { close(); });
    }
};

REGISTER(SlowScreen, StackableModal) {}

} // namespace

class ModalStackTest : public GameTest {
protected:
    void openStack(const std::string &component) {
        Config::setDistributionPlatform(DistributionPlatform::GooglePlay);
        enter();
        stack = build("<object name='context'>" + component + "</object>")->component<ModalStack>();
        // Lets the stack start up before the listener is added. The log is then emptied, so a test
        // sees what it caused itself.
        player.step(0.1);
        stack->onStackSizeChanged.listen(nobody, [](int size) { calls += std::to_string(size) + " "; });
        calls.clear();
    }
    static ModalStack::Modal screen(const std::string &name) {
        return SceneObject::make(name)->add<SlowScreen>()->make();
    }
    static std::string taken() { return std::exchange(calls, {}); }

    Ref<ModalStack> stack;
};

TEST_F(ModalStackTest, TellsItsScreensAndItsSize) {
    openStack("<ModalStackGame/>");
    const auto a = screen("a"), b = screen("b"), c = screen("c"), d = screen("d");
    stack->pop(); // nothing to pop
    stack->push(a);
    stack->push(b);
    EXPECT_EQ(taken(), "a^ 1 av b^ 2 ");
    // The screen a stays covered and is told so once more, and the unchanged size 2 is told twice.
    stack->replace(c);
    EXPECT_EQ(taken(), "av c^ 2 2 ");
    stack->push(d);
    taken();
    // The lower screen leaves first. Both are gone after the wait, but the stack tells one new
    // size, 1, and brings a to the top once.
    c->leave();
    d->leave();
    EXPECT_EQ(taken(), ""); // until it has really closed
    player.step(0.6);
    EXPECT_EQ(taken(), "1 a^ ");
    EXPECT_TRUE(a && !b && !c && !d);

    // The screen is already closed when its entry is popped: the stack ends at 0 and tells
    // nothing.
    a->close();
    stack->pop();
    EXPECT_EQ(taken(), "");
    EXPECT_EQ(stack->stackSize(), 0);
}

TEST_F(ModalStackTest, DialogLiesInFrontOfEveryScreenOverAGame) {
    openStack("<ModalStackGame/>");
    const auto a = screen("a"), b = screen("b");
    stack->push(a);
    stack->push(b);
    b->close(); // past the stack: its entry stays
    // The dialog must find the front layer even while the stack still has an entry for a closed
    // screen.
    EXPECT_EQ(CanvasManager::GetLayerOf(ModalMessage::Make("Howdy")->object())->name(), "TopMost");
}

TEST_F(ModalStackTest, TakesItsScreensAndItsBarWithIt) {
    openStack("<ModalStackMain/>");
    const auto a = screen("a");
    stack->push(a);
    const auto bar = Scene::first<SharedTopBar>();
    stack->object().destroy();
    // The bar can still be tapped in the frame in which its stack goes, and this must not leave a
    // screen open.
    bar->tapMessages(); // with another finger, in the same frame
    player.step(0.1);
    EXPECT_FALSE(a || Scene::first<SharedTopBar>());
    EXPECT_TRUE(MonoModal::OpenModals().empty());
}

TEST_F(ModalStackTest, AScreenThatComesTooLateEndsAtOnce) {
    openStack("<ModalStackGame/>");
    stack->object().destroy();
    const auto late = screen("late");
    late->then(nobody, [] { calls += "went on"; });
    // Without a stack to take it, the screen is closed on the spot, and what waits for its end
    // still goes on. A null screen is accepted and does nothing.
    ModalStack::Show(late);
    ModalStack::Show(nullptr);
    EXPECT_FALSE(late);
    EXPECT_EQ(taken(), "went on");
}

TEST_F(ModalStackTest, BackKeyNeverClosesTheLobby) {
    openStack("<ModalStackMain/>");
    const auto lobby = MonoModal::OpenModals().at(0);
    const auto a = screen("a");
    stack->push(a);
    a->close(); // past the stack: its entry stays
    // More presses than there are entries above the lobby, so the later ones meet the lobby alone.
    for (int press = 0; press < 3; ++press)
        player.key("Escape");
    EXPECT_TRUE(lobby);
    EXPECT_EQ(stack->stackSize(), 1);
}

TEST_F(ModalStackTest, ButtonOpensOneScreenAtATime) {
    openStack("<ModalStackMain/>");
    const auto bar = Scene::first<SharedTopBar>();
    bar->tapMessages();
    // The second tap comes while the first screen is opening and must not add another: the lobby
    // and one screen make 2.
    bar->tapMessages();
    player.step(0.6);
    EXPECT_EQ(stack->stackSize(), 2);
    EXPECT_EQ(Scene::find("back")->component<LayoutElement>()->preferredWidth(), 96);
    ASSERT_TRUE(player.tap("buttonBack"));
    EXPECT_TRUE(player.gone("buttonBack"));
    // Once the screen has gone, the same button must work again.
    ASSERT_TRUE(player.tap("buttonMessages"));
    EXPECT_EQ(stack->stackSize(), 2);
}

TEST_F(ModalStackTest, LocksNestAndEndWithTheirHolders) {
    openStack("<ModalStackMain/>");
    const auto bar = Scene::first<SharedTopBar>();
    bar->tapShop();
    const auto first = SceneObject::make("first"), second = SceneObject::make("second");
    const auto unlock = lockFor(*first, bar);
    lockFor(*second, bar);
    // The first lock ends here, and destroying its holder must not end it a second time, or the
    // lock of the second holder would be lifted with it. Escape therefore still does nothing.
    unlock();
    first->destroy();
    player.step(0.6);
    player.key("Escape");
    EXPECT_EQ(stack->stackSize(), 2);

    // The second lock was never undone by hand; it ends with its holder, and Escape closes the
    // shop again.
    second->destroy();
    player.step(0.1);
    player.key("Escape");
    EXPECT_EQ(stack->stackSize(), 1);
}
