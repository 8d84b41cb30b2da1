/*
 * Saves, approves and tests card levels through the editor's requests, and follows them into
 * editedLevels.tsv, through restarts and into other players' games. save() and setStatus() send
 * the forms, level() reads what a game has been told, and file() what is on the disk. The shipped
 * table holds the approved level 7, so the first new one gets the id 8. A second server on the
 * same files plays another window of the device.
 */
#include "contract/Trap.h"
#include "engine/device/Folder.h"
#include "engine/value/Json.h"
#include "engine/value/ValueList.h"
#include "gameserver/Limits.h"
#include "tests/gameserver/TablesFixture.h"
#include "tests/support/RefusingDisk.h"

using namespace engine;

namespace {

// The escapes are JSON's: the text holds a backslash and a t, not a tab. So the layout stays in
// one cell on one line of the table.
const std::string card = R"({"x":1.5,"y":2,"z":0,"cardNum":4,"face_down":0,"name":"a\tb\n\"c\""})";
const std::string oneCard = R"({"rounds":[[)" + card + "]]}";
const std::string unfinished = R"({"rounds":[[)" + card + "],[]]}";
// The lock lies one layer above the key and 9 aside, so the key can't be reached without opening
// the lock, which needs the key.
const std::string lockOnKey = R"({"rounds":[[{"x":0,"y":0,"z":0,"cardNum":0,"face_down":0,"trap":3},)"
                              R"({"x":9,"y":0,"z":1,"cardNum":0,"face_down":0,"trap":4}]]})";
// Bars stand for the tabs of the stored table; tests that write or compare that form replace them.
const std::string columns = "id|name|name.de|status|background|rule_set|face_down_stack|forced_cards|min_streak|"
                            "phase_one_length|phase_two_length|tutorial|layout\n";
const std::string barn = "7|Barn|Scheune|Approved|backgrounds/ranch|ForcePlayable|20|[3]|0|0|0|intro|";

class EditorCommandsTest : public TablesFixture {
protected:
    // The start comes first because setStaff() needs a player who exists and throws for an unknown
    // id.
    EditorCommandsTest() {
        table("levels", columns + barn + oneCard);
        restart();
        server->setStaff(std::stoll(client->id()), true);
    }

    // The players are kept on the disk, so the same one is back after a restart, still on the
    // staff.
    void restart() { start(Folder::persistent().path("players.db")); }
    // What the fields don't tell is that of a new level.
    Value save(Client::Fields fields = {}) { return save(*client, std::move(fields)); }
    // An id of -1 asks for a new level, another id changes that level. The usual values go out
    // with such a change too: it sets the face-down stack to 25 unless told otherwise.
    static Value save(Client &designer, Client::Fields fields) {
        const Client::Fields usual{{"levelsType", "-1"},    {"minStreak", "1"},
                                   {"faceDownStack", "25"}, {"phaseOneLength", "4"},
                                   {"phaseTwoLength", "9"}, {"status", "Building"},
                                   {"layout", oneCard},     {"background", "shared/sharedBackground"}};
        for (const auto &field : usual)
            if (std::ranges::count(fields, field.first, &Client::Fields::value_type::first) == 0)
                fields.push_back(field);
        return designer.ask("EditorLevelSave", fields);
    }
    // Fixed numbers go along with the status, so a successful call also sets the face-down stack
    // to 12.
    std::string setStatus(const std::string &id, const std::string &status) {
        return refusal("EditorUpdateLevelValues", {{"levelsType", id},
                                                   {"faceDownStack", "12"},
                                                   {"minStreak", "1"},
                                                   {"phaseOne", "2"},
                                                   {"phaseTwo", "3"},
                                                   {"status", status}});
    }
    std::int64_t nextApprovable(const std::string &after) {
        return client->ask("EditorFindNextApprovableLevel", {{"levelsType", after}})["levelId"].integer();
    }
    static Value level(const Client &game, const std::string &id) { return game.tables().at("levels")[id]; }
    static std::string file() { return Folder::persistent().read("editedLevels.tsv").value_or(""); }
};

