// The server as a scripted client sees it: from the first start to the pay of a game, and whatever goes wrong between.
#include "contract/AnswerCode.h"
#include "engine/net/HttpRequest.h"
#include "engine/net/WebSocket.h"
#include "engine/value/Convert.h"
#include "engine/value/Json.h"
#include "gameserver/Limits.h"
#include "gameserver/store/Database.h"
#include "gameserver/store/Rows.h"
#include "tests/gameserver/Client.h"
#include "tests/support/EngineTest.h"

#include <gtest/gtest.h>

#include <csignal>
#include <filesystem>
#include <fstream>
#include <sys/wait.h>
#include <unistd.h>

using engine::Value;
using engine::ValueList;
using engine::ValueMap;
using gameserver::GameServer;

namespace {

GameServer::Setup setup(std::string players = {}) {
    return {.assets = engine::Folder::resources().path("gameserver"),
            .players = std::move(players),
            .signature = Client::signature,
            .chat = "ws://host",
            .isInsideGame = false};
}

class GameServerTest : public EngineTest {
protected:
    // Two gems as a reward, in the form that the client reports.
    static std::string reward(const std::string &rowSet, const std::string &key, int count) {
        return engine::json::encode(ValueList{ValueMap{{"type", "cell"},
                                                       {"rowSet", rowSet},
                                                       {"rowKey", key},
                                                       {"column", "amount"},
                                                       {"operator", "+="},
                                                       {"target", count}}});
    }

    GameServer server{setup()};
    Client client{server};
};

} // namespace

TEST_F(GameServerTest, StartsANewPlayer) {
    client.start();
    EXPECT_EQ(client.id(), "1001");
    EXPECT_EQ(client.coins(), 200);
    EXPECT_EQ(client.number("stats", "sessions", "c"), 0);
    EXPECT_EQ(client.ask("TermsAccept")["code"].integer(), 1);
    EXPECT_EQ(client.number("personal", "", "tos_accepted"), 1);

    Client sameDevice(server), otherDevice(server, "other");
    sameDevice.start();
    otherDevice.start();
    EXPECT_EQ(sameDevice.id(), "1001");
    EXPECT_EQ(sameDevice.number("stats", "sessions", "c"), 1);
    EXPECT_EQ(otherDevice.id(), "1002");
}

TEST_F(GameServerTest, SendsOnlyTheTablesThatTheClientLacks) {
    const Value hashes = client.ask("TypesGetCachable")["hashes"];
    EXPECT_EQ(client.tables().size(), hashes.map().size());
    Client::Fields known;
    for (const auto [table, hash] : hashes.map())
        known.emplace_back(std::string(table) + "_hash", table == "levels" ? "old" : std::string(hash.text()));
    std::vector<std::string> sent;
    const Value answer = client.ask("TypesGetCachable", known);
    for (const Value &instruction : answer["ins"].list())
        if (instruction["0"].text() == "TypeSet")
            sent.push_back(instruction["table"].text());
    EXPECT_EQ(sent, std::vector<std::string>{"levels"});
    EXPECT_EQ(answer["hashes"].map().size(), hashes.map().size());
}

TEST_F(GameServerTest, StopsOlderGamesOnlyAtTheirStart) {
    const auto stops = [&] { return client.ask("TypesGetCachable").map().has("old_version"); };
    EXPECT_FALSE(stops());
    client.version = 0;
    EXPECT_TRUE(stops());
    client.signIn();
    EXPECT_FALSE(stops()) << "it was running when the server became newer";
}

