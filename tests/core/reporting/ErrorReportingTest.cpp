/*
 * Provokes errors in a running game and reads the ErrorLog commands that reach the scripted
 * server. Errors come in through the log, through a guarded null dereference or straight through
 * ErrorOccured. Each test then calls reports(), which lets time pass, keeps the latest report in
 * last and command, and returns how many came.
 */
#include "core/reporting/ErrorReporting.h"
#include "core/contexts/Game.h"
#include "data/tables/TypeSelect.h"
#include "engine/value/Digest.h"
#include "engine/value/Json.h"
#include "tests/support/GameTest.h"

using namespace engine;

class ErrorReportingTest : public GameTest {
protected:
    // Entering the game sends commands of its own; they are forgotten here so that the tests start
    // from an empty record.
    void SetUp() override {
        enter();
        server.asked.clear();
    }
    // The reports that came of it.
    int reports() {
        // The reports need time to reach the server, hence the step before counting. Clearing the
        // record at the end makes each call count only what came since the one before.
        player.step(2);
        const int count = server.count("ErrorLog");
        last = json::decode(server.parameter("ErrorLog", "details"));
        command = server.parameter("ErrorLog", "command");
        server.asked.clear();
        return count;
    }

    Value last;
    std::string command;
};

TEST_F(ErrorReportingTest, TellsTheServerWhatWentWrongAndWhere) {
    log::plain("a step before");
    log::error("the wagon is stuck");
    EXPECT_EQ(reports(), 1);
    EXPECT_EQ(command, "[C] the wagon is stuck");
    EXPECT_EQ(last["type"].text(), "Error");
    EXPECT_EQ(last["context"].text(), "contextWelcome");
    EXPECT_EQ(last["_game"].text(), "pellwick");
    EXPECT_EQ(last["_session"].integer(), 0);
    EXPECT_NE(last["logHistory"].text().find("a step before"), std::string::npos);
    // The scene travels as base64 around JSON in which objects are nested by name.
    const Value screen = json::decode(*digest::base64Decode(last["heirarchy"].text()));
    EXPECT_TRUE(screen["Game"]["contextWelcome"]["logo"].isText());
}

TEST_F(ErrorReportingTest, TellsMissingObjectsApartByWhereTheyWereUsed) {
    std::vector<std::string> commands;
    // The plus turns each lambda into a plain function pointer; without it the two would differ in
    // type and could not share a list.
    for (const auto mistake : {+[] { Ref<SceneObject>()->destroy(); }, +[] { Ref<SceneObject>()->toFront(); }}) {
        guarded(mistake);
        EXPECT_EQ(reports(), 1);
        EXPECT_TRUE(command.starts_with("[C] [NR]")) << command;
        EXPECT_NE(last["condition"].text().find("NullReferenceException"), std::string::npos);
        commands.push_back(command);
    }
    EXPECT_NE(commands[0], commands[1]);
}

TEST_F(ErrorReportingTest, DoesntFloodTheServer) {
    // Only an error equal to the one just before it is dropped: a, a, b, a gives three reports.
    // The warning adds none.
    for (const char *error : {"a", "a", "b", "a"})
        ErrorReporting::ErrorOccured(error, LogLevel::Error);
    log::warning("careful");
    EXPECT_EQ(reports(), 3);
    // Three reports have gone already, so seven of these twenty make ten and the other thirteen
    // are dropped. After the change of context below, reports go out again.
    for (int i = 0; i < 20; ++i)
        ErrorReporting::ErrorOccured(std::to_string(i), LogLevel::Exception);
    EXPECT_EQ(reports(), 7);
    Game::Singleton()->toContext("contextWelcome");
    ErrorReporting::ErrorOccured("again", LogLevel::Error);
    EXPECT_EQ(reports(), 1);

    // An entry of ignored_errors silences messages that contain it, so "dust" also stops the
    // longer sentence below.
    TypeSelect::registerTable(std::make_shared<TypeTable>(
        "settings", json::decode(R"({"1": {"name": "ignored_errors", "value": "[\"dust\", \"\"]"}})").map()));
    log::error("there is dust on the road");
    EXPECT_EQ(reports(), 0);
    // With 30,000 characters of extra text the report still goes out, but leaves its log history
    // behind.
    ErrorReporting::ErrorOccured("long", LogLevel::Error, -1, std::string(30000, 'x'));
    EXPECT_EQ(reports(), 1);
    EXPECT_FALSE(last.map().has("logHistory"));
}