TEST_F(EditorCommandsTest, AreForTheStaffAlone) {
    server->setStaff(std::stoll(client->id()), false);
    EXPECT_EQ(save()["refused"].text(), "for developers only");
    EXPECT_EQ(setStatus("7", "Approved"), "for developers only");
    EXPECT_EQ(refusal("EditorOpen"), "for developers only");
    EXPECT_EQ(file(), "");
    EXPECT_THROW(server->setStaff(5555, true), std::runtime_error);
}

TEST_F(EditorCommandsTest, ChangeOnlyWhatTheEditorShowsAndKeepItAsATable) {
    // Level 7 keeps its background, names, rule set and tutorial, although save() sends another
    // background; the numbers, status and layout are taken over. The blanks before the layout are
    // dropped.
    EXPECT_EQ(save({{"levelsType", "7"}, {"status", "Approved"}, {"layout", "\n " + oneCard}})["levelId"].integer(), 7);
    EXPECT_EQ(save()["levelId"].integer(), 8);
    // The repeated request gives the same id and makes no second level, which is why the save
    // after the restart gets 9.
    EXPECT_EQ(client->askAgain()["levelId"].integer(), 8);
    EXPECT_EQ(refusal("EditorUpdateFacedownStack", {{"levelsType", "8"}, {"faceDownStack", "0"}}), "");
    std::string expected = columns + "7|Barn|Scheune|Approved|backgrounds/ranch|ForcePlayable|25|[3]|1|4|9|intro|" +
                           oneCard + "\n8|Level 8||Building|shared/sharedBackground|Default|0|[]|1|4|9||" + oneCard +
                           "\n";
    std::ranges::replace(expected, '|', '\t');
    EXPECT_EQ(file(), expected);

    const std::string told = json::encode(client->tables().at("levels"));
    restart();
    EXPECT_EQ(json::encode(client->tables().at("levels")), told);
    EXPECT_EQ(save()["levelId"].integer(), 9);
    EXPECT_TRUE(file().starts_with(expected));
}

TEST_F(EditorCommandsTest, KeepANewLevelAsALineThatFitsIntoTheShippedTable) {
    save();
    std::string expected = columns + "8|Level 8||Building|";
    std::ranges::replace(expected, '|', '\t');
    EXPECT_TRUE(file().starts_with(expected)) << file();
}

TEST_F(EditorCommandsTest, RefuseWhatPlayersCouldNotPlay) {
    // Fields left out here are filled in from a valid new level, so the listed ones cause the
    // refusal. A tab would break the row apart, the added spaces alone reach the limit for a
    // layout, and the id 8 doesn't exist yet. Descheduling level 7 would leave no approved level
    // to deal.
    const Client::Fields cases[] = {
        {{"layout", "rounds"}},
        {{"layout", R"({"rounds":[]})"}},
        {{"layout", R"({"rounds":[3]})"}},
        {{"layout", R"({"rounds":[[{"x":1,"y":2,"z":0,"cardNum":4}]]})"}},
        {{"layout", R"({"rounds":[[{"x":1,"y":2,"z":0,"cardNum":14,"face_down":0}]]})"}},
        {{"layout", R"({"rounds":[[{"x":1e300,"y":2,"z":0,"cardNum":1,"face_down":0}]]})"}},
        {{"layout", oneCard + std::string(gameserver::limits::layoutSize, ' ')}},
        {{"layout", unfinished}, {"status", "Approved"}},
        {{"status", "Building\tApproved"}},
        {{"background", "a\tb"}},
        {{"faceDownStack", "2000000000"}},
        {{"faceDownStack", "-1"}},
        {{"faceDownStack", "0"}, {"status", "Approved"}},
        {{"phaseOneLength", "-1"}},
        {{"levelsType", "8"}},
        {{"levelsType", "7"}, {"status", "Descheduled"}}, // the only approved one
    };
    for (const Client::Fields &fields : cases)
        EXPECT_EQ(save(fields)["code"], Value(std::int64_t(0))) << fields[0].second.substr(0, 80);
    EXPECT_EQ(file(), "");
    EXPECT_EQ(server->tables().cell("levels", 7, "status").text(), "Approved");
}

