/*
 * Founds, joins, searches and runs clubs through game requests, then checks the answers and the
 * stored rows. The test's client usually founds club 1001; stranger() adds players to others, and
 * member() also brings them into that club. Helpers return a refusal as text, empty on success, or
 * the whole answer when its code matters. cell() and ranks() read the server's rows and not what a
 * client was told, so they show what was really stored.
 */
#include "engine/value/Convert.h"
#include "gameserver/store/Rows.h"
#include "tests/gameserver/town/TownFixture.h"

#include <deque>

using namespace engine;

namespace {

class ClubsTest : public TownFixture {
protected:
    static constexpr const char *ours = "1001"; // the first club that a player founds

    ClubsTest() { start(); }

    // Growing a deque at its end leaves references to its elements valid, so clients returned
    // earlier can still be used. The size gives each a device name of its own, from device0 on.
    Client &stranger() {
        Client &player = others.emplace_back(*server, "device" + std::to_string(others.size()));
        player.start();
        return player;
    }
    Client &member() {
        Client &player = stranger();
        EXPECT_EQ(join(player, ours), "");
        return player;
    }
    // Sets the amount, however much was there before: founding a club then leaves 1200 - 500 =
    // 700.
    void giveCoins(Client &player) {
        server->withOwnPlayer([&](gameserver::Rows &rows, std::int64_t) {
            rows.at({"user", std::stoll(player.id()), "currencies", "2"}).set("amount", 1200);
        });
    }
    Value found(Client &player, const std::string &name = "Night Owls", const char *rule = "0") {
        giveCoins(player);
        return player.ask("AllianceCreate",
                          {{"name", name}, {"joinRules", rule}, {"news", "Oats at dawn"}, {"description", "Hoot"}});
    }
    static std::string join(Client &player, const std::string &club, const std::string &passcode = "") {
        return player.ask("AllianceJoin", {{"allianceId", club}, {"passcode", passcode}})["refused"].text();
    }
    static std::string setRank(Client &by, Client &whom, int rank) {
        return by.ask("AllianceSetRank", {{"userid", whom.id()}, {"allianceRank", std::to_string(rank)}})["refused"]
            .text();
    }
    // Sends a whole form with the usual texts but marks one field as edited. The field has to be
    // one of the names listed, because its entry is looked up and overwritten.
    static Value edit(Client &by, const std::string &field, const std::string &text) {
        Client::Fields fields{{"name", "Night Owls"},
                              {"description", "Hoot"},
                              {"descriptionPrivate", "Oats at dawn"},
                              {"joinRules", "0"},
                              {"edited", field}};
        std::ranges::find(fields, field, &Client::Fields::value_type::first)->second = text;
        return by.ask("AllianceUpdateInfo", fields);
    }
    // Gives the ids in the order of the answer, with ! after a club that came with its passcode:
    // "2! " is club 2, found by its passcode.
    static std::string search(Client &player, const std::string &query) {
        std::string ids;
        for (const Value &result : player.ask("AllianceSearch", {{"query", query}})["results"].list())
            ids += convert::toText(result["id"]) + (result.map().has("passcode") ? "! " : " ");
        return ids;
    }

    std::string cell(const std::string &rowSet, const std::string &key, const std::string &column) {
        std::string text;
        server->withOwnPlayer([&](gameserver::Rows &rows, std::int64_t) {
            text = rows.at({"alliance", std::stoll(ours), rowSet, key}).text(column);
        });
        return text;
    }
    // Of the founder and all others, in the order of their coming; "-" for an outsider.
    std::string ranks() {
        std::string text;
        // Index 0 is the founder and the others begin at 1, hence i - 1. In "4-1" the first of the
        // others is no member.
        for (std::size_t i = 0; i <= others.size(); ++i) {
            const std::string rank = cell("members", (i == 0 ? *client : others[i - 1]).id(), "rank");
            text += rank.empty() ? "-" : rank;
        }
        return text;
    }