TEST_F(GameServerTest, RefusesWhatItMustNotDo) {
    client.start();
    struct Case {
        const char *command;
        Client::Fields fields;
        const char *reason;
    };
    const std::vector<Case> cases{
        {"Abracadabra", {}, "unknown command"},
        {"", {}, "unknown command"},
        {"EditorOpen", {}, "for developers only"},
        {"GameAfterWin", {{"coinsFound", "50"}}, "no game is running"},
        {"PlayerLevelUp", {}, "not enough experience"},
        {"PlayerConvertXP", {}, "no experience is waiting"},
        {"PocketBuy", {{"pocketType", "4"}}, "this pocket isn't empty"},
        {"PocketBuy", {{"pocketType", "10"}}, "no such pocket card"},
        {"CardBackSet", {{"cardBackType", "2"}}, "not owned"},
        {"CardBackSet", {}, "broken form: cardBackType"},
        {"StatsLog", {{"stat", "taps"}, {"statAmount", "9223372036854775807"}}, "broken form: statAmount"},
        {"CurrencyTopUp", {{"map", "{\"10\":"}}, "broken form: map"},
        {"Batch", {{"batches", "[{\"c\":"}}, "broken form: batches"},
        {"Batch", {}, "broken form: batches"},
        {"CollectionConvert", {{"collectionConversionType", "1"}}, "nothing is waiting"},
        {"CardBackUnlock", {{"cardBackType", "2"}}, "not earned"},
        {"PlayerMilestone", {}, "not reached"},
        {"PlayerConversionClaim", {{"conversionId", "1"}}, "not reached"},
        {"CardBackUnlock", {{"cardBackType", "999"}}, "no such offer"},
        {"CurrencyTopUp", {{"map", "{\"10\":\"-5\"}"}}, "not for sale"},
        {"CurrencyTopUp", {{"map", "{\"1\":\"5\"}"}}, "not for sale"},
        {"TutorialSeen2", {{"tutorial", "chat_key"}}, "no such mark"},
        {"StatsLog", {{"stat", "wins"}, {"statAmount", "1000"}}, "no such statistic"},
    };
    for (const Case &one : cases) {
        const Value answer = client.ask(one.command, one.fields);
        EXPECT_LE(answer["code"].integer(), 0) << one.command;
        EXPECT_EQ(answer["refused"].text(), one.reason) << one.command;
    }
    engine::HttpMessage forged = client.make("TermsAccept", {});
    forged.fields[0].content = "ChatKeyReset";
    EXPECT_EQ(client.send(forged)["refused"].text(), "wrong signature");
    EXPECT_EQ(Client(server).ask("GetMe")["refused"].text(), "not signed in");
    client.ask("GetMe");
    EXPECT_EQ(client.coins(), 200);
    EXPECT_EQ(client.number("users", "", "card_back"), 1);
}

// Anybody can send nonsense to a server for others, and nothing of it is logged. Inside a game only the game itself
// can.
TEST_F(GameServerTest, LogsTheMistakesOfItsOwnGame) {
    GameServer::Setup inside = setup();
    inside.isInsideGame = true;
    GameServer own(inside);
    for (GameServer *one : {&server, &own}) {
        Client sender(*one);
        sender.start();
        sender.ask("Abracadabra");
        sender.ask("CardBackSet", {{"cardBack", "2"}});
        sender.ask("CardBackSet", {{"cardBackType", "2"}}); // refused too, but the player may have been late
    }
    EXPECT_EQ(std::exchange(complaints, {}),
              (std::vector<std::string>{"the game server has no handler for the command Abracadabra",
                                        "CardBackSet was refused: broken form: cardBackType"}));
}

// In a server for others, players whose rows can still be read would go on, and the rest would be shut out.
TEST_F(GameServerTest, ADamagedPlayersFileStopsAServerButNoGame) {
    const engine::Folder &folder = engine::Folder::persistent();
    const std::string path = folder.path("players.db");
    {
        GameServer before(setup(path));
        for (const char *device : {"Ann", "Bob", "Cid", "Dan"})
            Client(before, device).start();
    }
    std::string content = folder.read("players.db").value();
    const std::size_t middle = content.size() / 8192 * 4096;
    content.replace(middle, 8192, 8192, '\xff');
    folder.write("players.db", content);
    try {
        GameServer{setup(path)};
        ADD_FAILURE() << "it started";
    } catch (const std::runtime_error &damage) {
        EXPECT_NE(std::string(damage.what()).find("sqlite3 '" + path + "' .dump"), std::string::npos) << damage.what();
    }
    EXPECT_TRUE(folder.read("players.db") == content);

    GameServer::Setup inside = setup(path);
    inside.isInsideGame = true;
    GameServer own(inside);
    EXPECT_TRUE(folder.exists("players.db.damaged"));
    EXPECT_EQ(std::exchange(complaints, {}).size(), 1u);
}

