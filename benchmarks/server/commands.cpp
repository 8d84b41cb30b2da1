// What a command costs the frames that send it and deal with its answer, without the network between them.
#include "benchmarks/Figure.h"
#include "core/config/Config.h"
#include "data/rows/MarrowenAuthorityServer.h"
#include "engine/base/Static.h"
#include "engine/net/Network.h"
#include "engine/object/Loop.h"
#include "engine/value/Json.h"
#include "server/commands/catalogue/GameCommands.h"

namespace {

// The report of a won game, with an answer that changes three rows.
void reportWin(benchmark::State &state) {
    auto &server = MarrowenAuthorityServer::Singleton();
    server.addDef("user", engine::json::decode(R"({"users": [], "currencies": ["type"]})").map());
    server.auth = "abc";
    std::string rows;
    for (const char *key : {"1", "2", "7"})
        rows += std::string(rows.empty() ? "" : ",") +
                R"({"0": "update", "meta": {"object": "user", "object_id": "5", "row_set": "currencies", "key": ")" +
                key + R"("}, "data": {"type": )" + key + R"(, "amount": 500}})";
    engine::Network::serve(Config::HostName, [answer = R"({"code": 1, "ins": [)" + rows + "]}"](const auto &) {
        return engine::HttpAnswer{200, answer, 0};
    });
    for (auto _ : state) {
        bool isAnswered = false;
        Server::GameAfterWin({.points = 12000, .chest = 1, .coinsFound = 250, .collectionPieces = {{3, 12}, {3, 7}}},
                             [&](const ServerRequest::Ref &) { isAnswered = true; });
        while (!isAnswered)
            engine::Loop::frame(0.02);
    }
    engine::StaticState::resetAll();
}
FIGURE(reportWin, 0.1);

} // namespace
