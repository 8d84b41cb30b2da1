/*
 * Tests the list of friends, the screen that shows it and the dialog for blocking or reporting,
 * from a staged lobby. The lobby is entered first, which empties the cache and wraps the server's
 * handler, so that syncs are counted. Rows queued by a test then become the answer to the next
 * sync, and with none queued the staged server answers as usual. The handler reads the queue when
 * a request arrives, so rows must be queued before the list is asked for or the screen is opened.
 */
#include "clubs/membership/Alliance.h"
#include "core/config/Config.h"
#include "engine/net/Network.h"
#include "engine/value/Json.h"
#include "server/commands/catalogue/SessionCommands.h"
#include "server/commands/catalogue/SocialCommands.h"
#include "social/friends/ChickletFriends.h"
#include "social/friends/FriendsList.h"
#include "social/friends/ModalBlockOrReport.h"
#include "social/friends/ModalFriends.h"
#include "social/network/FacebookFriendsList.h"
#include "tests/support/StagedGameTest.h"
#include "ui/modals/ModalStack.h"

using namespace engine;

namespace {

// In the lobby, with a server whose answer to "FriendListSync" the test can write.
class FriendsTest : public StagedGameTest {
protected:
    void enter(const std::string &options = "--player regular") {
        perform("options --template contexts/contextMain " + options + "; wait 5");
        FriendsList::InvalidCache();
        // The capture copies the present handler before serve() replaces it. Looking it up inside
        // the lambda would find the lambda itself.
        Network::serve(Config::HostName, [this, server = *Network::server(Config::HostName)](const HttpMessage &form) {
            const bool isSync =
                std::ranges::any_of(form.fields, [](const auto &field) { return field.content == "FriendListSync"; });
            syncs += isSync;
            if (!isSync || instructions.empty())
                return server(form);
            return HttpAnswer{
                .content = json::encode(ValueMap{{"code", 1}, {"ins", instructions}, {"fb_friends", networkFriends}})};
        });
    }
    // The meta data say whose row it is: know(2001, "A", "Blocked") queues the "users" row of user
    // 2001 and, under the key 2001, a row in the "friends" set of user 1001, the player.
    void update(const char *object, const std::string &id, const char *rowSet, const std::string &key, ValueMap data) {
        const ValueMap meta{{"object", object}, {"object_id", id}, {"row_set", rowSet}, {"key", key}};
        instructions.add(ValueMap{{"0", "update"}, {"meta", meta}, {"data", data}});
    }
    // Without a state only the user becomes known, with no row among the player's friends, as for
    // somebody whom just the club or the network brings.
    void know(int id, const std::string &name, const std::string &state = {}) {
        update("user", std::to_string(id), "users", "", {{"name", name}, {"level", 88}, {"card_back", 1}});
        if (!state.empty())
            update("user", "1001", "friends", std::to_string(id), {{"userid", id}, {"state", state}});
    }
    // Tests put 1001, the player, among the members too, because the list has to leave the player
    // out.
    void inClubWith(const std::vector<int> &members) {
        update("user", "1001", "users", "", {{"name", "Rosie"}, {"alliance", 900}});
        update("alliance", "900", "alliances", "", {{"name", "Ours"}});
        for (const int id : members)
            update("alliance", "900", "members", std::to_string(id), {{"userid", id}});
    }
    void open(ModalFriends::Mode mode = ModalFriends::Mode::Explore, ModalFriends::SelectCallback chosen = nullptr) {
        screen = ModalFriends::Make(mode, std::move(chosen));
        ModalStack::Show(screen);
        perform("wait 1.5");
    }
    // "Amos:StateFriends …" for the rows of the tab in front that the search leaves.
    std::string rows() const {
        std::string text;
        for (const auto &row : screen->stateObject()->componentsBelow<ChickletFriends>())
            if (row->object().isShown())
                text += row->Name() + ":" + row->inWords() + " ";
        return text;
    }

    // Nothing empties this between turns of a loop, so a second turn queues the same rows again
    // after the first ones.
    ValueList instructions;
    ValueList networkFriends;
    int syncs = 0;
    // Doesn't keep the screen alive: it turns false once the screen is gone, which the tests use
    // to see whether it has closed.
    Ref<ModalFriends> screen;
};

} // namespace