TEST_F(EditorCommandsTest, ApproveOnlyWhatCanBeWonAndSayWhyNot) {
    // Trap 3 is the key and 4 the lock. The first layout has them in different rounds; the second
    // has 3 cards altogether, so a minimum streak of 3 can be reached and 4 can't.
    const std::string key = R"({"x":1,"y":2,"z":0,"cardNum":4,"face_down":0,"trap":3})",
                      lock = R"({"x":900,"y":2,"z":0,"cardNum":5,"face_down":0,"trap":4})",
                      keyInAnotherRound = R"({"rounds":[[)" + key + "],[" + lock + "]]}",
                      both = R"({"rounds":[[)" + key + "," + lock + "],[" + key + "]]}";
    const auto approve = [&](const std::string &layout, const std::string &streak) {
        return save({{"layout", layout}, {"minStreak", streak}, {"status", "Approved"}})["refused"].text();
    };
    EXPECT_EQ(approve(keyInAnotherRound, "0"), "a level with a lock but no key in round 2 can't be approved");
    EXPECT_EQ(approve(both, "4"), "a level with a minimum streak of 4 and 3 table cards can't be approved");
    EXPECT_EQ(approve(both, "3"), "");

    // Without approval it may be saved, and it becomes level 9, since the approved one above took
    // 8. The check comes again when just its values and status are changed.
    save({{"layout", keyInAnotherRound}});
    EXPECT_NE(setStatus("9", "Approved"), "");
    EXPECT_EQ(setStatus("9", "Pending"), "");
}

TEST_F(EditorCommandsTest, ApproveNoLockAboveAKey) {
    struct Card {
        int x, z;
        Trap trap;
    };
    const auto approve = [&](const std::vector<Card> &cards) {
        ValueList round;
        for (const Card &card : cards)
            round.add(ValueMap{
                {"x", card.x}, {"y", 0}, {"z", card.z}, {"cardNum", 0}, {"face_down", 0}, {"trap", int(card.trap)}});
        // Outside the loop, card is the JSON text from the top again. This plain first round makes
        // the tested one round 2, as the refusal says.
        const ValueList first{json::decode(card)};
        const std::string layout = json::encode(ValueMap{{"rounds", ValueList{first, round}}});
        return std::string(save({{"layout", layout}, {"status", "Approved"}})["refused"].text());
    };
    using enum Trap;
    // Cards 90 or 150 apart overlap, those 300 apart don't. In the third case the lock holds down
    // the middle card, which in turn covers the key. In the fourth a second key lies free, yet the
    // one under the lock is enough for a refusal.
    const std::vector<Card> withoutEnd[] = {
        {{0, 0, Key}, {90, 1, Lock}},
        {{0, 0, Key}, {90, 0, Lock}}, // the game lays the later one on top
        {{0, 0, Key}, {150, 1, None}, {300, 2, Lock}},
        {{300, 2, Lock}, {150, 1, Key}, {900, 0, Key}},
    };
    for (const auto &cards : withoutEnd)
        EXPECT_EQ(approve(cards), "a level with a lock above a key in round 2 can't be approved");
    // A key may lie on a lock, and with the same z the later card in the list is the upper one. A
    // lock may also cover a plain card, as long as no key lies beneath.
    const std::vector<Card> winnable[] = {
        {{0, 1, Key}, {90, 0, Lock}},
        {{90, 0, Lock}, {0, 0, Key}},
        {{0, 0, None}, {90, 1, Lock}, {300, 0, Key}},
        {{0, 0, Key}, {150, 1, None}, {300, 0, Lock}},
    };
    for (const auto &cards : winnable)
        EXPECT_EQ(approve(cards), "");
}

TEST_F(EditorCommandsTest, AStoredLevelThatCannotBeWonOnlyLosesItsApproval) {
    // Level 8 asks for a streak of 61 with one card, and 10 has its lock on the key. The server
    // still starts and lowers these two to Pending, while 9 stays approved.
    std::string stored = columns + "8|Hut||Approved|backgrounds/ranch|Default|20|[]|61|0|0||" + oneCard +
                         "\n9|Inn||Approved|backgrounds/ranch|Default|20|[]|1|0|0||" + oneCard +
                         "\n10|Mill||Approved|backgrounds/ranch|Default|20|[]|1|0|0||" + lockOnKey + "\n";
    std::ranges::replace(stored, '|', '\t');
    Folder::persistent().write("editedLevels.tsv", stored);
    restart();
    EXPECT_EQ(level(*client, "8")["status"].text(), "Pending");
    EXPECT_EQ(level(*client, "9")["status"].text(), "Approved");
    EXPECT_EQ(level(*client, "10")["status"].text(), "Pending");
}

