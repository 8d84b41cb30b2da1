// One stranger can't fill the server's memory or disk, nor trouble other players.
#include "gameserver/Limits.h"
#include "contract/Requests.h"
#include "engine/value/Convert.h"
#include "gameserver/store/Rows.h"
#include "tests/gameserver/TablesFixture.h"

namespace limits = gameserver::limits;

using LimitsTest = TablesFixture;

namespace {

// Joins `count` copies of `member` into one JSON array: batchOf(2, "[]") gives "[[],[]]". The
// first copy is written before the loop, so `count` must be at least 1; with 0, `--count` would
// wrap round to the largest size_t.
std::string batchOf(std::size_t count, const std::string &member) {
    std::string batch = "[" + member;
    while (--count)
        batch += "," + member;
    return batch + "]";
}

} // namespace

TEST_F(LimitsTest, TakesSmallBatchesOfPlayers) {
    start();
    const std::string tables = R"({"c":"TypesGetCachable"})";
    // This client has never signed in, and it is refused for that although its batch is short and
    // well formed.
    EXPECT_EQ(Client(*server).ask("Batch", {{"batches", batchOf(2, tables)}})["refused"].text(), "not signed in");
    EXPECT_EQ(refusal("Batch", {{"batches", batchOf(Requests::largestBatch + 1, tables)}}), "too many commands");
    // Exactly `largestBatch` commands still pass, one more doesn't. The same tables asked for many
    // times come back once: the batch brings as many "ins" as a single command.
    EXPECT_EQ(client->ask("Batch", {{"batches", batchOf(Requests::largestBatch, tables)}})["ins"].list().size(),
              client->ask("TypesGetCachable")["ins"].list().size());
}

TEST_F(LimitsTest, ReadsNoEndlessJsonAndRepeatsNoEndlessKey) {
    start();
    // Holds `valuesOfJson` empty arrays and one more around them, so it is over the limit by
    // itself, though each value takes only two letters and a comma.
    const std::string endless = batchOf(limits::valuesOfJson, "[]");
    EXPECT_EQ(refusal("Batch", {{"batches", "[" + endless + "]"}}), "broken form: batches");
    // The same brackets inside a JSON string are one value and pass. The escaped quote in front
    // checks that the counting doesn't take it for the end of the string.
    EXPECT_EQ(refusal("Batch", {{"batches", R"([{"c":"Null","text":"\")" + endless + "\"}]"}}), "");
    // The overlong text is now the key of a row; the answer has to come without "ins", so the
    // server doesn't send the text back.
    EXPECT_TRUE(client->ask("CardBackSet", {{"cardBackType", endless}})["ins"].isNone());
}

TEST_F(LimitsTest, KeepsThePlayersRowsSmallAndPlain) {
    start();
    client->ask("SetName", {{"name", "<size=900>Big\nBill"}, {"method", "2"}});
    // The "<" is dropped, so no tag can open, and the line break becomes a space; the ">" may
    // stay.
    EXPECT_EQ(engine::convert::toText(client->rows("users").at("")["name"]), "size=900>Big Bill");
    client->ask("SetName",
                {{"name", "<\xE2\x80\xAE {\"en\":\"Sheriff\"}"}, {"method", "2"}}); // with a right-to-left override
    // Both "<" and the override are gone. The name now starts with a word joiner (U+2060), which
    // has no width, so the text doesn't begin like JSON.
    EXPECT_EQ(engine::convert::toText(client->rows("users").at("")["name"]), "\u2060 {\"en\":\"Sheriff\"}");
    // Without its "<" this name is only a space, and it is refused instead of being kept blank.
    EXPECT_EQ(refusal("SetName", {{"name", "<< <"}, {"method", "2"}}), "nothing is left of the name");
    const std::string endless(limits::rowSize, 'x');
    EXPECT_EQ(refusal("SetImage", {{"url", endless}, {"method", "1"}}), "broken form: url");
    EXPECT_EQ(refusal("LangSet", {{"lang", "<b>"}}), "broken form: lang");
    // Other than the url above, this text isn't refused as a broken form but for its size:
    // `rowSize` bytes in one value are already too much for a row.
    EXPECT_EQ(refusal("ClearCache", {{"version", endless}}), "too much to keep");
    std::string reason;
    // Each round asks for a row with a new key. Only the last refusal counts, since the set has to
    // be full by then at the latest.
    for (int i = 0; i < limits::rowsOfRowSet; ++i)
        reason = refusal("StatsLog", {{"stat", "s" + std::to_string(i)}, {"statAmount", "1"}});
    EXPECT_EQ(reason, "too much to keep");
    // "s1" has its row already, so a full set doesn't keep it from being counted up.
    EXPECT_EQ(refusal("StatsLog", {{"stat", "s1"}, {"statAmount", "1"}}), "");
}