TEST_F(FriendsTest, OneSyncServesAllWhoWaitUntilItIsOldOrThePlayerIsFetchedAnew) {
    enter();
    std::string told;
    const auto get = [&](char mark) { FriendsList::Get([&, mark](const auto &) { told += mark; }, true, true, true); };
    for (const char mark : {'a', 'b', 'c'})
        get(mark);
    perform("wait 1");
    EXPECT_EQ(told, "abc");
    // The answer is now about 236 seconds old and still serves, within the call itself. Five
    // seconds later it is too old.
    perform("skip 235s");
    get('d');
    EXPECT_EQ(told, "abcd") << "at once";
    EXPECT_EQ(syncs, 1);

    perform("skip 5s");
    EXPECT_FALSE(FriendsList::CacheValid());
    get('e');
    perform("wait 1");
    EXPECT_TRUE(FriendsList::CacheValid());
    // No time passes here, so it is the event alone that empties the cache.
    ServerBase::OnAfterGetMe().raise();
    EXPECT_FALSE(FriendsList::CacheValid());
}

// The digit is the source: 0 a friends row, 1 the club, 2 the network. 2001 and 2002 have rows,
// which win over club and network. 2003 is in both club and network, giving 2 when signed in and 1
// otherwise. 2004 is only in the club.
TEST_F(FriendsTest, ARowGoesBeforeTheNetworkAndThatBeforeTheClub) {
    for (const bool isSignedIn : {false, true}) {
        enter(isSignedIn ? "--player regular --platform GooglePlay --consent earlier" : "--player regular");
        if (isSignedIn) {
            FacebookFriendsList::RequestFriendListPermissions([] {});
            perform("wait 2");
            // Drops what the wait may have cached, so that the Get below syncs with the rows
            // queued here.
            FriendsList::InvalidCache();
        }
        know(2001, "A", "Blocked");
        know(2002, "B", "Blockee");
        inClubWith({1001, 2001, 2003, 2004});
        // Ids come as text or as numbers, and both have to match.
        networkFriends = {"2002", 2003};
        std::string merged;
        const auto note = [&](const FriendsList::Relations &known) {
            for (const auto &[id, relation] : known)
                merged += relation.userId + ":" + std::to_string(int(relation.source)) + " ";
        };
        FriendsList::Get(note, true, true, true);
        // With no source wanted this must add nothing to the text.
        FriendsList::Get(note, false, false, false);
        perform("wait 1");
        EXPECT_EQ(merged, isSignedIn ? "2001:0 2002:0 2003:2 2004:1 " : "2001:0 2002:0 2003:1 2004:1 ");
    }
}

TEST_F(FriendsTest, AClubThatIsNotLoadedIsFetchedAndASceneLoadDoesNotLoseTheCaller) {
    for (const bool isInterrupted : {false, true}) {
        enter("--player member");
        FriendsList::UpdateCache(nullptr);
        perform("wait 1; skip 90s; network late");
        const auto club = Game::Me()->alliance();
        // With both sets emptied the club counts as not loaded, and the late network keeps its
        // answer away while the scene changes.
        for (const char *rowSet : {"alliances", "members"})
            for (const auto &row : (*club)[rowSet]->rows())
                (*club)[rowSet]->remove(row);
        std::vector<std::size_t> told;
        FriendsList::Get([&](const auto &known) { told.push_back(known.size()); }, false, true, false);
        EXPECT_TRUE(told.empty());
        perform(isInterrupted ? "open dev/gallery; wait 8" : "wait 8");
        ASSERT_EQ(told.size(), 1u);
        // After a scene load the list may be empty. What counts is that the caller is told exactly
        // once.
        EXPECT_TRUE(isInterrupted || told[0] > 0);
    }
}