TEST_F(GameServerTest, KeepsThePlayerOfAGameWhoseFileComesLater) {
    const engine::Folder &folder = engine::Folder::persistent();
    GameServer::Setup inside = setup(folder.path("later/players.db"));
    inside.isInsideGame = true;
    for (int starts = 0; starts < 2; ++starts) {
        GameServer own(inside);
        Client player(own);
        player.start();
        EXPECT_EQ(player.number("stats", "mobile_sessions", "c"), starts);
        folder.create("later");
        player.ask("LogSession", {{"distro", "GooglePlay"}});
    }
}

// What can be saved of a damaged file may lack any of its tables.
TEST_F(GameServerTest, GivesANewcomerNoIdThatASavedFileStillNames) {
    const std::pair<const char *, const char *> tables[] = {{"players", "DELETE FROM players"},
                                                            {"rows", "DELETE FROM rows"},
                                                            {"credentials", "DELETE FROM credentials"},
                                                            {"keys", "DELETE FROM keys"}};
    for (const auto &[saved, ignored] : tables) {
        SCOPED_TRACE(saved);
        const std::string path = engine::Folder::persistent().path(saved);
        {
            GameServer before(setup(path));
            Client(before, "Ann").start();
        }
        for (const auto &[table, empty] : tables)
            if (table != saved)
                gameserver::Database(path).run(empty);
        GameServer after(setup(path));
        Client newcomer(after, "Bob");
        newcomer.start();
        EXPECT_EQ(newcomer.id(), "1002");
    }
}

TEST_F(GameServerTest, KeepsAGameRunningWhoseReportIsBroken) {
    client.start();
    client.ask("GameBefore");
    EXPECT_EQ(client.ask("GameAfterWin", {{"coinsFound", "45"}})["code"].integer(), 0);
    EXPECT_EQ(client.report("GameAfterWin", {{"coinsFound", "45"}, {"points", "many"}})["code"].integer(), 0);
    for (const std::string &reward : {std::string("[{"), "[" + std::string(gameserver::limits::rowSize, ' ') + "]"})
        EXPECT_EQ(client.report("GameAfterWin", {{"coinsFound", "45"}, {"streakReward", reward}})["code"].integer(), 0);
    EXPECT_EQ(client.coins(), 200);
    EXPECT_EQ(client.report("GameAfterWin", {{"coinsFound", "45"}, {"points", "20000"}})["code"].integer(), 1);
    EXPECT_EQ(client.coins(), 245);
    const Value board = client.ask("EventAnimatedLeaderboard", {{"eventType", "2"}, {"pointsEarned", "1.5E+04"}});
    EXPECT_EQ(board["prevScore"].integer(), 5000);
}

TEST_F(GameServerTest, SendsTheTrueRowsWithARefusal) {
    client.start();
    client.ask("GameBefore");
    while (client.number("power_ups", "11", "amount") > 0)
        client.ask("GamePowerupUse", {{"powerUpType", "11"}, {"powerUpUses", "1"}});
    const Value answer = client.ask("GamePowerupUse", {{"powerUpType", "11"}, {"powerUpUses", "1"}});
    EXPECT_EQ(answer["code"].integer(), 0);
    EXPECT_EQ(answer["ins"][0]["meta"]["row_set"].text(), "power_ups");
    EXPECT_EQ(answer["ins"][0]["data"]["amount"].integer(), 0);
}

