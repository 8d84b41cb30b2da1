/*
 * Plays tutorials on a staged game and checks when they may start, how they end and what they
 * leave behind. Most tests open the sample page first, then either create a tutorial from a
 * template such as dev/aside, whose start goes through the gate, or build one from inline step
 * markup, which skips it. Scripts given to perform and calls to stepUntil let game time pass
 * between the checks. A Ref to a tutorial doubles as the probe, since it turns false once the
 * tutorial is gone.
 */
#include "core/config/Config.h"
#include "engine/net/Network.h"
#include "engine/object/Scene.h"
#include "postgame/minigames/SharedPostGameQuickDraw.h"
#include "server/requests/ServerRequest.h"
#include "tests/support/Authored.h"
#include "tests/support/StagedGameTest.h"

#include "dev/SampleGift.h"
#include "tutorial/guides/Tapigator.h"
#include "tutorial/playback/Tutorial.h"
#include "tutorial/playback/TutorialPlayer.h"
#include "tutorial/playback/TutorialStep.h"
#include "tutorial/playback/Tutorials.h"
#include "ui/modals/MonoModal.h"

using namespace engine;

namespace {

constexpr int aside = 902;
// Holds from 900 of currency 1: with 899 the wait in WaitsEndWhenTheirMomentHasCome goes on, with
// 900 it ends. As payOnComplete the same text hands out 900 instead of asking for them.
const std::string needsGems =
    R"([{"type":"cell","rowSet":"currencies","rowKey":"1","column":"amount","operator":">=","target":900}])";

class TutorialTest : public StagedGameTest {
protected:
    void openPage() { perform("options --template dev/tutorial --tutorials on; until teach"); }