TEST_F(EditorCommandsTest, SaveOverANewerLevelOnlyWhenToldSo) {
    const std::string opened(save()["version"].text());
    const auto saveFrom = [&](const std::string &version, const char *phase) {
        return save({{"levelsType", "8"}, {"knownVersion", version}, {"phaseOneLength", phase}});
    };
    const std::string byAnother(saveFrom(opened, "5")["version"].text());
    // This designer still knows the first version, while the level has moved on. The answer 2
    // brings the current version, with which a deliberate save goes through later, and the level
    // keeps its 5.
    const Value answer = saveFrom(opened, "6");
    EXPECT_EQ(answer["code"].integer(), 2);
    EXPECT_EQ(answer["version"].text(), byAnother);
    EXPECT_EQ(level(*client, "8")["phase_one_length"].integer(), 5);
    const Client::Fields values{{"levelsType", "8"},     {"faceDownStack", "12"}, {"minStreak", "1"},
                                {"phaseOne", "7"},       {"phaseTwo", "3"},       {"status", "Pending"},
                                {"knownVersion", opened}};
    EXPECT_EQ(client->ask("EditorUpdateLevelValues", values)["code"].integer(), 2);

    restart(); // the file keeps the level as it was sent
    EXPECT_EQ(saveFrom(byAnother, "6")["code"].integer(), 1);
    EXPECT_EQ(level(*client, "8")["phase_one_length"].integer(), 6);
}

TEST_F(EditorCommandsTest, AnEditOutlivesANewerGameAndTakesNothingFromIt) {
    const auto ship = [&](const std::string &rows) {
        table("levels", columns + rows);
        restart();
    };
    const std::string rest = "|Approved|backgrounds/dusk|Default|30|[]|0|0|0|lesson|" + oneCard + "\n";
    save({{"levelsType", "7"}, {"status", "Approved"}});
    save({{"status", "Approved"}});
    // The new game ships a level 8 too. That one keeps the id, and the staff's level moves to
    // 1000000. The barn takes its German name, background and tutorial from the new game, and the
    // face-down stack of 25 from the edit.
    ship("7|Barn|Stall" + rest + "8|Mill|Mühle" + rest);
    EXPECT_EQ(json::encode(level(*client, "7")["name"]), json::encode(Value(R"({"en":"Barn","de":"Stall"})")));
    EXPECT_EQ(level(*client, "7")["tutorial"].text(), "lesson");
    EXPECT_EQ(level(*client, "7")["background"].text(), "backgrounds/dusk");
    EXPECT_EQ(level(*client, "7")["face_down_stack"].integer(), 25);
    EXPECT_EQ(level(*client, "8")["face_down_stack"].integer(), 30);
    EXPECT_EQ(level(*client, "1000000")["name"].text(), "Level 8");
    EXPECT_EQ(level(*client, "1000000")["status"].text(), "Approved") << "the staff made it";

    // A level 7 with another name is another level, so the edited barn moves to 1000001 and waits
    // for approval. The second start shows that the new ids don't change again.
    for (int starts = 0; starts < 2; ++starts) {
        ship("7|Inn|Gasthof" + rest + "8|Mill|Mühle" + rest);
        EXPECT_EQ(level(*client, "7")["face_down_stack"].integer(), 30);
        EXPECT_EQ(level(*client, "1000000")["name"].text(), "Level 8");
        EXPECT_EQ(level(*client, "1000001")["face_down_stack"].integer(), 25);
        EXPECT_EQ(level(*client, "1000001")["status"].text(), "Pending") << "it was the barn";
    }
}

TEST_F(EditorCommandsTest, ALevelWithoutAnIdGetsOneThatStays) {
    // The table has no id column at all. The second start must find the id that the first one
    // gave, not hand out a new one.
    Folder::persistent().write("editedLevels.tsv", "name\tstatus\tlayout\nOurs\tBuilding\t" + oneCard + "\n");
    for (int starts = 0; starts < 2; ++starts) {
        restart();
        EXPECT_EQ(level(*client, "1000000")["name"].text(), "Ours");
    }
}