    std::deque<Client> others;
};

TEST_F(ClubsTest, FoundingCostsItsPriceAndNeedsAFreeNameAndAPause) {
    EXPECT_EQ(refusal("AllianceCreate", {{"name", "Owls"}, {"joinRules", "0"}, {"news", ""}, {"description", ""}}),
              "not affordable");
    // Names are compared without outer spaces, case and control characters. The < goes too, which
    // leaves a single letter of the second name.
    EXPECT_EQ(found(*client, " sunset RIDERS")["code"].integer(), -2);
    EXPECT_EQ(found(*client, " <<a ")["refused"].text(), "the name is too short");
    EXPECT_EQ(found(*client, "\x01\x02\x03")["refused"].text(), "the name is too short");
    EXPECT_EQ(found(*client, "\x01Sunset Riders")["code"].integer(), -2);
    EXPECT_EQ(found(*client, "Owls", "3")["refused"].text(), "no such join rule");
    EXPECT_EQ(found(*client)["code"].integer(), 1);
    EXPECT_EQ(client->coins(), 700);
    EXPECT_EQ(ranks(), "4");
    EXPECT_EQ(found(*client, "Larks")["refused"].text(), "in a club already");

    // With the last member the club goes, and its name is free again.
    client->ask("AllianceLeave");
    EXPECT_EQ(search(*client, "owl"), "");
    EXPECT_EQ(join(*client, ours), "no such club");
    EXPECT_EQ(found(*client)["code"].integer(), -9);
    skip(day);
    EXPECT_EQ(found(*client)["code"].integer(), 1);
}

// What can be saved of a damaged file may lack the count of clubs.
TEST_F(ClubsTest, ANewClubTakesTheIdOfNoOther) {
    found(*client);
    // Without the count the next id can't be taken from it. Were 1001 given out again, the name
    // read below would be Larks.
    server->withOwnPlayer([](gameserver::Rows &rows, std::int64_t) {
        rows.remove(rows.at({"server", 0, "clubs_founded", ""}));
    });
    EXPECT_EQ(found(stranger(), "Larks")["code"].integer(), 1);
    EXPECT_EQ(cell("alliances", "", "name"), "Night Owls");
}

TEST_F(ClubsTest, TheNeighboursHaveAClubOfEveryKind) {
    EXPECT_EQ(search(*client, ""), "1 5 6 3 4 2 "); // those that can be joined come first
    EXPECT_EQ(search(*client, "SUNSET"), "1 ");
    // The percent sign is no wildcard, and a passcode must be complete to match; its case and
    // outer spaces don't count.
    EXPECT_EQ(search(*client, "%"), "");
    EXPECT_EQ(search(*client, "coyot"), "");
    EXPECT_EQ(search(*client, " coyote "), "2! ");
    EXPECT_EQ(join(*client, "3"), "the club is full");
    EXPECT_EQ(join(*client, "4", "GRANITE9"), "the club is closed");
    EXPECT_EQ(join(*client, "2"), "wrong passcode");
    EXPECT_EQ(join(*client, "2", "SADDLE7"), "wrong passcode");
    EXPECT_EQ(join(*client, "2", "coyote"), "");
    EXPECT_EQ(join(*client, "1"), "in a club already");

    // They are never idle, however long nobody looked.
    skip(100 * day);
    client->ask("AllianceKickAuto", {{"userIds", R"(["4","10"])"}});
    EXPECT_EQ(client->ask("AllianceSearch", {{"query", "back room"}})["results"][0]["members"].integer(), 9);
}

TEST_F(ClubsTest, AbandonedClubsDontHideTheLivelyOnes) {
    for (int i = 1; i <= 30; ++i)
        found(stranger(), "Club " + std::to_string(i));
    // A second member keeps club 1030 in the list, though it was founded last. The list ends at 30
    // clubs: 1, the 26 from 1001 to 1026, then 1030, 5 and 6; 1027 to 1029 give way.
    join(*client, "1030");
    std::string suggested = "1 ";
    for (int id = 1001; id <= 1026; ++id)
        suggested += std::to_string(id) + " ";
    EXPECT_EQ(search(*client, ""), suggested + "1030 5 6 ");
}

TEST_F(ClubsTest, NobodyFindsAPasscodeByTryingThemAll) {
    const std::string guesses =
        R"([{"c":"AllianceSearch","query":"x"},{"c":"AllianceJoin","allianceId":2,"passcode":"x"}])";
    // A round holds two wrong guesses, one by search and one by join. After 14 rounds, or 28
    // guesses, the right passcode still works; after 30 even that is turned away until an hour has
    // passed, while the search by name goes on.
    for (int i = 0; i < 15; ++i) {
        EXPECT_EQ(search(*client, "coyote"), "2! ") << "a right one doesn't count";
        client->ask("Batch", {{"batches", guesses}});
    }
    EXPECT_EQ(search(*client, "coyote"), "");
    EXPECT_EQ(join(*client, "2", "coyote"), "wrong passcode");
    EXPECT_EQ(search(*client, "sunset"), "1 ");
    skip(3600);
    EXPECT_EQ(search(*client, "coyote"), "2! ");
}

TEST_F(ClubsTest, TheClubsOfTheNeighboursSpeakThePlayersLanguage) {
    const auto description = [&] {
        return client->ask("AllianceSearch", {{"query", "Sunset"}})["results"][0]["description"].text();
    };
    const std::pair<const char *, const char *> words[] = {{"de", "Ofen"}, {"es", "estufa"}, {"en", "stove"}};
    for (const auto &[language, stove] : words) {
        client->ask("LangSet", {{"lang", language}});
        EXPECT_NE(description().find(stove), std::string::npos) << description();
    }
    // Once the text has been changed, it is shown as it was written and no longer translated.
    server->withOwnPlayer([&](gameserver::Rows &rows, std::int64_t) {
        rows.at({"alliance", 1, "alliances", ""}).set("description", "Under new management");
    });
    client->ask("LangSet", {{"lang", "de"}});
    EXPECT_EQ(description(), "Under new management");
}

TEST_F(ClubsTest, TheNewsOfTheNextClubIsUnread) {
    join(*client, "1");
    // Marks left from the first club would make the news of the next one look read, so both have
    // to be 0 again.
    for (const char *command : {"AllianceSync", "AllianceSeenNews", "AllianceLeave"})
        client->ask(command);
    join(*client, "5");
    EXPECT_EQ(client->number("personal", "", "alliance_news_seen"), 0);
    EXPECT_EQ(client->number("personal", "", "alliance_message_timestamp"), 0);
}

TEST_F(ClubsTest, OnlyOneOfTwoGetsTheLastSeat) {
    found(*client);
    // The founder has the first seat and the loop leaves the last one free: with a size of 10 it
    // would add 8 members.
    for (int seat = 2; seat < server->tables().setting("alliance_size").integer(); ++seat)
        member();
    const Client::Fields fields{{"allianceId", ours}, {"passcode", ""}};
    const std::vector both{stranger().make("AllianceJoin", fields), stranger().make("AllianceJoin", fields)};
    // Both requests are made beforehand, while the seat is free, and answered in one call. The
    // second still has to be judged by what the first has changed.
    const auto answers = server->answer(both);
    EXPECT_EQ(json::decode(answers[0].content)["code"].integer(), 1);
    EXPECT_EQ(json::decode(answers[1].content)["refused"].text(), "the club is full");
}

TEST_F(ClubsTest, AnOutsiderNeverGetsPasscodeOrNews) {
    found(*client);
    Client &kicked = member(), &outsider = stranger();
    // The member rightly learns the passcode here and still knows it after being sent away, which
    // is why it is reset below.
    const std::string old = cell("personal", "", "passcode");
    EXPECT_NE(json::encode(kicked.ask("AllianceSync")).find(old), std::string::npos);
    client->ask("AllianceKick", {{"userid", kicked.id()}});
    client->ask("AlliancePasscodeReset");
    // Under rule 0 anybody could join without a passcode and would then see the news.
    edit(*client, "joinRules", "1");
    const std::string passcode = cell("personal", "", "passcode");
    EXPECT_EQ(search(outsider, old), "");

    const Client::Fields fields{{"allianceId", ours}, {"passcode", old}, {"query", "owls"}, {"userid", client->id()}};
    for (Client *player : {&kicked, &outsider})
        for (const char *command : {"AllianceSearch", "AllianceQuickView", "AllianceJoin", "AllianceSync", "GetMe",
                                    "AlliancePasscodeReset", "AllianceKick", "AllianceLeave"}) {
            const std::string answer = json::encode(player->ask(command, fields));
            for (const std::string &secret : {passcode, std::string("Oats"), std::string("COYOTE")})
                EXPECT_EQ(answer.find(secret), std::string::npos) << command;
            EXPECT_EQ(player->number("users", "", "alliance"), 0) << command; // told by the very next answer
        }
    // Nor does a refusal in a batch, whose rows go out together with those of a club that the player may see.
    const Value batch =
        outsider.ask("Batch", {{"batches", R"([{"c": "AllianceJoin", "allianceId": 1001, "passcode": "x"},
        {"c": "AllianceQuickView", "allianceId": 1001}, {"c": "AllianceJoin", "allianceId": 1, "passcode": ""}])"}});
    EXPECT_EQ(outsider.number("users", "", "alliance"), 1);
    EXPECT_EQ(json::encode(batch).find(passcode), std::string::npos);
    outsider.ask("AllianceLeave");
    skip(day); // the first request of a day goes through all the neighbours' clubs
    EXPECT_EQ(json::encode(outsider.ask("GetMe")).find("passcode"), std::string::npos);
}

TEST_F(ClubsTest, EveryRightFollowsFromTheRank) {
    found(*client);
    Client &foreman = member(), &hand = member(), &greenhorn = member(), &outsider = stranger();
    // Ranks rise one step per request, so the foreman needs two: from 1 to 2, then to 3.
    for (const auto &[whom, rank] : {std::pair{&foreman, 2}, {&foreman, 3}, {&hand, 2}})
        EXPECT_EQ(setRank(*client, *whom, rank), "");
    const auto kick = [](Client &by, Client &whom) { return by.ask("AllianceKick", {{"userid", whom.id()}}); };

    // The calls run while the list is built, before the first answer is checked. The ranks read
    // further down must still be 4321-.
    for (const Value &answer :
         {kick(hand, greenhorn), kick(foreman, *client), kick(foreman, foreman), kick(outsider, greenhorn),
          kick(*client, outsider), hand.ask("AlliancePasscodeReset"), edit(hand, "description", "x"),
          edit(hand, "descriptionPrivate", ""), edit(foreman, "name", "Larks"), edit(foreman, "joinRules", "2")})
        EXPECT_EQ(answer["code"].integer(), 0);
    // Refused are promoting oneself, changing somebody of higher rank, a rank of 0 and a jump from
    // 1 to 3.
    for (const auto &[by, whom, rank] : {std::tuple{&hand, &hand, 3},
                                         {&greenhorn, &hand, 1},
                                         {&foreman, &*client, 3},
                                         {&hand, &foreman, 4},
                                         {&*client, &greenhorn, 0},
                                         {&*client, &greenhorn, 3}})
        EXPECT_NE(setRank(*by, *whom, rank), "");
    EXPECT_EQ(ranks(), "4321-");

    // The third rank may write the news and lower or send away those below, while name and join
    // rule are left to the boss.
    EXPECT_EQ(edit(foreman, "descriptionPrivate", "Hay")["code"].integer(), 1);
    EXPECT_EQ(cell("personal", "", "description_private_author"), foreman.id());
    EXPECT_EQ(setRank(foreman, hand, 1), "");
    kick(foreman, greenhorn);
    EXPECT_EQ(setRank(*client, foreman, 4), ""); // there is only one boss
    EXPECT_EQ(ranks(), "341--");
    // When the boss leaves, the highest rank that remains takes over: the founder goes from 3 back
    // to 4.
    foreman.ask("AllianceLeave");
    EXPECT_EQ(ranks(), "4-1--");
}

TEST_F(ClubsTest, WhatAnotherLeaderHasJustSavedStays) {
    found(*client);
    edit(*client, "description", "Howdy");
    edit(*client, "descriptionPrivate", "Hay"); // from a game that still has the old description
    EXPECT_EQ(cell("alliances", "", "description"), "Howdy");
    EXPECT_EQ(cell("personal", "", "description_private"), "Hay");
    // An older game doesn't say what it has edited.
    Client::Fields all{{"name", "Larks"}, {"description", "Tweet"}, {"descriptionPrivate", "Hay"}, {"joinRules", "2"}};
    EXPECT_EQ(client->ask("AllianceUpdateInfo", all)["code"].integer(), 1);
    EXPECT_EQ(cell("alliances", "", "name") + cell("alliances", "", "description"), "LarksTweet");
    EXPECT_EQ(cell("alliances", "", "join_rules"), "2");
    all.emplace_back("edited", "motto"); // what nobody saves isn't reported as saved
    EXPECT_EQ(refusal("AllianceUpdateInfo", all), "broken form: edited");
}

TEST_F(ClubsTest, KeepsWhatPlayersWriteShortAndPlain) {
    found(*client);
    EXPECT_EQ(edit(*client, "name", "The Back Room")["code"].integer(), -5);
    // The byte \xff is no valid UTF-8, and the < is dropped. Of more than 10,000 characters 199
    // remain, b> and 197 letters.
    edit(*client, "description", "<b>\xff" + std::string(10'000, 'x'));
    EXPECT_EQ(cell("alliances", "", "description"), "b>" + std::string(197, 'x'));
    edit(*client, "name", "x"); // refused
    EXPECT_EQ(search(*client, "night owls"), "1001 ");
}

TEST_F(ClubsTest, UpkeepFollowsTheServersOwnRows) {
    found(*client);
    Client &active = member(), &idle = member();
    // The active member asks for the upkeep and names the founder in the request. The commands
    // report success, but the first round changes no rank: what the game sends doesn't decide who
    // goes.
    const auto upkeep = [&] {
        for (const char *command :
             {"AllianceKickAuto", "AllianceIdleDemote", "AllianceFillMinRanks", "AllianceTimedAutoPromote"})
            EXPECT_EQ(active.ask(command, {{"userIds", "[\"" + client->id() + "\"]"}})["code"].integer(), 1);
        return ranks();
    };
    EXPECT_EQ(upkeep(), "411");
    skip(14 * day + 1);
    // The founder drops from 4 to 3 and stays, whereas the idle member is sent away.
    EXPECT_EQ(upkeep(), "34-"); // the one who still comes takes over
    EXPECT_EQ(join(idle, ours), "");
    // GetMe counts as a visit and keeps the founder in the club. The idle player, back at rank 1,
    // has been a member for over three days and rises to 2.
    skip(3 * day + 1);
    client->ask("GetMe");
    EXPECT_EQ(upkeep(), "342");
}

} // namespace
