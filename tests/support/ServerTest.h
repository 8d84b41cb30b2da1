#pragma once

#include "core/config/Config.h"
#include "core/contexts/Game.h"
#include "data/player/User.h"
#include "data/rows/DataInstructions.h"
#include "data/rows/MarrowenAuthorityServer.h"
#include "engine/net/Network.h"
#include "engine/value/Json.h"
#include "server/requests/ServerRequest.h"
#include "tests/support/EngineTest.h"

#include <deque>

// A signed-in player, and a game server in this process that does what the test says.
class ServerTest : public EngineTest {
protected:
    ServerTest() {
        apply(R"({"ins": [{"0": "ObjDef", "object": "user", "rowSets":
            {"users": [], "personal": [], "currencies": ["type"]}}]})");
        authority().auth = "abc";
        Game::setMe(user("7"));
        engine::Network::serve(Config::HostName, [this](const engine::HttpMessage &post) {
            posts.push_back(post);
            if (answers.empty())
                return engine::HttpAnswer{200, R"({"code": 1})"};
            const engine::HttpAnswer answer = answers.front();
            answers.pop_front();
            return answer;
        });
    }

    static MarrowenAuthorityServer &authority() { return MarrowenAuthorityServer::Singleton(); }
    static std::shared_ptr<User> user(const std::string &id) { return authority().get<User>(id); }
    static std::shared_ptr<MarrowenRow> row(const std::string &id = "7") {
        return user(id)->getRowSet("users")->getOrCreate({""});
    }
    static void apply(std::string_view answer) { DataInstructions::apply(engine::json::decode(answer).map()); }

    // The next answers, in the order of the posts; then the server agrees to everything.
    void answer(std::string content) { answers.push_back({200, std::move(content)}); }
    void fail(int times = 1) { answers.insert(answers.end(), times, {500, "{}"}); }
    void neverAnswer() { answers.push_back({200, "{}", std::numeric_limits<float>::infinity()}); }

    // What the server got so far, such as "GetMe EventSync".
    std::string commands() const {
        std::string all;
        for (const auto &post : posts)
            all += (all.empty() ? "" : " ") + std::string(post.field("c"));
        return all;
    }

    // A callback that notes "text=1 ", with the code of the answer, or "text? " without an answer.
    ServerRequest::Callback note(const std::string &text) {
        return [this, text](const ServerRequest::Ref &request) {
            notes += text + (request->parsed().isNone() ? "? " : "=" + std::to_string(request->code()) + " ");
        };
    }
    std::string takeNotes() { return std::exchange(notes, {}); }

    std::vector<engine::HttpMessage> posts;
    std::deque<engine::HttpAnswer> answers;
    std::string notes;
};