TEST_F(GameServerTest, PaysAGameOnceThoughItsAnswerGotLost) {
    client.start();
    const Value game = client.ask("GameBefore");
    EXPECT_TRUE(client.tables().at("levels").has(std::to_string(game["level_type"].integer())));
    EXPECT_TRUE(game["friendsCompleted"].isList());

    const Client::Fields report{{"points", "12000"},
                                {"chest", "0"},
                                {"cardsRemaining", "3"},
                                {"coinsFound", "45"},
                                {"streakReward", reward("currencies", "1", 1'000'000)},
                                {"powerupRewards", reward("users", "dev", 1)},
                                {"quickDrawRewards", "2"},
                                {"stampedeMode", "1"}};
    clock.step(60);
    const Value first = client.ask("GameAfterWin", report);
    const Value again = client.askAgain();
    EXPECT_EQ(first["code"].integer(), 1);
    EXPECT_EQ(engine::json::encode(first), engine::json::encode(again));
    EXPECT_EQ(client.ask("GameAfterWin", report)["code"].integer(), 0);

    client.ask("GetMe");
    EXPECT_EQ(client.coins(), 245);
    EXPECT_EQ(client.number("currencies", "1", "amount"), 22); // no more than was offered
    EXPECT_EQ(client.number("currencies", "5", "amount"), 50); // the other half lay on the cards
    EXPECT_EQ(client.number("power_ups", "10", "amount"), 6);  // the second quick draw
    EXPECT_EQ(client.number("stats", "wins", "c"), 1);
    EXPECT_EQ(client.number("stats", "highest_daily_score", "c"), 12000);
    EXPECT_EQ(client.number("users", "", "streak"), 1);
    EXPECT_EQ(first["oldTotalScore"].integer(), 0);
    EXPECT_EQ(first["totalScore"].integer(), 12000);
    EXPECT_EQ(first["tierInfo"]["status"]["score"].integer(), 12000);
}

TEST_F(GameServerTest, ChargesCoinsThatWereSpentInAGame) {
    client.start();
    const auto spend = [&] {
        client.ask("GameBefore");
        for (int use = 0; client.number("power_ups", "10", "amount") > 0; ++use)
            client.ask("GamePowerupUse", {{"powerUpType", "10"}, {"powerUpUses", "1"}});
        client.ask("GamePowerupUse", {{"powerUpType", "10"}, {"powerUpUses", "1"}}); // 10 coins
        client.ask("GamePowerupUse", {{"powerUpType", "10"}, {"powerUpUses", "2"}}); // 20 coins
    };
    spend();
    EXPECT_EQ(client.coins(), 200);
    EXPECT_EQ(client.ask("GameQuit")["code"].integer(), 1);
    EXPECT_EQ(client.coins(), 170);
    // The client has taken the price off what it found.
    spend();
    client.report("GameAfterLoss", {{"coinsFound", "-30"}});
    EXPECT_EQ(client.coins(), 140);
    // Whoever just closes the game pays when the next one begins.
    spend();
    client.ask("GameBefore");
    EXPECT_EQ(client.coins(), 110);
    client.report("GameAfterLoss", {{"coinsFound", "-1000000"}});
    EXPECT_EQ(client.coins(), 0);
}

TEST_F(GameServerTest, BringsTheLobbyToRest) {
    client.start();
    for (int game = 0; game < 4; ++game) {
        client.ask("GameBefore");
        client.report("GameAfterWin", {{"stampedeMode", "1"}});
    }
    const auto waiting = [&] {
        return client.number("currencies", "3", "amount") - client.number("currencies", "3", "amount_c");
    };
    EXPECT_EQ(waiting(), 12);
    while (waiting() > 0)
        ASSERT_EQ(client.ask("PlayerConvertXP")["code"].integer(), 1);
    EXPECT_EQ(client.ask("PlayerLevelUp")["code"].integer(), 1);
    EXPECT_EQ(client.number("users", "", "level"), 2);
    EXPECT_EQ(client.coins(), 230);

    struct Case {
        const char *command;
        Client::Fields fields;
        const char *rowSet, *key, *column;
        std::int64_t value;
    };
    EXPECT_EQ(client.ask("ClaimMobileBonus")["code"].integer(), 0) << "only played on a desktop";
    client.ask("LogSession", {{"distro", "GooglePlay"}});
    const std::vector<Case> cases{
        {"PlayerConvertTournamentPoints", {}, "currencies", "5", "amount", 0},
        {"ClearCache", {{"version", "1.8"}}, "personal", "", "last_cleared_cache", std::int64_t(engine::Time::utc())},
        {"AttributionReferralCheck", {}, "personal", "", "attribution", 1},
        {"SetName", {{"name", "Willow"}, {"method", "2"}}, "users", "", "name_method", 2},
        {"SetImage",
         {{"url", "https://graph.facebook.com/55/picture"}, {"method", "1"}},
         "users",
         "",
         "image_method",
         1},
        {"RatingStateUpdate", {{"state", "3"}, {"rating", "-1"}}, "personal", "", "rating_state", 3},
        {"CardBackSeen", {{"cardBackType", "2"}}, "card_backs", "2", "seen", 1},
        {"TutorialSeen2", {{"tutorial", "seen_chat"}}, "personal", "", "seen_chat", 1},
        {"ClaimMobileBonus", {}, "personal", "", "mobile_reward", 1},
        {"NotifToggle", {{"disable", "0"}}, "personal", "", "notifs_disabled", 1},
        {"NotifToggle", {{"disable", "1"}}, "personal", "", "notifs_disabled", 0},
    };
    for (const Case &one : cases) {
        EXPECT_EQ(client.ask(one.command, one.fields)["code"].integer(), 1) << one.command;
        EXPECT_EQ(client.number(one.rowSet, one.key, one.column), one.value) << one.command;
    }
}

