// Contexts and scene loads, as screens use them.
#include "core/contexts/Game.h"
#include "core/creation/TemplateOverrides.h"
#include "engine/value/Json.h"
#include "platform/notices/ModalConnectionError.h"
#include "tests/support/GameTest.h"

using namespace engine;

// Starts a game with three contexts and records the names of those it changes to.
class GameContextTest : public GameTest {
protected:
    void SetUp() override {
        // The content is given as a function because a scene load builds it afresh, with a new
        // Game each time.
        Scene::setContent([] {
            build(R"(<object name="Game"><Canvas/>
                <Game _contexts="contexts/contextWelcome, ui/button, ui/switch"/></object>)");
        });
        Scene::load();
        ASSERT_TRUE(player.until("contextWelcome"));
        player.step(1);
        // Listening begins after the welcome context has settled, so the start-up's own change is
        // not recorded.
        Game::OnContextChange().listen(nobody, [this](const Game::Object &, const Game::Object &context) {
            changes += std::string(context->name()) + " ";
        });
    }

    std::string changes;
};

TEST_F(GameContextTest, OnlyOneIsLive) {
    const auto game = Game::Singleton();
    const auto welcome = Game::Context();
    const auto button = game->toContext("button");
    EXPECT_EQ(button, Game::Context());
    // The reference turns null because the context left behind is destroyed.
    EXPECT_FALSE(welcome);
    EXPECT_EQ(Game::Context()->parent(), &game->object());
    // Contexts can also be chosen by their place in the list, counted from 0: 2 is "switch".
    EXPECT_EQ(game->toContext(2)->name(), "switch");
    // Names are compared with their case. An unknown one still ends the live context, so none is
    // left, just as with the index -1 below.
    EXPECT_FALSE(game->toContext("Button")); // there is none
    EXPECT_FALSE(Game::Context());
    game->toContext("button");
    EXPECT_FALSE(game->toContext(-1));
    EXPECT_FALSE(Game::Context());
    // The two failed changes are not announced.
    EXPECT_EQ(changes, "button switch button ");
}

TEST_F(GameContextTest, BeginAnewWithEachSceneLoad) {
    std::string order;
    Game::OnBeforeSceneReload().listen(nobody, [&] { order += "before "; });
    // Due after half a second, so both loads come first; it must outlive the scene in which it was
    // asked for.
    Game::DelayedCallback([&] { order += "delayed "; }, 0.5f);
    const auto old = Game::Singleton();
    old->reloadScene("button", [&] {
        order += std::string(Game::Context()->name()) + " ";
        // A follow-up may begin the next load, with a follow-up of its own.
        Game::Singleton()->reloadScene("switch", [&] { order += std::string(Game::Context()->name()) + " "; });
    });
    player.step(1);
    EXPECT_FALSE(old);
    Game::Singleton()->reloadScene("button");
    // Too short for another delayed call, but enough for the load, whose "before" is the last
    // entry.
    player.step(0.1);
    EXPECT_EQ(order, "before button before switch delayed before ");
    EXPECT_EQ(Game::Context()->name(), "button");
    EXPECT_EQ(server.count("GetMe"), 1); // the start-up ran once
}

TEST_F(GameContextTest, WorkForTheNextFrameSurvivesALoad) {
    std::string order;
    Game::Singleton()->reloadScene("button");
    // Work asked for while a frame's work is running waits for the next frame, so "c" comes after
    // "b" although it was asked for from within "a". The load begun just before must not drop any
    // of it.
    Game::WaitOneFrame([&] {
        order += "a";
        Game::WaitOneFrame([&] { order += "c"; });
    });
    Game::WaitOneFrame([&] { order += "b"; });
    // One step of a sixtieth of a second stands for one frame.
    player.step(1.0 / 60);
    EXPECT_EQ(order, "ab");
    player.step(1.0 / 60);
    EXPECT_EQ(order, "abc");
}

TEST_F(GameContextTest, DialogsLookAsThePlayersTestGroupHasThem) {
    // The key is the template's path; inside it come the object's path, the component and the
    // field. The overrides are set before the dialog is made, since they take effect on creation.
    Helpers::SetTemplateOverrides(json::decode(
        R"({"_version": 1, "modal/modalConnectionError": {"sheet/content/words/message": {"Text": {"text": "Whoa there!"}}}})"));
    int retries = 0;
    ModalConnectionError::Make([&] { ++retries; });
    player.step(0.5);
    EXPECT_TRUE(player.shows("message", "Whoa there!")) << player.tree();
    EXPECT_TRUE(player.tap("retry"));
    // Retry must call back once and also take the dialog away.
    EXPECT_EQ(retries, 1);
    EXPECT_FALSE(player.until("modalConnectionError", 0));
}