// Zeb has asked and comes first. The rest are in alphabetical order, where bytes would give Fay,
// Hal, abe, Émile. Émile has three sources but one row. Gus is only in the blocked tab. Hal and
// Ike have both blocked the player, but only Hal, a club member, is listed, as no friend.
TEST_F(FriendsTest, ListsEverybodyOnceWithRequestsFirst) {
    enter();
    know(2001, "Zeb", "Asked");
    know(2002, "Émile", "Friend");
    know(2003, "abe", "Pending");
    know(2004, "Gus", "Blocked");
    know(2005, "Hal", "Blockee");
    know(2006, "Ike", "Blockee");
    know(2007, "Fay");
    inClubWith({1001, 2002, 2004, 2005});
    networkFriends = {"2002", 2007};
    open();
    EXPECT_EQ(rows(), "Zeb:StateAsked abe:StatePending Émile:StateFriends Fay:StateNotFriends Hal:StateNotFriends ");
    perform("expect player2001 Wants to be friends; expect player2007 From your network; look; tap tabBlocked; "
            "wait 0.5");
    EXPECT_EQ(rows(), "Gus:StateBlocked ");

    std::string chosen;
    open(ModalFriends::Mode::Select, [&](const auto &who) { chosen = who->name(); });
    perform("tap player2003/select; wait 0.5");
    EXPECT_EQ(chosen, "abe");
    // Choosing calls back but leaves the screen open.
    EXPECT_TRUE(screen);
}

// The search has to look through the data, since a list of 70 makes its rows only as needed. It
// ignores case, and it also takes an id: 2068 is one of many called Abe.
TEST_F(FriendsTest, TheSearchFindsRowsThatAreNotMadeYet) {
    enter();
    for (int id = 2000; id < 2070; ++id)
        know(id, id == 2069 ? "Zora" : "Abe", "Friend");
    open();
    perform("tap search; type zOr; wait 0.5");
    EXPECT_EQ(rows(), "Zora:StateFriends ");
    EXPECT_EQ(screen->object().componentsBelow<ChickletFriends>().size(), 1u) << "no others are made for it";
    perform("key Backspace; key Backspace; key Backspace; type 2068; wait 0.5");
    EXPECT_EQ(rows(), "Abe:StateFriends ");
}

TEST_F(FriendsTest, AStrangersNameIsOnlyText) {
    enter();
    know(2001, "<size=300>Big</size> שלום " + std::string(10'000, 'W'), "Asked");
    know(2002, R"({"_type": "localization"})", "Friend");
    open();
    perform("expect player2001 <size=300>Big</size>; expect player2002 _type; look");
}

TEST_F(FriendsTest, AnswersForAClosedScreenDoNoHarm) {
    enter("--player sociable");
    open();
    // While the answer is under way the other button is disabled too, so that a request can't be
    // answered twice.
    perform("network late; tap player7/accept; wait 0.2; expect player7/decline disabled");
    perform("tap buttonBack; wait 8; row friends 7 state = Friend");
    open();
    perform("tap buttonBack; wait 8");
    EXPECT_FALSE(screen);
}

TEST_F(FriendsTest, ShowsWhatAScreenInFrontHasChanged) {
    enter("--player sociable");
    open();
    perform("tap player2/card; wait 1");
    // Called directly, not through the friends screen, which must still show the change when it is
    // in front again.
    ServerBase::FriendListBlock("2", nullptr);
    perform("wait 1; tap buttonBack; wait 1; tap tabBlocked; until player2/unblock");
}

// The row that was tapped is replaced while its request is under way, so the answer must find the
// row by its player.
TEST_F(FriendsTest, AnAnswerReachesARowThatTheSearchHasMadeAnew) {
    enter("--player sociable");
    open();
    perform("network late; tap player7/accept; tap search; type bird; wait 7");
    perform("until player7/gift 0.1");
}

// "close" leaves no word in the text, yet the dialog must go after it as after the others.
TEST_F(FriendsTest, BlockOrReportRunsOnlyWhatWasChosen) {
    enter();
    std::string done;
    for (const std::string button : {"report", "close", "both", "block"}) {
        ModalBlockOrReport::Make([&] { done += "block "; }, [&] { done += "report "; }, [&] { done += "both "; });
        perform("wait 1; look; tap modalBlockOrReport/" + button + "; gone modalBlockOrReport");
    }
    EXPECT_EQ(done, "report both block ");
}
