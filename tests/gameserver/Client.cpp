#include "tests/gameserver/Client.h"

#include "contract/Requests.h"
#include "engine/value/Convert.h"
#include "engine/value/Digest.h"
#include "engine/value/Json.h"
#include "gameserver/store/Rows.h"

#include <gtest/gtest.h>

#include <unistd.h>

using engine::HttpMessage;
using engine::Value;
using engine::ValueMap;

const engine::Signature Client::signature{"PRE", "SUF"};

void Client::start() {
    ask("TypesGetCachable");
    signIn();
    ask("LogSession", {{"distro", "Dev"}, {"lang", "en"}, {"b", "1"}});
    ask("GetMe");
}

Value Client::signIn(const std::string &proof) {
    const std::string payload = engine::json::encode(
        ValueMap{{"Apple", ValueMap{{"isLoggedIn", 0}}},
                 {"DeviceID", ValueMap{{"isLoggedIn", 1}, {"userId", _device}, {"authKey", proof}}}});
    HttpMessage request{.method = "POST", .host = "host", .path = "/authPE.php", .fields = {}, .headers = {}};
    request.fields.push_back({"payload", engine::digest::base64Encode(payload)});
    request.headers.emplace_back(Requests::versionHeader, std::to_string(version));
    const Value answer = engine::json::decode(_server.answer(request).content);
    _id = engine::convert::toText(answer["userId"]);
    _key = engine::convert::toText(answer["auth"]);
    return answer;
}

HttpMessage Client::make(const std::string &command, const Fields &fields) const {
    HttpMessage request{.method = "POST", .host = "host", .path = "/index.php", .fields = {}, .headers = {}};
    for (const auto &[name, content] : fields)
        request.fields.push_back({name, content});
    for (const auto &[name, content] : Fields{{"c", command}, {"auth", _key}, {"v", "1.7"}, {"b", "1"}, {"_t", "1"}})
        request.fields.push_back({name, content});
    request.fields.push_back({"sig", signature.of(request.fields)});
    request.headers.emplace_back(Requests::versionHeader, std::to_string(version));
    return request;
}

Value Client::ask(const std::string &command, const Fields &fields) {
    static int requests = 0; // no two have the same id, whoever sends them, also from a forked process
    _last = make(command, fields);
    _last.headers.emplace_back("X-Request-Id", std::to_string(::getpid()) + "-" + std::to_string(++requests));
    return send(_last);
}

Value Client::report(const std::string &command, Fields fields) {
    const Fields nothing{{"points", "0"},        {"chest", "0"},           {"coinsFound", "0"},
                         {"streakReward", "[]"}, {"powerupRewards", "[]"}, {"quickDrawRewards", "0"},
                         {"stampedeMode", "0"}};
    for (const auto &field : nothing)
        if (std::ranges::find(fields, field.first, &Fields::value_type::first) == fields.end())
            fields.push_back(field);
    _server.withPlayer(std::stoll(_id), [](gameserver::Rows &rows, std::int64_t player) {
        if (gameserver::Row &game = rows.at({"server", player, "game", ""}); game.exists())
            game.add("started", -600);
    });
    return ask(command, fields);
}

Value Client::send(const HttpMessage &request) {
    const Value answer = engine::json::decode(_server.answer(request).content);
    EXPECT_GT(answer["time"].integer(), 0);
    apply(answer);
    return answer;
}

void Client::apply(const Value &answer) {
    std::map<std::string, std::map<std::string, ValueMap>> before;
    for (const Value &refreshed : answer["rowSets"].list())
        if (refreshed[0].text() == "user" && refreshed[1].text() == _id)
            before[std::string(refreshed[2].text())].swap(_rows[std::string(refreshed[2].text())]);
    for (const Value &instruction : answer["ins"].list()) {
        const std::string name = instruction["0"].text();
        const Value meta = instruction["meta"];
        if (name == "TypeSet")
            _tables[instruction["table"].text()] = instruction["data"].map();
        if (name == "TypeAppend")
            for (const auto [id, row] : instruction["data"].map())
                _tables[instruction["table"].text()].set(id, row);
        if (meta["object"].text() != "user" || meta["object_id"].text() != _id)
            continue;
        EXPECT_TRUE(meta.map().has("key"));
        if (name == "update")
            _rows[meta["row_set"].text()][meta["key"].text()] = instruction["data"].map();
        if (name == "delete")
            _rows[meta["row_set"].text()].erase(meta["key"].text());
    }
}

std::int64_t Client::number(const std::string &rowSet, const std::string &key, const std::string &column) const {
    const auto rows = _rows.find(rowSet);
    if (rows == _rows.end() || !rows->second.contains(key))
        return 0;
    return engine::convert::toInt64(rows->second.at(key)[column]);
}