TEST_F(GameServerTest, KeepsWhatThePlayerChoseAgainstWhatTheGameFinds) {
    client.start();
    const auto code = [&](const char *command, Client::Fields fields, const char *method) {
        fields.emplace_back("method", method);
        return client.ask(command, fields)["code"].integer();
    };
    for (const auto &[command, fields] :
         {std::pair{"SetName", Client::Fields{{"name", "Willow"}}},
          {"SetImage", {{"url", "https://graph.facebook.com/55/picture"}}},
          {"SetContactInfo", {{"email", "w@x"}, {"first_name", "Willow"}, {"last_name", ""}}}}) {
        EXPECT_EQ(code(command, fields, "1"), 1) << command;
        EXPECT_EQ(code(command, fields, "2"), 1) << command;
        EXPECT_EQ(code(command, fields, "1"), 0) << command;
    }
}

TEST_F(GameServerTest, TellsADeviceWhatThePlayerHasClaimedOnAnother) {
    client.start();
    server.withPlayer(std::stoll(client.id()), [](gameserver::Rows &rows, std::int64_t player) {
        rows.at({"user", player, "messages", "1"}).set("att_opened", 0).set("attachment", R"([{"type":"cell",
            "rowSet":"currencies","rowKey":"2","column":"amount","operator":"+=","target":40}])");
    });
    Client other(server);
    other.start();
    ASSERT_EQ(other.id(), client.id());
    EXPECT_EQ(other.ask("MessageOpenAttachment", {{"messageId", "1"}})["code"].integer(), AnswerCode::Done);
    ASSERT_GT(other.coins(), client.coins());
    EXPECT_EQ(client.ask("MessageOpenAttachment", {{"messageId", "1"}})["code"].integer(), AnswerCode::Claimed);
    EXPECT_EQ(client.coins(), other.coins());
}

TEST_F(GameServerTest, AnswersABatchMemberByMember) {
    client.start();
    const std::string batch = R"([{"c":"TermsAccept"},{"c":"CardBackSet","cardBackType":"2"},)"
                              R"({"c":"StatsLog","stat":"pocket_cards_used","statAmount":"2"}])";
    const Value answer = client.ask("Batch", {{"batches", batch}});
    client.askAgain();
    ASSERT_EQ(answer["batches"].list().size(), 3u);
    EXPECT_EQ(answer["batches"][0]["code"].integer(), 1);
    EXPECT_EQ(answer["batches"][1]["code"].integer(), 0);
    EXPECT_EQ(answer["batches"][2]["code"].integer(), 1);
    EXPECT_EQ(client.number("personal", "", "tos_accepted"), 1);
    EXPECT_EQ(client.number("stats", "pocket_cards_used", "c"), 2);
}

TEST_F(GameServerTest, FillsPocketsAndOpensPacks) {
    client.start();
    client.ask("GameBefore");
    for (const char *rank : {"3", "7"})
        while (client.number("power_ups", rank, "amount") > 0)
            client.ask("GamePowerupUse", {{"powerUpType", rank}, {"powerUpUses", "1"}});
    EXPECT_EQ(client.ask("CurrencyTopUp", {{"map", R"({"10":"1"})"}})["code"].integer(), 1);
    EXPECT_EQ(client.number("currencies", "1", "amount"), 12);
    const Value filled = client.ask("PocketResolve")["converted"];
    EXPECT_EQ(engine::json::encode(filled), "[3]");
    EXPECT_EQ(client.number("currencies", "10", "amount"), 0);
    EXPECT_EQ(client.ask("PocketBuyAll")["code"].integer(), 1);
    EXPECT_EQ(client.number("power_ups", "7", "amount"), 1);
    EXPECT_EQ(client.number("currencies", "1", "amount"), 4);
}