TEST_F(LimitsTest, KeepsALetterBoxFromOverflowing) {
    start();
    Client stranger(*server, "stranger");
    stranger.start();
    // Writes until the first refusal and returns how many letters were taken. The bound of 1000
    // ends the loop should there be no limit.
    const auto flood = [&] {
        const Client::Fields letter{{"userId", client->id()}, {"message", "Howdy"}, {"replyTo", "-1"}};
        int taken = 0;
        while (taken < 1000 && stranger.ask("MessageCompose", letter)["code"].integer() == 1)
            ++taken;
        return taken;
    };
    // Reading the letters lets the same sender write again, so each round adds a full share. The
    // `<=` makes the sum exceed the box: with 100 letters and a share of 20 there would be six
    // rounds and 120 letters.
    for (std::size_t sent = 0; sent <= limits::letters; sent += limits::unreadLettersOfOneSender) {
        ASSERT_EQ(flood(), limits::unreadLettersOfOneSender);
        client->ask("MessagesRead", {{"folderId", "-1"}});
        clock.step(600);
    }
    client->ask("MessagesSync");
    EXPECT_EQ(client->rows("messages").size(), limits::letters);
    // The box stays at its limit because early letters, such as number 2, make way for later ones.
    EXPECT_FALSE(client->rows("messages").contains("2"));
}

TEST_F(LimitsTest, AFriendsLetterTakesThePlaceOfAStrangersNewest) {
    start();
    Client writer(*server, "writer");
    writer.start();
    const std::int64_t owner = std::stoll(client->id());
    constexpr int strangers[] = {2, 3, 4}, friendly = 5000, stranger = 6000;
    // Fills the box directly: letters 2, 3 and 4 are from a stranger, the others from a friend.
    // `count` has to agree with the rows, as the next letter is expected under `letters + 1`.
    server->withPlayer(owner, [&](gameserver::Rows &rows, std::int64_t player) {
        rows.at({"user", player, "friends", std::to_string(friendly)}).set("state", "Friend");
        rows.at({"server", player, "messages", ""}).set("count", limits::letters);
        for (int letter = 1; letter <= int(limits::letters); ++letter)
            rows.at({"user", player, "messages", std::to_string(letter)})
                .set("sender", std::ranges::count(strangers, letter) ? stranger : friendly);
    });
    const Client::Fields letter{{"userId", client->id()}, {"message", "Howdy"}, {"replyTo", "-1"}};
    // The writer isn't a friend yet, so even the strangers' letters don't make way for this one.
    EXPECT_EQ(writer.ask("MessageCompose", letter)["refused"].text(), "the letter box is full");
    server->withPlayer(owner, [&](gameserver::Rows &rows, std::int64_t player) {
        for (const std::string &newFriend : {writer.id(), std::string("7")})
            rows.at({"user", player, "friends", newFriend}).set("state", "Friend");
    });
    // A neighbour writes back.
    client->ask("MessageCompose", {{"userId", "7"}, {"message", "Howdy"}, {"replyTo", "-1"}});
    clock.step(600);
    client->ask("MessagesSync");
    // The neighbour's letter took the place of number 4, the newest of 2, 3 and 4, and the
    // friend's letters stayed.
    EXPECT_FALSE(client->rows("messages").contains("4"));
    EXPECT_EQ(client->rows("messages").at(std::to_string(limits::letters + 1))["sender"].integer(), 7);
    // The writer is a friend now. Each letter replaces the newest one left from a stranger, first
    // 3, then 2, and the size doesn't change.
    for (const char *replaced : {"3", "2"}) {
        EXPECT_EQ(writer.ask("MessageCompose", letter)["refused"].text(), "");
        client->ask("MessagesSync");
        EXPECT_FALSE(client->rows("messages").contains(replaced));
        EXPECT_EQ(client->rows("messages").size(), limits::letters);
    }
    EXPECT_EQ(writer.ask("MessageCompose", letter)["refused"].text(), "the letter box is full")
        << "of friends' letters";
}

TEST_F(LimitsTest, BringsLettersOfPlayersHoweverManyTheTownHasWritten) {
    start();
    server->withPlayer(std::stoll(client->id()), [](gameserver::Rows &rows, std::int64_t player) {
        // As many letters from sender 0 as a row set may have rows. They must not use up the room
        // for a letter from a player.
        for (std::int64_t letter = 5001; letter <= 5000 + limits::rowsOfRowSet; ++letter)
            rows.at({"user", player, "messages", std::to_string(letter)}).set("sender", 0).set("read_time", 1);
    });
    Client friendly(*server, "friend");
    friendly.start();
    const engine::Value answer =
        friendly.ask("MessageCompose", {{"userId", client->id()}, {"message", "Howdy"}, {"replyTo", "-1"}});
    EXPECT_EQ(answer["refused"].text(), "");
}

