/*
 * Tests what the lobby does on arrival, its play button and what it shows of the player's
 * progress. The player is signed in outside the lobby first, so that requests and steps are
 * recorded from the very start of the queue. Opening the lobby then creates the queue, which is
 * found through the change of context and watched. An answer to forge or a step to hold must
 * therefore be set before the visit. Records add up over several visits.
 */
#include "core/config/Config.h"
#include "data/rows/MarrowenRow.h"
#include "data/tables/TypeTable.h"
#include "engine/draw/Image.h"
#include "engine/net/Network.h"
#include "engine/object/Scene.h"
#include "engine/services/Service.h"
#include "engine/services/SocialNetwork.h"
#include "engine/value/Json.h"
#include "server/requests/ServerRequest.h"
#include "social/lobby/MainQueue.h"
#include "social/lobby/MainState.h"
#include "social/lobby/ModalLobby.h"
#include "tests/support/Sight.h"
#include "tests/support/StagedGameTest.h"

using namespace engine;
using Step = MainQueue::Step;

namespace {

class LobbyTest : public StagedGameTest {
protected:
    // Signed in, with the lobby still to come.
    void signIn(const std::string &options = "--player regular") {
        // The gallery has no queue, so nothing runs before the listeners below are in place.
        perform("options --template dev/gallery " + options + "; wait 1");
        // Each request is noted as the contents of its fields, parted by spaces. Then forge may
        // answer, and if it gives nothing the request goes on to the handler that was there
        // before.
        Network::serve(Config::HostName,
                       [this, server = *Network::server(Config::HostName)](const HttpMessage &request) {
                           std::string form;
                           for (const HttpField &field : request.fields)
                               form += field.content + ' ';
                           requests.push_back(form);
                           const auto answer = forge ? forge(form) : std::nullopt;
                           return answer ? HttpAnswer{.content = *answer} : server(request);
                       });
        // The context can be null, or a scene without a queue, and both are passed over.
        Game::OnContextChange().listen(nobody, [this](const auto &, const Game::Object &context) {
            if (const auto made = context ? context->component<MainQueue>() : nullptr)
                watch(*made);
        });
    }
    void watch(MainQueue &made) {
        made.onQueueAfterStep.listen(nobody, [this](Step step) { steps.push_back(step); });
        made.onQueueComplete.listen(nobody, [this] { ++completions; });
        // The handler only stores the run. The queue then stands still until the test resumes or
        // halts it.
        if (heldStep)
            made.getHook(*heldStep).add(nobody, [this](const Hook::Ref &run) { hold = run; });
    }
    void visit() { perform("open contexts/contextMain; wait 2"); }

    // Counts requests, not occurrences, and finds the command anywhere in their text.
    auto sent(const std::string &command) const {
        return std::ranges::count_if(requests, [&](const auto &form) { return form.find(command) != form.npos; });
    }
    static bool isDrawn(std::string_view path) { return !sight::find(path, sight::isDrawn).empty(); }
    // at() throws when nothing of that name is drawn, so a missing bar fails the test instead of
    // reading past the end.
    static float tierProgress() {
        return sight::find("tierProgress", sight::isDrawn).at(0)->child(0)->component<Image>()->fillAmount();
    }
    static Ref<ModalLobby> lobby() { return Scene::first<ModalLobby>(); }

