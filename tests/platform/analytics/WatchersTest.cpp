/*
 * Checks the parts of the game that watch the player's progress: buckets of A/B tests that change
 * settings and templates, metrics, milestones and conversions. A test signs in, changes the wins
 * on the server, in the game or in both, opens the main context, and then looks at the requests
 * sent and the cells stored. Whether a report is accepted depends on the server having the same
 * numbers, so the order of these changes matters.
 */
#include "core/config/Config.h"
#include "core/config/Settings.h"
#include "data/rows/MarrowenRow.h"
#include "data/tables/TypeTable.h"
#include "engine/draw/Image.h"
#include "engine/net/Network.h"
#include "engine/object/Resources.h"
#include "engine/services/Attribution.h"
#include "engine/services/Service.h"
#include "engine/services/SocialNetwork.h"
#include "server/commands/catalogue/SessionCommands.h"
#include "tests/support/Sight.h"
#include "tests/support/StagedGameTest.h"

using namespace engine;
using Texts = std::vector<std::string>;

namespace {

// A/B tests, milestones and conversions, with the shipped tables.
class WatchersTest : public StagedGameTest {
protected:
    // Signed in, with the lobby still to come.
    void signIn(const std::string &options = "") {
        perform("options --template dev/gallery " + options + "; wait 1");
        // Puts a recorder in front of the server that answered until now. It keeps a copy of that
        // handler and passes each request on, so answers stay the same while forms collects the
        // text that sent() searches.
        Network::serve(Config::HostName,
                       [this, server = *Network::server(Config::HostName)](const HttpMessage &request) {
                           for (const HttpField &field : request.fields)
                               forms += field.content + ' ';
                           return server(request);
                       });
    }
    void visit() { perform("open contexts/contextMain; wait 2"); }

    int sent(const std::string &text) const {
        int count = 0;
        // Moves on by one character after a hit, so overlapping hits would be counted too.
        for (auto place = forms.find(text); place != forms.npos; place = forms.find(text, place + 1))
            ++count;
        return count;
    }
    // On the server, and then in the game.
    void setWins(int wins) {
        stage.run().server().setCell("stats", "wins", "c", wins);
        guessWins(wins);
        perform("wait 1");
    }
    // Changes the game's own copy alone. The server keeps its number and can refuse a report built
    // on this one.
    static void guessWins(int wins) { (*Game::Me())["stats"]->get({"wins"})->set("c", wins); }
    void listJoins(const char *joins) {
        stage.run().server().setCell("personal", "", "bucket_joins", joins);
        ServerBase::GetMe(nullptr);
        perform("wait 1");
    }
    static Texts tokens() {
        Texts tracked;
        for (const auto &happening : Service<Attribution>::get().tracked)
            tracked.push_back(happening.token);
        return tracked;
    }
    static bool welcomesInGold() {
        // Compares the sprite objects themselves, not their names.
        return sight::find("buttonGuest", sight::isDrawn).at(0)->component<Image>()->sprite() ==
               Resources::load<Sprite>("ui/buttonGold");
    }