// Each has a server of its own, with the same files.
TEST_F(EditorCommandsTest, TwoWindowsOfOneDeviceKeepEachOthersLevels) {
    gameserver::GameServer second({assets, Folder::persistent().path("players.db"), Client::signature, "ws://host"});
    Client window(second);
    window.start();
    const std::string opened(save()["version"].text());
    // This window was started before level 8 was made, yet gets 9: a save takes in the file first.
    EXPECT_EQ(save(window, {})["levelId"].integer(), 9);
    EXPECT_EQ(save()["levelId"].integer(), 10);

    const Client::Fields change{{"levelsType", "8"}, {"knownVersion", opened}, {"phaseOneLength", "5"}};
    EXPECT_EQ(save(change)["code"].integer(), 1);
    EXPECT_EQ(save(window, change)["code"].integer(), 2);
    EXPECT_EQ(level(window, "8")["phase_one_length"].integer(), 5);
    window.ask("EditorOpen");
    EXPECT_EQ(json::encode(level(window, "10")), json::encode(level(*client, "10")));
}

TEST_F(EditorCommandsTest, TakeInWhatIsWrittenByHandMeanwhile) {
    save();
    std::string text = file();
    text.replace(text.find("Level 8"), 7, "Mill");
    Folder::persistent().write("editedLevels.tsv", text);
    save();
    client->ask("EditorOpen");
    EXPECT_EQ(level(*client, "8")["name"].text(), "Mill");
    EXPECT_NE(file().find("Mill"), std::string::npos);

    const std::string broken = file() + "11\tHut\n12\n11\n";
    Folder::persistent().write("editedLevels.tsv", broken);
    EXPECT_NE(save()["refused"].text().find("editedLevels.tsv:6: the id 11 is taken"), std::string::npos);
    EXPECT_EQ(file(), broken);
}

TEST_F(EditorCommandsTest, ATestEndsNoWinStreakOfTheTester) {
    const auto streak = [&] { return client->number("users", "", "streak"); };
    win(*client);
    ASSERT_EQ(streak(), 1);
    // A game left running counts as lost at the next GameBefore. Beginning a test ends it without
    // that, so the streak stays 1; off the staff the test is refused and the last GameBefore sets
    // it to 0.
    client->ask("GameBefore");
    EXPECT_EQ(refusal("EditorTestBegin"), "");
    EXPECT_EQ(refusal("GameAfterWin"), "no game is running");
    client->ask("GameBefore");
    EXPECT_EQ(streak(), 1);

    server->setStaff(std::stoll(client->id()), false);
    EXPECT_EQ(refusal("EditorTestBegin"), "for developers only");
    client->ask("GameBefore");
    EXPECT_EQ(streak(), 0);
}

TEST_F(EditorCommandsTest, OfferPendingLevelsInTurnAndApproveNoUnfinishedOne) {
    for (const std::string &layout : {oneCard, unfinished, oneCard})
        save({{"status", "Pending"}, {"layout", layout}});
    EXPECT_EQ(nextApprovable("0"), 8);
    EXPECT_EQ(nextApprovable("8"), 10);
    EXPECT_EQ(nextApprovable("10"), -1);
    EXPECT_NE(setStatus("9", "Approved"), "");
    EXPECT_EQ(setStatus("8", "Approved"), "");
    EXPECT_EQ(level(*client, "8")["face_down_stack"].integer(), 12);
    EXPECT_EQ(nextApprovable("0"), 10);
}

TEST_F(EditorCommandsTest, DealAnApprovedLevelWithItsRowToAGameThatStartedEarlier) {
    Client player(*server, "another device");
    player.start();
    save({{"status", "Pending"}});
    // Even after beating level 7 the player isn't dealt the pending one. Once approved, its row
    // has to come with the answer, as this game started before the level existed.
    win(player);
    EXPECT_EQ(player.ask("GameBefore")["level_type"].integer(), 7);
    setStatus("8", "Approved");
    EXPECT_EQ(player.ask("GameBefore")["level_type"].integer(), 8);
    EXPECT_EQ(level(player, "8")["layout"].text(), oneCard);
}