    std::vector<std::string> requests;
    std::function<std::optional<std::string>(const std::string &form)> forge; // answers in the server's place
    // Read when the lobby is made, so a later change has no effect until the next visit.
    std::optional<Step> heldStep;
    Hook::Ref hold;
    // A step is added after it has run, so one that is held or halted is missing here.
    std::vector<Step> steps;
    int completions = 0;
};

TEST_F(LobbyTest, RunsEachStepOnceAndThenRests) {
    signIn();
    visit();
    EXPECT_EQ(steps, (std::vector{Step::BonusCodeClaim, Step::MobileBonus, Step::DailyLoginBonus, Step::FacebookGits,
                                  Step::Ratings, Step::CollectionScrap, Step::PreviousResults, Step::PlayerLevelUp,
                                  Step::RestoreSalePackage, Step::DailySale, Step::SpecialEvent}));
    EXPECT_EQ(completions, 1);
    EXPECT_TRUE(Game::Context<MainState>()->isIn<MainState::StateIdle>());
    perform("wait 5");
    // What the arrival itself asked for is forgotten. An idle lobby must then stay silent for 40
    // seconds.
    requests.clear();
    perform("wait 40");
    EXPECT_EQ(requests, std::vector<std::string>());
}

TEST_F(LobbyTest, AHookHoldsItsStepAndAHaltSkipsIt) {
    signIn();
    heldStep = Step::Ratings;
    visit();
    // Ratings is fifth in the order, so the four before it have run.
    EXPECT_EQ(steps.size(), 4u);
    EXPECT_FALSE(Game::Context<MainState>()->isIn<MainState::StateIdle>());
    // No time passes after this: the remaining steps run within the call, and the queue completes
    // without Ratings.
    hold->halt();
    EXPECT_EQ(std::ranges::count(steps, Step::Ratings), 0);
    EXPECT_EQ(completions, 1);
}

TEST_F(LobbyTest, TheQueueEndsWithALobbyThatIsLeft) {
    signIn("--player awaited");
    visit();
    perform("until modalMessage; open dev/gallery; wait 2");
    EXPECT_EQ(steps, std::vector{Step::BonusCodeClaim});
    EXPECT_EQ(completions, 0);
    // A queue that is cut off must not leave the processing of responses paused, or later answers
    // would go unhandled.
    EXPECT_FALSE(ServerRequest::ProcessResponsesPaused());
}

TEST_F(LobbyTest, ClaimsTheLaunchsBonusCodeOnTheFirstVisitOnly) {
    // Has to be set before the sign-in, which starts the game that reads it.
    Service<SocialNetwork>::get().link = "pellwick://bonusCode/HOWDY";
    signIn("--platform GooglePlay");
    visit();
    // The message about the code is still open and holds the queue.
    EXPECT_EQ(completions, 0);
    perform("tap modalMessage/okay; wait 2");
    visit();
    EXPECT_EQ(sent("BonusCode"), 1);
    EXPECT_EQ(completions, 2);
}

TEST_F(LobbyTest, RestoresPackagesUntilAPassBringsNothing) {
    signIn();
    const auto product =
        Game::Me()->getRowSet("iaps")->create({{"type", 1}, {"buys", 3}, {"uses", 0}, {"sale_package", 1}}, {1});
    // Borrowed from a player level to have a payout in a form the game can read.
    const Value payout = TypeSelect::Select("player_levels", 2)->getRaw("payout");
    // The counter lives in the lambda: two answers bring a payout and the third doesn't, which
    // ends the round. That makes the three requests expected below.
    forge = [&, left = 2](const std::string &form) mutable -> std::optional<std::string> {
        if (form.find("SalePackagesRecover") == form.npos)
            return std::nullopt;
        return json::encode(left-- > 0 ? ValueMap{{"code", 1}, {"payout", payout}} : ValueMap{{"code", 1}});
    };
    heldStep = Step::RestoreSalePackage; // so that its command travels alone
    visit();
    hold->resume();
    // A payout has to be confirmed and claimed before the next request goes out.
    for (int package = 0; package < 2; ++package)
        perform("tap modalMessage/okay; tap modalItemReceived/claim; gone modalItemReceived");
    perform("wait 3");
    EXPECT_EQ(sent("SalePackagesRecover"), 3);
    EXPECT_EQ(std::ranges::count(steps, Step::RestoreSalePackage), 0);
    EXPECT_EQ(completions, 1);
    EXPECT_FALSE(ServerRequest::ProcessResponsesPaused());
}

// The parameter is a state of the network, used both in the stage's command and as the name of the
// test.
class TroubledLobbyTest : public LobbyTest, public testing::WithParamInterface<std::string> {};

// The player confirms whatever comes. What the server hasn't granted comes again at the next visit.
TEST_P(TroubledLobbyTest, TheQueueGetsThroughAndPaysOnce) {
    // Plays a patient player, who taps whichever of the three buttons is within reach once a
    // second. After 45 seconds the network recovers, since a queue can't complete while no answer
    // ever comes, and 150 seconds is the limit.
    const auto confirmUntilCompleted = [this](int wanted) {
        for (int second = 0; second < 150 && completions < wanted; ++second) {
            if (second == 45)
                perform("network good");
            for (const char *button : {"modalConnectionError/retry", "modalMessage/okay", "continue"})
                if (!sight::find(button, sight::isWithinReach).empty())
                    stage.driver().tap(button);
            perform("wait 1");
        }
        ASSERT_EQ(completions, wanted) << stage.driver().tree();
    };
    signIn("--player awaited");
    // Unreadable answers log this error, which is expected here and so allowed beforehand.
    perform("allow Error parsing server response; network " + GetParam());
    visit();
    confirmUntilCompleted(1);
    perform("network good");
    visit();
    confirmUntilCompleted(2);
    // The exact amounts show that the rewards were paid once: a second payment would raise them, a
    // lost one would leave them lower.
    perform("row users level = 11; row currencies 1 amount = 132; tap buttonPlay; gone modalLobby");
}
// The values become test names, for which GoogleTest accepts only letters and digits, so they are
// single words.
INSTANTIATE_TEST_SUITE_P(Networks, TroubledLobbyTest,
                         testing::Values("gone", "late", "silent", "failing", "refusing", "nonsense"),
                         [](const auto &test) { return test.param; });

TEST_F(LobbyTest, PlayWaitsForTheHookAndWorksAgainAfterAHalt) {
    signIn();
    visit();
    int runs = 0;
    lobby()->hookBeforePlay.add(
        nobody, [&](const Hook::Ref &run) { ++runs, hold = run; }, -5);
    perform("tap buttonPlay; wait 1");
    // A second try while the first is held must not run the hook again.
    lobby()->tapPlay();
    EXPECT_EQ(runs, 1);
    EXPECT_TRUE(lobby()->isPaused());
    // A halt gives the button back. Only resume() leads on into the game.
    hold->halt();
    perform("tap buttonPlay; wait 1");
    ASSERT_EQ(runs, 2);
    hold->resume();
    perform("gone modalLobby; wait 1");
    EXPECT_TRUE(game());
}

TEST_F(LobbyTest, ShowsTheStandingThatAWinHasBrought) {
    // Starts the stage afresh without signIn(), as no requests or steps are looked at.
    perform("options --template contexts/contextMain --player regular --level 901; wait 2; tap buttonPlay");
    perform("play all; result; tap buttonLobby; until buttonPlay; wait 3");
    EXPECT_GT(tierProgress(), 0);
    EXPECT_TRUE(isDrawn("tournament/emblem"));
}

TEST_F(LobbyTest, ShowsTheStandingThatWaitingPointsHaveBrought) {
    perform("options --template contexts/contextMain --player regular; wait 2; own currencies 5 700");
    // The points are shown by an animation, and the bar is read once that has gone.
    perform("until SharedAnimatedLeaderboard/container; gone SharedAnimatedLeaderboard; wait 2");
    EXPECT_GT(tierProgress(), 0);
}

// The state leaves the scenery and takes away buttons and hand. Going back to StateActive has to
// restore them.
TEST_F(LobbyTest, TheLookOfTheBackgroundIsEmpty) {
    perform("options --template contexts/contextMain --player regular; until buttonEvents");
    lobby()->toStateByName("StateBackground");
    perform("wait 0.1; gone buttonEvents; gone hand");
    lobby()->toStateByName("StateActive");
    perform("until buttonEvents");
}

TEST_F(LobbyTest, OpensItsPlacesAndTheirButtonsWinByWin) {
    signIn("");
    // The number is how many wins it takes. At three wins the time prizes are drawn, as they need
    // two, but the missions aren't, as they need four.
    const std::pair<const char *, int> openings[] = {{"placeTournament/tournament", 1},
                                                     {"buttonTournament", 1},
                                                     {"levelArc/rope", 1},
                                                     {"sharedTimePrizes/StateNotReady", 2},
                                                     {"buttonMissions", 4},
                                                     {"placeEventBanner/title", 5},
                                                     {"buttonPuzzle", 6}};
    for (const int wins : {0, 1, 2, 3, 4, 5, 6}) {
        Game::Me()->getRowSet("stats")->get({"wins"})->set("c", wins);
        visit();
        for (const auto &[name, needed] : openings)
            EXPECT_EQ(isDrawn(name), wins >= needed) << name << " at " << wins;
    }
}

TEST_F(LobbyTest, MarksOnlyACardBackThatIsEarnedAndNeitherOwnedNorSeen) {
    signIn("");
    // The requirement of the first unlock is met by a new player and that of the twentieth isn't,
    // so 901 is earned and 902 is not.
    const Value met = TypeSelect::Select("feature_unlocks", 1)->getRaw("req_ml");
    const Value unmet = TypeSelect::Select("feature_unlocks", 20)->getRaw("req_ml");
    TypeSelect::append("achievements",
                       {{"901", ValueMap{{"id", 901}, {"name", ""}, {"description", ""}, {"requires", met}}},
                        {"902", ValueMap{{"id", 902}, {"name", ""}, {"description", ""}, {"requires", unmet}}}});
    // Each of the first three cases has one thing against the mark: not earned, already owned,
    // already seen. Only the last has none.
    struct Case {
        int achievement, owned, seen;
        bool marked;
    };
    for (const Case &each : {Case{902, 0, 0, false}, {901, 1, 0, false}, {901, 0, 1, false}, {901, 0, 0, true}}) {
        setCell("card_backs", 2, "achievement", each.achievement);
        const auto mine = Game::Me()->getRowSet("card_backs")->getOrCreate({2});
        mine->set("owned", each.owned);
        mine->set("seen", each.seen);
        visit();
        EXPECT_EQ(isDrawn("newCardBack"), each.marked) << each.achievement << each.owned << each.seen;
    }
    // Looking at the card backs once counts as having seen them, so the mark goes.
    perform("tap placeMe/cardBack; tap buttonBack; wait 1");
    EXPECT_FALSE(isDrawn("newCardBack"));
}

} // namespace
