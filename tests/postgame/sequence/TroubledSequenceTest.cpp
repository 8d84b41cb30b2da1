#include "contract/Currency.h"
#include "data/markup/Amounts.h"
#include "data/markup/MarrowenMLNode.h"
#include "game/powerups/PowerupManager.h"
#include "postgame/report/ChestManager.h"
#include "postgame/report/RewardManager.h"
#include "server/requests/ServerRequest.h"
#include "tests/postgame/sequence/SequenceTest.h"

using namespace engine;

namespace {

// A moment after a game, by what is on the screen then.
struct Moment {
    const char *name;
    const char *object; // null for the moment at which the report leaves
    bool won;
    bool reported;
};

constexpr Moment quickDraw{"QuickDraw", "sharedPostGameQuickDraw", true, false},
    wellDone{"WellDone", "sharedPostGameWellDone", true, false}, cashOut{"CashOut", "sharedOneUpText", true, false},
    offer{"Offer", "modalPostGameAdPlacement", true, false}, report{"Report", nullptr, true, false},
    doubling{"Doubling", "sharedPostGameDoublePoints", true, true},
    leaderboard{"Leaderboard", "SharedAnimatedLeaderboard", true, true},
    tier{"Tier", "sharedPostGameTierProgress", true, true}, chest{"Chest", "sharedPostGameChest", true, true},
    ring{"Ring", "sharedPostGameStreakReward", true, true}, choice{"Choice", "modalPostGameNext", true, true},
    fuse{"Fuse", "modalPostGameAdPlacement", false, false},
    lossDoubling{"LossDoubling", "sharedPostGameDoublePoints", false, true};

struct Trouble {
    Moment moment;
    std::string kind; // "killed", or a network
};

void PrintTo(const Trouble &trouble, std::ostream *out) {
    *out << trouble.moment.name << "_" << trouble.kind;
}

std::vector<Trouble> troubles() {
    std::vector<Trouble> all;
    for (const Moment &moment : {quickDraw, wellDone, cashOut, offer, report, doubling, leaderboard, tier, chest, ring,
                                 choice, fuse, lossDoubling})
        for (const char *kind : {"killed", "gone"})
            all.push_back({moment, kind});
    // Before each of the two commands.
    for (const Moment &moment : {offer, doubling, fuse, lossDoubling})
        for (const char *kind : {"late", "silent", "failing", "refusing", "nonsense"})
            all.push_back({moment, kind});
    return all;
}

class TroubledSequenceTest : public SequenceTest, public testing::WithParamInterface<Trouble> {
protected:
    // With every step that can follow it.
    void endRichGame(bool won) {
        perform("options --template contexts/contextMain --level 901 --player regular --time " + std::string(saturday));
        perform("setting quickdraw_unlock_count 0; setting post_game_show_tier_progress 1");
        perform("setting post_game_video_wait_time 0; open contexts/contextPlay; play 0");
        gemsBefore = held("currencies", "1");
        Game::Context<ChestManager>()->giveChest();
        Game::Context<RewardManager>()->addToStampedeML(
            MarrowenML::Make(ValueList{Helpers::AmountToken("currencies", Currency::Gems, 1)}));
        won ? win() : lose(1000);
    }

    // Declines the video and asks for another try, as a player would, until the condition holds.
    bool goOnUntil(const std::function<bool()> &condition, double seconds) {
        for (double waited = 0; waited < seconds; waited += 0.25) {
            if (stage.driver().stepUntil(condition, 0.25))
                return true;
            if (isThere("buttonCancel") && stage.driver().until("buttonCancel", 0))
                perform("tap buttonCancel");
        }
        return false;
    }

    void reach(const Moment &moment) {
        if (!moment.object)
            reach(offer);
        ASSERT_TRUE(goOnUntil([&] { return moment.object ? isThere(moment.object) : RequestQueue::Busy(); }, 90));
    }

    // The network stays bad until it has met the sequence's next command, if one comes.
    void sufferNetwork(const std::string &kind) {
        perform("allow Error parsing server response; network " + kind);
        const auto isOver = [] { return !game() || isThere("modalPostGameNext"); };
        goOnUntil([&] { return isOver() || isThere("modalConnectionError"); }, 300);
        perform("network good");
        if (isThere("modalConnectionError"))
            perform("tap modalConnectionError/retry");
        perform("result");
        if (game())
            perform("tap buttonLobby");
    }

    int gemsBefore = 0;
};

TEST_P(TroubledSequenceTest, PaysOnceUnlessTheServerRefuses) {
    const auto &[moment, kind] = GetParam();
    endRichGame(moment.won);
    reach(moment);
    if (kind == "killed")
        perform("restart killed");
    else
        sufferNetwork(kind);
    ASSERT_TRUE(comes("modalLobby"));
    perform("wait 1");

    const int paid = held("currencies", "1") - gemsBefore;
    EXPECT_EQ(paid, moment.reported || kind != "refusing" ? 1 : 0);
    EXPECT_EQ(wins(), winsBefore + (moment.won ? paid : 0));
    EXPECT_EQ(shown(Currency::Gems), gemsBefore + paid);
    EXPECT_EQ(shown(Currency::Coins), held("currencies", "2"));
    perform("open contexts/contextPlay; play 1");
}

INSTANTIATE_TEST_SUITE_P(AtEachStep, TroubledSequenceTest, testing::ValuesIn(troubles()),
                         testing::PrintToStringParamName());

} // namespace