TEST_F(EditorCommandsTest, RefuseASaveThatTheDiskDoesNotTake) {
    // A folder in the place of the file makes the write fail. The refused level must not remain in
    // the server's tables either.
    Folder::persistent().create("editedLevels.tsv/inTheWay");
    EXPECT_EQ(save()["refused"].text(), "the server can't write to its disk");
    EXPECT_EQ(server->tables().rows("levels").size(), 1u);
}

TEST_F(EditorCommandsTest, KeepWhatWasSavedThoughTheDiskRefusesItAtTheEnd) {
    save();
    const std::string before = file();
    bool isChanged = false, isAdded = false; // so the designer has read: a quick disk refuses at once
    {
        // The disk refuses until this block ends. A save may be confirmed before that is noticed,
        // so the checks further down follow what each answer promised.
        const RefusingDisk disk;
        isChanged = save({{"levelsType", "8"}, {"phaseOneLength", "5"}})["code"].integer() == 1;
        isAdded = save({{"phaseOneLength", "6"}})["code"].integer() == 1;
        EXPECT_EQ(file(), before);
    }
    gameserver::GameServer second({assets, Folder::persistent().path("players.db"), Client::signature, "ws://host"});
    Client window(second);
    window.start();
    // The other server finds just level 8 in the file and gives out 9, the id that the first
    // server may hold for its unwritten level.
    EXPECT_EQ(save(window, {{"phaseOneLength", "7"}})["levelId"].integer(), 9);

    // This request lets the first server write what it still holds. Its own new level gives way to
    // the 9 on the disk and moves to 1000000; a missing level reads as 0.
    client->ask("GetMe");
    restart();
    EXPECT_EQ(level(*client, "8")["phase_one_length"].integer(), isChanged ? 5 : 4);
    EXPECT_EQ(level(*client, "9")["phase_one_length"].integer(), 7) << "another window's";
    EXPECT_EQ(level(*client, "1000000")["phase_one_length"].integer(), isAdded ? 6 : 0);
}

TEST_F(EditorCommandsTest, TheGameWritesARefusedLevelAgainAlsoWhileItAsksForNothing) {
    const auto inGame = gameserver::GameServer::serve(
        "host", {assets, Folder::persistent().path("players.db"), Client::signature, "ws://host"});
    Client designer(*inGame);
    designer.start();
    bool isSaved = false; // so the designer has read: a quick disk refuses at once
    {
        const RefusingDisk disk;
        isSaved = save(designer, {})["code"].integer() == 1;
        EXPECT_EQ(file(), "");
    }
    // No request is sent here: the running game has to write the level by itself, provided that
    // the save was confirmed.
    play(11);
    EXPECT_EQ(file().find("Level 8") != std::string::npos, isSaved);
}

TEST_F(EditorCommandsTest, ADamagedFileStopsAServerButNoGame) {
    save();
    const std::string sound = file(), damaged = sound + "9\tHut\n";
    Folder::persistent().write("editedLevels.tsv", damaged);
    EXPECT_THROW(restart(), std::runtime_error);

    // Inside a game the server starts nonetheless, with the shipped levels and one complaint. The
    // editor's requests are refused and leave the file as it is, until EditorOpen finds it
    // repaired; that takes no restart.
    const auto inGame = gameserver::GameServer::serve(
        "host", {assets, Folder::persistent().path("players.db"), Client::signature, "ws://host"});
    ASSERT_EQ(complaints.size(), 1u);
    EXPECT_NE(complaints[0].find("editedLevels.tsv:3: "), std::string::npos);
    Client designer(*inGame);
    designer.start();
    EXPECT_EQ(level(designer, "7")["layout"].text(), oneCard);
    for (const Value &answer : {designer.ask("EditorOpen"), save(designer, {})})
        EXPECT_NE(answer["refused"].text().find("editedLevels.tsv:3: "), std::string::npos);
    EXPECT_EQ(file(), damaged);

    Folder::persistent().write("editedLevels.tsv", sound);
    designer.ask("EditorOpen");
    EXPECT_EQ(level(designer, "8")["name"].text(), "Level 8");
    EXPECT_EQ(save(designer, {})["levelId"].integer(), 9);
}

} // namespace