TEST_F(GameServerTest, BringsPlayersTogether) {
    Client other(server, "other");
    client.start();
    other.start();
    const auto ask = [](Client &who, const char *command, const Client &whom, Client::Fields fields = {}) {
        fields.emplace_back("userId", whom.id());
        return who.ask(command, fields)["code"].integer();
    };
    const auto states = [&] {
        std::string states;
        for (Client *one : {&client, &other}) {
            one->ask("FriendListSync");
            for (const auto &[id, row] : one->rows("friends"))
                states += id + " " + engine::convert::toText(row["state"]) + " ";
        }
        return states;
    };
    EXPECT_EQ(ask(client, "FriendListAsk", other), 1);
    EXPECT_EQ(states(), "1002 Pending 1001 Asked ");
    EXPECT_EQ(ask(client, "FriendListReply", other, {{"acceptValue", "1"}}), 0) << "only the other may accept";
    EXPECT_EQ(ask(other, "FriendListReply", client, {{"acceptValue", "1"}}), 1);
    EXPECT_EQ(states(), "1002 Friend 1001 Friend ");

    EXPECT_EQ(ask(other, "MessageCompose", client, {{"message", "<b>Howdy</b>"}, {"replyTo", "-1"}}), 1);
    const Value letters = client.ask("MessagesSync");
    EXPECT_EQ(engine::convert::toText(client.rows("messages").at("1")["body"]), "<b>Howdy</b>");
    for (const Value &instruction : letters["ins"].list()) {
        const Value meta = instruction["meta"];
        EXPECT_TRUE(meta["object_id"].text() == client.id() || meta["row_set"].text() == "users")
            << "the rest is nobody else's business";
    }
    client.ask("MessagesRead", {{"folderId", "-1"}});
    EXPECT_GT(client.number("messages", "1", "read_time"), 0);
    EXPECT_EQ(client.ask("MessageOpenAttachment", {{"messageId", "1"}})["code"].integer(), 1);
    EXPECT_EQ(client.ask("MessageOpenAttachment", {{"messageId", "1"}})["code"].integer(), AnswerCode::Claimed);
    // Together they are one answer, in which no row may go twice.
    client.ask("Batch", {{"batches", R"([{"c":"MessageDelete","messageId":"1"},{"c":"MessagesSync"}])"}});
    EXPECT_TRUE(client.rows("messages").empty());
    EXPECT_EQ(client.ask("MessageDelete", {{"messageId", "1"}})["code"].integer(), 1) << "as on another device";
    EXPECT_TRUE(client.rows("messages").empty());

    EXPECT_EQ(ask(client, "FriendListBlock", other), 1);
    EXPECT_EQ(states(), "1002 Blocked 1001 Blockee ");
    EXPECT_EQ(ask(other, "FriendListUnblock", client), 0);
    EXPECT_EQ(ask(other, "MessageCompose", client, {{"message", "Hey"}}), 0);
    EXPECT_EQ(ask(client, "FriendListUnblock", other), 1);
    EXPECT_EQ(states(), "");
    EXPECT_EQ(ask(client, "FriendListAsk", client), 0);

    EXPECT_EQ(ask(client, "FriendListAsk", other), 1);
    EXPECT_EQ(ask(other, "FriendListAsk", client), 1) << "both asked at the same moment";
    EXPECT_EQ(ask(client, "FriendListReply", other, {{"acceptValue", "1"}}), 1) << "its request was still shown";
    EXPECT_EQ(states(), "1002 Friend 1001 Friend ");
}