TEST_F(LimitsTest, KeepsItsFilesFromGrowing) {
    const std::string players = assets + "/players.db";
    start(players);
    // Half a row is small enough to be kept, and the number added below makes each version differ
    // from the last, so each command has something new to write.
    const std::string large(limits::rowSize / 2, 'x');
    for (int i = 0; i < 1500; ++i)
        client->ask("ClearCache", {{"version", large + std::to_string(i)}});
    // SQLite's write-ahead log may pass its limit by 200 pages of 4096 bytes, but must not grow
    // with the number of commands.
    EXPECT_LT(std::filesystem::file_size(players + "-wal"), (limits::writeAheadPages + 200) * 4096u);
    // Closes the database before its file is measured, so that what was still in the log is
    // counted too.
    server.reset();
    EXPECT_LT(std::filesystem::file_size(players), 3u * limits::answersSize);
}

TEST_F(LimitsTest, LogsOnlySoManyErrorReports) {
    start();
    const auto lines = std::make_shared<std::vector<std::string>>();
    engine::log::listen([lines](const std::string &text, const auto &, auto) { lines->push_back(text); });
    const Client::Fields report{{"command", "lost\nforged line"}, {"value", "1"}, {"details", ""}};
    // Sends twice the limit, each report from a new client that isn't signed in, so a fresh
    // connection doesn't bring a fresh allowance.
    for (int i = 0; i < 2 * limits::errorReportsOfHour; ++i)
        Client(*server).ask("ErrorLog", report);
    EXPECT_EQ(std::ssize(*lines), limits::errorReportsOfHour + 1);
    clock.step(3600);
    client->ask("ErrorLog", report);
    // An hour later reports are logged again. The line break has become a space, so a report can't
    // forge a line of its own; the space at the end stands before the empty details.
    EXPECT_EQ(lines->back(), "player 1001 reports lost forged line (1) ");
}

TEST_F(LimitsTest, KeepsANewcomersLetterToSupportInAFlood) {
    start();
    Client::Fields letter{{"supportCategoryTypeId", "1"}, {"reportedId", "-1"}, {"message", "He ate the ace."}};
    for (const char *column : {"replyEmail", "platform", "device", "version", "operatingSystem"})
        letter.push_back({column, ""});
    const auto write = [&](Client &sender, const std::string &subject) {
        Client::Fields fields = letter;
        fields.push_back({"subject", subject});
        return sender.ask("SupportTicketCreate", fields)["refused"].text();
    };
    Client newcomer(*server);
    EXPECT_EQ(write(newcomer, "My horse"), "");
    // With the first letter this makes one more than the hour allows, so the limit is surely
    // reached when the loop ends.
    for (int i = 0; i < limits::ticketsOfNewcomersAndHour; ++i)
        write(newcomer, "flood");
    EXPECT_EQ(write(newcomer, "flood"), "too many letters");
    EXPECT_EQ(write(*client, "My horse"), "") << "players have a box of their own";
    clock.step(3600);
    EXPECT_EQ(write(newcomer, "flood"), "");
    // Newcomers' letters lie under player 0. The first still has number 0 and its subject, so the
    // flood hasn't pushed it out.
    server->withPlayer(0, [](gameserver::Rows &rows, std::int64_t) {
        EXPECT_EQ(rows.at({"server", 0, "tickets", "0"}).text("subject"), "My horse");
    });
}

TEST_F(LimitsTest, SignsInOnlyWithTheDevicesProofAndForgetsOldKeys) {
    start();
    for (const char *newcomer : {"Ann", "Bob", "Cid"}) {
        // After two rounds 4/3 of a key's life have passed since the first sign-in, so the key
        // lives on only because GetMe is asked in between.
        clock.step(double(limits::keyLife) * 2 / 3);
        EXPECT_EQ(refusal("GetMe"), "") << "a game that is never closed keeps its key";
        Client(*server, newcomer).signIn(); // old keys go with the next one
    }
    Client again(*server);
    EXPECT_EQ(again.signIn("guess")["code"].integer(), 0);
    EXPECT_EQ(Client(*server, "new").signIn("")["code"].integer(), 0);
    // Each sign-in of the same player adds a key. With a limit of 3, the first key would work
    // beside none, one and two others, and be gone after the third, although GetMe used it in each
    // round.
    for (int i = 0; i < limits::keysOfPlayer; ++i) {
        EXPECT_EQ(refusal("GetMe"), "");
        clock.step(1);
        again.signIn();
    }
    EXPECT_EQ(refusal("GetMe"), "not signed in");
}
