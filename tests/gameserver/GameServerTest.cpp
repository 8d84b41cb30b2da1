#include "engine/base/Time.h"
#include "engine/value/Json.h"
#include "tests/gameserver/Client.h"

#include <gtest/gtest.h>

using engine::Value;
using engine::ValueList;
using engine::ValueMap;
using gameserver::GameServer;

namespace {

GameServer::Setup setup() {
    return {.assets = engine::Folder::resources().path("gameserver"),
            .players = {},
            .signature = Client::signature,
            .chat = "ws://host",
            .trustsServices = false};
}

class GameServerTest : public testing::Test {
protected:
    GameServer server{setup()};
    Client client{server};
};

} // namespace

TEST(SignatureTest, IsTheSameAsTheClients) {
    const std::vector<engine::HttpField> fields{
        {"groupId", "7"}, {"c", "AdventPayout"}, {"auth", "abc"},    {"v", "1.7"},
        {"b", "1"},       {"_t", "1700000000"},  {"sig", "whatever"}};
    EXPECT_EQ(Client::signature.of(fields), "f4def764");
}

TEST_F(GameServerTest, SignsAPlayerInAndSendsTheTables) {
    client.start();
    EXPECT_EQ(client.id(), "1001");
    EXPECT_GT(client.tables().size(), 10u);
    EXPECT_EQ(client.coins(), 200);
    EXPECT_EQ(client.number("stats", "sessions", "c"), 1);
}