    std::string forms;
};

TEST_F(WatchersTest, ABucketChangesACellAndATemplate) {
    perform("options --player tested; until buttonGuest 20");
    EXPECT_EQ(Helpers::settingInt("hint_time"), 3);
    EXPECT_TRUE(welcomesInGold());
    perform("options --player regular; until buttonGuest 20");
    EXPECT_EQ(Helpers::settingInt("hint_time"), 6);
    EXPECT_FALSE(welcomesInGold());
}

TEST_F(WatchersTest, ALaterTestWinsAndAJoinedBucketStays) {
    signIn("--player tested");
    const auto bucket = [](int id, const char *cells) {
        return ValueMap{{"id", id}, {"type_overrides", cells}, {"prefab_overrides", "0"}};
    };
    TypeSelect::append("bucket_test_buckets",
                       {{"7", bucket(7, R"({"settings": {"1009": {"value": "9"}}})")}, {"8", bucket(8, "no JSON")}});
    // A join is a pair of test and bucket. Test 1 was joined before, so the new bucket 7 does not
    // replace the old one and the setting stays 3, not 9.
    listJoins("[[1,7]]");
    EXPECT_EQ(Helpers::settingInt("hint_time"), 3);
    listJoins("[[1,2],[2,7]]"); // the first pair is the one applied last
    EXPECT_EQ(Helpers::settingInt("hint_time"), 3);
    // The pair of test 2 now stands before that of test 1 and is applied after it, so 9 wins. The
    // unknown bucket 99, the pair without a bucket and the bucket whose cells are no JSON are
    // passed over.
    listJoins("[[3,99],[5],[2,7],[4,8],[1,2]]");
    EXPECT_EQ(Helpers::settingInt("hint_time"), 9);
}

TEST_F(WatchersTest, ReportsTheMetricsThatChanged) {
    signIn("--player tested");
    visit();
    EXPECT_EQ(sent("BucketTestingUpdate"), 0);
    setWins(4);
    // The level is set on the server and in the game, as setWins does for wins.
    stage.run().server().setCell("users", "", "level", 3);
    Game::Me()->getRowSet("users")->first()->set("level", 3);
    visit();
    perform("wait 30");
    // Two metrics go out in one report. The first number of each pair is the place, stored as
    // bt_m0 and bt_m1, and the second is the metric's id.
    EXPECT_EQ(sent("0.1,1.2"), 1);
    EXPECT_EQ(held("personal", "", "bt_m0"), 4);
    EXPECT_EQ(held("personal", "", "bt_m1"), 1);
    // Nothing has changed since, so more time brings no second report.
    perform("wait 30");
    EXPECT_EQ(sent("BucketTestingUpdate"), 1);
}

TEST_F(WatchersTest, ReportsNoMetricsWhileAReportIsOnItsWay) {
    signIn("--player tested");
    visit();
    perform("open dev/gallery");
    setWins(4);
    // The report hangs on the connection dialog for over a minute. Reports piled up meanwhile
    // would reach the server after the retry and raise the count above 1.
    perform("network gone; until modalConnectionError 120; wait 65; network good; tap retry; wait 1");
    EXPECT_EQ(held("personal", "", "bt_m0"), 4);
    EXPECT_EQ(sent("BucketTestingUpdate"), 1);
}

TEST_F(WatchersTest, TellsOfEachMilestoneAndConversionOnceWithTheTokensOfItsStore) {
    for (const std::string store : {"", "amazon-"}) {
        signIn(store.empty() ? "--platform GooglePlay" : "--platform AmazonApps");
        setWins(5);
        visit();
        EXPECT_EQ(held("personal", "", "player_milestone"), 2);
        EXPECT_EQ(tokens(), Texts{store + "first-win"});
        EXPECT_EQ(std::ranges::count(Service<SocialNetwork>::get().events, "five_wins"), 1);
        perform("tap modalLoginRewards/claim; gone modalLoginRewards");

        perform("open dev/gallery");
        // Wins pass 10 and 50 in one step and then reach 100, yet each token is tracked a single
        // time.
        setWins(50);
        setWins(100);
        visit();
        EXPECT_EQ(tokens(), (Texts{store + "first-win", store + "ten-wins", store + "fifty-wins"}));
        // After a restart conversion 1 must not be claimed again, while conversion 2 rises to 2,
        // but not before the sale has been closed.
        perform("restart; wait 1");
        visit();
        EXPECT_EQ(held("player_conversions", "2", "conversion_count"), 1) << "it waits for the lobby's pop-ups";
        perform("tap modalSaleMainQueue/close; wait 2");
        EXPECT_EQ(held("player_conversions", "1", "conversion_count"), 1);
        EXPECT_EQ(held("player_conversions", "2", "conversion_count"), 2);
    }
}

TEST_F(WatchersTest, TriesARefusedReportAgainWithTheNextProgress) {
    signIn();
    visit();
    // The server still has the old wins, so it refuses the reports. The step to 11 comes too soon
    // to send them again.
    guessWins(10);
    perform("wait 1");
    guessWins(11);
    perform("wait 1");
    EXPECT_EQ(sent("PlayerMilestone"), 1) << "it cools down";
    EXPECT_EQ(sent("PlayerConversionClaim"), 2);
    EXPECT_EQ(held("personal", "", "player_milestone"), 0);
    perform("wait 10");
    // Now both sides have 12 wins and the pause is over, so the same reports are accepted.
    setWins(12);
    EXPECT_EQ(held("personal", "", "player_milestone"), 2);
    EXPECT_EQ(held("player_conversions", "1", "conversion_count"), 1);
}

} // namespace