TEST(ShopTest, SellsForTheGamesMoneyAndForRealMoney) {
    const std::string assets = engine::Folder::persistent().path("assets");
    std::filesystem::copy(setup().assets, assets, std::filesystem::copy_options::recursive);
    std::ofstream(assets + "/tables/iaps.tsv") << "id\tactive\tplay_package\tpayout\n4\t1\tgems\tgives 100 gems\n";
    std::ofstream(assets + "/tables/shop_items.tsv") << "id\tactive\tpricing\tcost\tpayout\tmax_buys\tad_placement\n"
                                                        "1\t1\tMML\tneeds 15 gems\tgives 2 wild\t1\t0\n"
                                                        "2\t1\tAdView\t\tgives 3 undo\t-1\t12\n";
    GameServer::Setup shop = setup();
    shop.assets = assets;
    GameServer server(shop);
    Client client(server);
    client.start();

    EXPECT_EQ(client.ask("ShopBuy", {{"id", "1"}})["code"].integer(), 1);
    EXPECT_EQ(client.number("power_ups", "1", "amount"), 4);
    EXPECT_EQ(client.number("currencies", "1", "amount"), 5);
    EXPECT_EQ(client.ask("ShopBuy", {{"id", "1"}})["refused"].text(), "not on sale");
    EXPECT_EQ(client.ask("ShopBuy", {{"id", "2"}})["refused"].text(), "no advertisement was watched");
    client.ask("VideoAdWatched", {{"shopItemId", "2"}, {"placementId", "12"}});
    EXPECT_EQ(client.number("power_ups", "10", "amount"), 8);
    EXPECT_EQ(client.number("ad_placements", "12", "used_today"), 1);
    EXPECT_EQ(client.ask("VideoAdWatched", {{"shopItemId", "2"}, {"placementId", "10"}})["code"].integer(), 0);

    const auto pay = [&](const std::string &log, const std::string &payment) {
        return client.ask("IAPProcess2",
                          {{"payload", Client::receipt(payment, "gems")}, {"logId", log}, {"typeId", "4"}});
    };
    const std::string log = std::to_string(client.ask("IAPInitiate", {{"typeId", "4"}})["logId"].integer());
    EXPECT_EQ(pay(log, "first")["code"].integer(), 1);
    EXPECT_EQ(pay(log, "first")["code"].integer(), 1);  // the store delivers it again
    EXPECT_EQ(pay("0", "first")["code"].integer(), 1);  // also to the next run of the game
    EXPECT_EQ(pay("0", "second")["code"].integer(), 1); // paid for in a run that ended too early
    EXPECT_EQ(pay("77", "third")["refused"].text(), "no such purchase");
    EXPECT_EQ(client.number("currencies", "1", "amount"), 205);
    EXPECT_EQ(client.number("iaps", "4", "buys"), 2);
}

// The game finds the server in its own process, by the name of a host.
TEST_F(EngineTest, ServesTheGamesOwnProcess) {
    GameServer::serve("play.example", setup());
    engine::HttpRequest request = engine::HttpRequest::get("https://play.example/clients/art/avatar.png").send();
    engine::HttpRequest nothing = engine::HttpRequest::get("https://play.example/tables/settings.tsv").send();
    std::vector<std::string> heard;
    engine::WebSocket socket("wss://play.example");
    socket.onMessage.listen(engine::nobody, [&](const std::string &text) { heard.push_back(text); });
    bool isClosed = false;
    socket.onClose.listen(engine::nobody, [&] { isClosed = true; });
    socket.connect();
    play(0.5);
    EXPECT_EQ(request.answer().substr(1, 3), "PNG");
    EXPECT_EQ(nothing.status(), 404);
    socket.send(R"({"userId":"1001","key":"guess","c":"auth"})");
    play(0.5);
    EXPECT_TRUE(isClosed);
    EXPECT_TRUE(heard.empty());
}

// What was answered must be there after the worst end of the process.
TEST(PlayersFileTest, SurvivesAKilledServer) {
    const std::string file = engine::Folder::persistent().path("players.db");
    const pid_t process = ::fork();
    if (process == 0) {
        GameServer server(setup(file));
        Client client(server);
        client.start();
        client.ask("GameBefore");
        client.report("GameAfterWin", {{"coinsFound", "40"}});
        ::kill(::getpid(), SIGKILL);
    }
    int status = 0;
    ::waitpid(process, &status, 0);
    ASSERT_TRUE(WIFSIGNALED(status));
    GameServer server(setup(file));
    Client client(server);
    client.start();
    EXPECT_EQ(client.id(), "1001");
    EXPECT_EQ(client.coins(), 240);
}
