/*
 * Logs events before, between and after two deliveries of server settings, then pops what was
 * collected. An event passes if its name is in the list for its type, and a stat if it is in the
 * list under Stat. Popped events carry the distribution platform and build beside their own data.
 */
#include "core/reporting/BigData.h"

#include "core/config/Config.h"
#include "core/reporting/StatsLog.h"
#include "server/requests/RequestQueue.h"
#include "tests/support/ServerTest.h"

using namespace engine;

namespace {

class BigDataTest : public ServerTest {
protected:
    // Both lists are encoded a second time because the settings table keeps them as text: the
    // value is a JSON string that itself holds JSON.
    void allow(const std::string &events, const std::string &stats) {
        apply(R"({"ins": [{"0": "TypeSet", "table": "settings", "data": {
            "1": {"id": 1, "name": "BigData_logs", "value": )" +
              json::encode(events) + R"(},
            "2": {"id": 2, "name": "client_stats_allowed", "value": )" +
              json::encode(stats) + "}}}]}");
    }
};

} // namespace

TEST_F(BigDataTest, CollectsOnlyWhatTheServerWants) {
    using Type = BigData::Log_type;
    RequestQueue::hold(); // nothing takes the events along
    Helpers::BigDataLog(Type::Client, "EventOpen", "", {});
    Config::setDistributionPlatform(DistributionPlatform::GooglePlay);
    // Nothing logged before the first settings turns up in the results: it is dropped rather than
    // kept until the lists come.
    Helpers::BigDataLog(Type::Client, "EventOpen", "early", {});
    StatsLog::Log("jumps");
    allow(R"({"Client": ["EventOpen"], "QA": 5})", R"({"Stat": ["jumps"]})");
    // Only this one of the four passes. EventOpenToo merely begins like a listed name, QA has a
    // number where a list belongs, and Modals has no entry.
    Helpers::BigDataLog(Type::Client, "EventOpen", "", {{"x", 1}});
    Helpers::BigDataLog(Type::Client, "EventOpenToo", "", {});
    Helpers::BigDataLog(Type::QA, "EventOpen", "", {});
    Helpers::BigDataLog(Type::Modals, "EventOpen", "", {});
    StatsLog::Log("jumps");
    StatsLog::Log("falls");
    allow(R"({"Client": []})", R"({"Stat": []})");
    Helpers::BigDataLog(Type::Client, "EventOpen", "late", {});
    EXPECT_EQ(BigData::PopEvents(),
              R"([{"_type":"EventOpen_","data":"{\"x\":1,\"distro\":\"Android\",\"build\":\"1.7.1\"}"},)"
              R"({"_type":"EventOpen_late","data":"{\"distro\":\"Android\",\"build\":\"1.7.1\"}"}])")
        << "the lists are read once";
    EXPECT_EQ(StatsLog::PopEvents(), R"(["jumps"])");
    // Popping also empties, so a second pop gives two empty lists.
    EXPECT_EQ(BigData::PopEvents() + StatsLog::PopEvents(), "[][]");
}