    static Ref<SceneObject> build(const std::string &xml) { return makeAuthored(xml); }
    // Plays these steps without the gate.
    static Ref<Tutorial> run(const std::string &steps) {
        const auto tutorial = build("<object name='lesson'><Tutorial/>" + steps + "</object>")->component<Tutorial>();
        // Steps that needn't wait run inside this call, so the Ref handed back may already be
        // empty. AStepThatCannotWorkIsPassedOver relies on that and checks it without a wait.
        tutorial->play(nullptr, false);
        return tutorial;
    }
    static Ref<TutorialPlayer> addPlayer(const std::string &fields = "") {
        return build("<object><TutorialPlayer tutorial='dev/aside' doNotPlayMLString='' " + fields + "/></object>")
            ->component<TutorialPlayer>();
    }
    // How the gated start of "aside" ends.
    std::optional<bool> playAside() {
        // Keeps three outcomes apart: true for a completed run, false for a refused start, and
        // empty if no answer comes within 5. A run that hangs therefore fails against either
        // expected value.
        std::optional<bool> result;
        Helpers::TutorialCreate("dev/aside")->play([&](bool flag) { result = flag; });
        stage.driver().stepUntil([&] { return result.has_value(); }, 5);
        return result;
    }
};

TEST_F(TutorialTest, TheSampleHasEveryKindOfStep) {
    openPage();
    const auto steps = Helpers::TutorialCreate("dev/every_step")->steps();
    // Looks at the base of a class, not the class itself, so that TutorialStep is left out. The
    // comparison below wants the exact class, so a derived step doesn't stand in for its parent. A
    // newly registered kind of step fails here until the sample has one.
    for (const ClassInfo *kind : ClassInfo::all())
        if (kind->base() && kind->base()->is(ClassInfo::of<TutorialStep>()) && kind->canBeMade()) {
            EXPECT_TRUE(std::ranges::any_of(steps, [&](auto *step) { return &step->classInfo() == kind; }))
                << kind->name();
        }
}

// Each step is killed as soon as the one before it is done, and again when it has had time to show itself.
TEST_F(TutorialTest, KilledAtAnyStepItLeavesThePageAsItWas) {
    openPage();
    const Ref<Tutorial> sample = Helpers::TutorialCreate("dev/every_step");
    const int count = int(sample->steps().size());
    sample->object().destroy();
    // Before kills from the callback that reports the previous step done, During after the step
    // has had 0.1 to run, and Reload opens the page anew at that moment instead of calling
    // forceKill.
    enum class Kill { Before, During, Reload };
    for (int step = 1; step < count - 1; ++step)
        for (const Kill kill : {Kill::Before, Kill::During, Kill::Reload}) {
            SCOPED_TRACE("step " + std::to_string(step) + ", kill " + std::to_string(int(kill)));
            const std::string before = stage.driver().tree("buttons");
            const Ref<Tutorial> tutorial = Helpers::TutorialCreate("dev/every_step");
            int ends = 0;
            tutorial->onEnded.listen(nobody, [&](bool) { ++ends; });
            // For step 3, Before kills as soon as playingStep is 3. The other two kinds kill at 4,
            // which happens if step 3 ends by itself during the wait, so a short step can't let
            // the run go on past the one under test.
            tutorial->onTutorialStepFinished.listen(nobody, [&] {
                if (tutorial->playingStep >= (kill == Kill::Before ? step : step + 1))
                    tutorial->forceKill();
            });
            tutorial->play([](bool) { ADD_FAILURE() << "a killed run has no completion"; }, false);
            // Waits 0.3 at a time for the step and taps if it hasn't come. The Ref is tested as
            // well because a Before kill empties it in the middle of this loop.
            for (int taps = 0; taps < 100 && tutorial && tutorial->playingStep < step; ++taps)
                if (!stage.driver().stepUntil([&] { return !tutorial || tutorial->playingStep >= step; }, 0.3))
                    stage.driver().tap({960, 440}); // on "ready"
            if (tutorial) {
                EXPECT_EQ(tutorial->playingStep, step);
                perform("wait 0.1");
            }
            // Asked again, as the listener may have killed the tutorial during the 0.1 above.
            if (tutorial)
                kill == Kill::Reload ? perform("open dev/tutorial") : tutorial->forceKill();
            perform("wait 0.8");
            EXPECT_EQ(ends, 1);
            EXPECT_FALSE(Scene::first<Tutorial>());
            EXPECT_FALSE(Vostrand::Tutorial::Tapigator::Tapigating());
            EXPECT_EQ(CanvasManager::GetLayer(CanvasManager::Layer::TopMost)->childCount(), 0u);
            EXPECT_EQ(CanvasManager::GetLayer(CanvasManager::Layer::DoNotDestroy)->childCount(), 0u);
            EXPECT_EQ(stage.driver().tree("buttons"), before);
            perform("tap howdy; expect notes howdy; open dev/tutorial");
        }
}

TEST_F(TutorialTest, AvailabilityAndTheGateReadTheirRow) {
    struct Case {
        std::string column;
        Value value, usual;
        bool available, starts;
    };
    openPage();
    ASSERT_EQ(playAside(), true);
    // The order of the rows matters, because starts add up. The run above is the first, so
    // max_starts 1 refuses and 2 lets a second one through; max_starts 0, active 2 and the pausing
    // run add three more, which makes the 5 checked below. A row with available false and starts
    // true isn't offered but still plays when asked to.
    for (const auto &[column, value, usual, available, starts] : std::vector<Case>{
             {"max_starts", 1, -1, false, false},
             {"max_starts", 2, -1, true, true},
             {"max_starts", 0, -1, false, true},
             {"active", 0, 1, false, false},
             {"active", 2, 1, false, true},
             {"req_ml", needsGems, "", false, false},
             {"display_content", R"({"_pause": 1})", "", true, true},
         }) {
        SCOPED_TRACE(column + " " + convert::toText(value));
        setCell("tutorials", aside, column, value);
        EXPECT_EQ(Helpers::TutorialAvailable(aside), available);
        EXPECT_EQ(playAside(), starts);
        EXPECT_FALSE(ServerRequest::ProcessResponsesPaused());
        setCell("tutorials", aside, column, usual);
    }
    EXPECT_EQ(held("tutorials", "aside", "starts"), 5);

    // A kill lets the answers through too, also while the start is unanswered.
    setCell("tutorials", aside, "display_content", R"({"_pause": 1})");
    const auto holding = Helpers::TutorialCreate("dev/aside");
    holding->play();
    EXPECT_TRUE(ServerRequest::ProcessResponsesPaused());
    perform("open dev/tutorial; wait 1");
    EXPECT_FALSE(ServerRequest::ProcessResponsesPaused());

    // The server knows better than the game.
    stage.run().server().setCell("tutorials", "902", "seen", 1);
    EXPECT_EQ(playAside(), false);
}

TEST_F(TutorialTest, OfAListTheFirstThatMayPlayDoes) {
    openPage();
    setCell("tutorials", 903, "asset_name", "missing");
    int nones = 0;
    const auto trigger = [&] {
        // The callback counts the rounds in which nothing could be chosen. First tutorial_wild
        // starts and the count stays 0; then its row is inactive and the list yields nothing.
        Helpers::TriggerTutorials({"missing", "unknown", "tutorial_wild"}, [&] { ++nones; });
        if (const auto tutorial = Scene::first<Tutorial>())
            tutorial->forceKill();
    };
    trigger();
    EXPECT_EQ(nones, 0);
    TypeSelect::Select("tutorials")->where("asset_name", "=", "tutorial_wild")->first()->setOverrides({{"active", 0}});
    trigger();
    EXPECT_EQ(nones, 1) << "although one may play whose file is missing";
}

TEST_F(TutorialTest, ABucketChoosesAVariantWhichReportsUnderThePlainName) {
    openPage();
    const auto bucket = TypeSelect::Select("bucket_test_buckets")->first();
    bucket->setOverrides({{"tutorial_variants", R"({"dev/aside": 2})"}});
    Game::Me()->personal()->set("bucket_id", bucket->id());
    const auto logs = std::make_shared<std::string>();
    // The current handler is copied into the capture before serve replaces it, so requests are
    // noted and then answered as before.
    Network::serve(Config::HostName, [logs, server = *Network::server(Config::HostName)](const HttpMessage &request) {
        if (request.field("c") == "TutorialStep")
            for (const char *field : {"tutorial", "step", "variant"})
                *logs += std::string(request.field(field)) + " ";
        return server(request);
    });
    EXPECT_EQ(playAside(), true);
    perform("wait 3; expect notes variant; row tutorials 903 starts = 1");
    EXPECT_EQ(*logs, "aside 3 2 "); // once for all steps of a frame
    EXPECT_FALSE(Helpers::TutorialAvailable("aside", ""));
}

TEST_F(TutorialTest, AStepThatCannotWorkIsPassedOver) {
    openPage();
    perform("allow Couldn't; allow argument 1; allow returned a null value");
    for (const char *step : {
             "<ModuleMethod className='Nobody' memberName='note'/>",
             "<ModuleMethod className='TutorialPage' memberName='note'/>",
             "<ModuleMethod actionType='store' className='TutorialPage' memberName='tapReady'/>",
             "<Tutorial.CallComponentMethod className='TutorialPage' methodName='note(String)' parameters='a'/>",
             "<Tutorial.CallComponentMethod className='TutorialPage' methodName='tapReady' sceneObjectName='moon'/>",
             "<Tutorial.CallStaticMethod className='TutorialPage' methodName='tapReady'/>",
             "<SetStaticVariable className='TutorialPage' variableName='laps' value='many'/>",
             "<WaitForBoolComponent className='PlayState' memberName='isRoundActive'/>",
             "<Goto className='TutorialPage' methodName='dice' targetTutorialSteps='Goto'/>",
             "",
         })
        EXPECT_FALSE(run(step)) << step;
    perform("wait 0.1");
}

TEST_F(TutorialTest, GivesWayToTheConnectionDialog) {
    openPage();
    perform("network gone");
    // Nothing fulfils the last step, so the dialog has to be what ends this run. The Blocker must
    // go with it, or the taps on retry and howdy below wouldn't land.
    const auto tutorial = run("<Blocker/><FlagSeen/><WaitForSceneObject path='never'/>"); // the mark fails
    perform("until modalConnectionError 90");
    EXPECT_FALSE(tutorial);
    perform("network good; tap modalConnectionError/retry; tap howdy");
}

TEST_F(TutorialTest, EndsWithItsContext) {
    openPage();
    const auto tutorial = run("<Sleep duration='0.5'/>"
                              "<WaitForBoolComponent className='TutorialPage' memberName='isReady'/>");
    Game::Singleton()->clearContext();
    perform("wait 1");
    EXPECT_FALSE(tutorial);

    // In the middle of a frame, while it waits for that context.
    openPage();
    const std::string wait = "<WaitForBoolComponent className='TutorialPage' memberName='isReady'/>";
    const auto waiting = run(wait + wait);
    after(0.1f, nobody, [] { Game::Singleton()->clearContext(); });
    perform("wait 1");
    EXPECT_FALSE(waiting);
}

TEST_F(TutorialTest, OnlyAWaitBehindTheBlockIsGivenUp) {
    openPage();
    // Without a Blocker this wait outlives 30. The one behind a Blocker is alive at 19 and gone at
    // 21, which puts its limit between the two.
    const auto patient = run("<WaitForSceneObject path='never'/>");
    perform("wait 30; allow waits in vain");
    EXPECT_TRUE(patient);
    patient->forceKill();
    const auto blocking = run("<Blocker/><WaitForBoolComponent className='TutorialPage' memberName='isReady'/>");
    perform("wait 19");
    EXPECT_TRUE(blocking);
    perform("wait 2");
    EXPECT_FALSE(blocking);
    perform("tap howdy; expect notes howdy");
}

TEST_F(TutorialTest, AnEndlessLoopLetsTheGameGoOn) {
    openPage();
    // The Goto jumps to itself. That run returns at all shows that the laps are spread over
    // frames; played in one go they would hang the game inside play.
    const auto loop = run("<Goto className='TutorialPage' methodName='lapsLeft' targetTutorialSteps='Goto'/>");
    perform("tap howdy");
    EXPECT_TRUE(loop);
    run("<SetStaticVariable className='TutorialPage' variableName='laps' value='1'/>");
    perform("wait 0.1");
    EXPECT_FALSE(loop);
}

TEST_F(TutorialTest, WaitsEndWhenTheirMomentHasCome) {
    openPage();
    // Paused time doesn't count: 0.5 and 0.45 make 0.95, still short of 1, though 2 more passed in
    // between. The last 0.1 brings it to 1.05.
    const auto sleep = run("<Sleep duration='1'/>");
    perform("wait 0.5");
    sleep->pause();
    perform("wait 2");
    sleep->unpause();
    perform("wait 0.45");
    EXPECT_TRUE(sleep);
    perform("wait 0.1");
    EXPECT_FALSE(sleep);

    const auto gems = run("<MarrowenMLWait mlString='" + needsGems + "'/>");
    perform("own currencies 1 899; wait 0.5");
    EXPECT_TRUE(gems);
    perform("own currencies 1 900; wait 0.5");
    EXPECT_FALSE(gems);

    // The first modal stays open after the second is closed, so a wait that watched just the
    // newest one would end too early.
    const auto first = SampleGift::Make("Ann", 1), second = SampleGift::Make("Ben", 2);
    const auto calm = run("<WaitForNoModals/>");
    second->close();
    perform("wait 1");
    EXPECT_TRUE(calm);
    first->close();
    perform("wait 1");
    EXPECT_FALSE(calm);
}

TEST_F(TutorialTest, PlayersTakeTurnsWhateverBecomesOfThem) {
    openPage();
    const auto first = addPlayer(), gone = addPlayer(), third = addPlayer();
    addPlayer("payOnComplete='" + needsGems + "'");
    perform("wait 0.1");
    EXPECT_EQ(TutorialPlayer::CurrentlyPlaying(), first);
    // One player is destroyed while it waits and one while it plays; the turn has to skip the gap
    // and pass to the third.
    gone->object().destroy();
    first->object().destroy();
    perform("wait 0.1");
    EXPECT_EQ(TutorialPlayer::CurrentlyPlaying(), third);
    // From here on the gate refuses, yet the fourth player must still hand out its 900 when its
    // turn comes.
    setCell("tutorials", aside, "active", 0);
    const int gems = shown(1);
    ASSERT_TRUE(stage.driver().stepUntil([] { return !TutorialPlayer::CurrentlyPlaying(); }, 2));
    EXPECT_EQ(shown(1), gems + 900);

    setCell("tutorials", aside, "active", 1);
    perform("wait 3; row personal seen_aside = 1");
    addPlayer();
    perform("wait 1; row tutorials 902 starts = 2");
}

TEST_F(TutorialTest, ThePostGameIsHeldNoLongerThanTheTutorialRuns) {
    deal(901);
    // No step lifts the hold again, so the end of the tutorial has to do it, even when that end is
    // a kill.
    const auto tutorial = run("<ModuleMethod className='PlayState' memberName='preventPostGameOn'/>"
                              "<WaitForSceneObject path='never'/>");
    bool begun = false;
    game()->onPostGameBegin.listen(nobody, [&] { begun = true; });
    perform("play 99; wait 8");
    EXPECT_FALSE(begun);
    tutorial->forceKill();
    EXPECT_TRUE(stage.driver().stepUntil([&] { return begun; }, 1));
}

TEST_F(TutorialTest, TheQuickDrawHoldsItsTargetUntilTheTutorialIsOver) {
    perform("options --level 901 --player regular --tutorials on; play 0");
    // The refusing round comes second, since the network isn't set back. In it no tutorial is
    // awaited or killed, and the panel has to finish by itself.
    for (const bool refused : {false, true}) {
        if (refused)
            perform("network refusing");
        bool over = false;
        const auto panel = SharedPostGameQuickDraw::Make(2, [&] { over = true; });
        if (!refused) {
            ASSERT_TRUE(stage.driver().stepUntil([&] { return panel->tutorialShotReady; }, 10));
            perform("wait 20");
            ASSERT_FALSE(over);
            Scene::first<Tutorial>()->forceKill();
        }
        EXPECT_TRUE(stage.driver().stepUntil([&] { return over; }, 20));
    }
}

} // namespace
