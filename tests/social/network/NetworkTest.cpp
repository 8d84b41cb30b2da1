// The game's side of the social network, against a network whose every answer the test decides.
#include "data/rows/MarrowenAuthority.h"
#include "engine/services/SocialNetwork.h"
#include "engine/value/Json.h"
#include "platform/signin/AuthenticationFacebook.h"
#include "social/gifts/ModalFacebookGifts.h"
#include "social/network/FacebookHelpers.h"
#include "social/network/ModalFacebookFriendSelect.h"
#include "social/network/ShareableMoments.h"
#include "social/network/SocialGraph.h"
#include "social/referrals/ModalReferralQuick.h"
#include "tests/support/StagedGameTest.h"

using namespace engine;

namespace {

using ListType = FacebookFriendsList::ListType;
using Outcome = SocialNetwork::Outcome;
using Ids = std::vector<std::string>;

// Notes what the game asks of the network and leaves the answering to the base class, which looks
// the path up among the answers a test has set. Deletions are kept apart from other calls.
// Requests to friends are answered from a list of outcomes.
struct ScriptedNetwork : SocialNetwork {
    void call(const std::string &method, const std::string &path, Owner owner,
              std::function<void(ValueMap)> answer) override {
        (method == "DELETE" ? deleted : asked).push_back(path);
        SocialNetwork::call(method, path, owner, answer);
    }
    void request(const std::string &, const Ids &friends, const std::string &, const std::string &, Owner owner,
                 std::function<void(Outcome)> ended) override {
        // Noted before the outcome is chosen, so size() - 1 is the index of this very request. The
        // answer comes later, not within the call, as it would from a network.
        chunks.push_back(friends.size());
        answerLater(owner, ended, chunks.size() <= outcomes.size() ? outcomes[chunks.size() - 1] : Outcome::Sent);
    }

    std::vector<Outcome> outcomes; // of the requests in turn; the rest are sent
    std::vector<std::size_t> chunks;
    Ids asked, deleted;
};

// Puts the scripted network in place of the stage's own and marks the player as signed in to it.
// Tests write the answers first and then call the game's code, waiting for the callbacks.
class NetworkTest : public StagedGameTest {
protected:
    NetworkTest() {
        // Comes first, so that the network set below isn't replaced by the stage's start. The
        // fixed time decides which gifts are still new enough.
        perform("options --template contexts/contextMain --player regular --time 2027-03-08T12:00; wait 1");
        Service<SocialNetwork>::use(std::unique_ptr<SocialNetwork>(network = new ScriptedNetwork));
        network->loggedIn = true;
        network->granted = {"email", "user_friends"};
        PublishingEngine::AuthenticationFacebook::setConnected(true);
    }
    // The text must be a JSON object, since it is kept as a map.
    void answer(const std::string &path, const std::string &text) { network->answers[path] = json::decode(text).map(); }
    // The full stop ends the number, so that a search for "118." or "1." can't also hit a longer
    // one.
    void haveFriends(int count) {
        ValueList friends;
        for (int id = 1; id <= count; ++id)
            friends.add(ValueMap{{"id", id}, {"name", "Friend " + std::to_string(id) + "."}});
        network->answers[SocialGraph::Friends] = {{"data", friends}};
    }

    // Owned by the service. This is only the test's view of it.
    ScriptedNetwork *network = nullptr;
};

// Three pages: the first gives A, as its second entry has no name, the next gives C, as B has no
// id, and the last fails. What was gathered until then is handed over once, as "A1C3.".
TEST_F(NetworkTest, FriendsComeOnceFromAllPagesUpToOneThatFails) {
    const std::string first = SocialGraph::Friends;
    answer(first,
           R"({"data": [{"id": 1, "name": "A"}, {"id": 2}], "paging": {"next": "", "cursors": {"after": "x"}}})");
    answer(first + "&after=x",
           R"({"data": [{"name": "B"}, {"id": "3", "name": "C"}], "paging": {"next": "", "cursors": {"after": "y"}}})");
    answer(first + "&after=y", R"({"error": "no"})");
    std::string names;
    const auto note = [&](const FacebookFriendsList::Friends &friends) {
        for (const auto &one : friends)
            names += one.name + one.id;
        names += ".";
    };
    // Answered at once with an empty list and without asking the network.
    FacebookFriendsList(ListType::Invitable, note);
    EXPECT_EQ(names, ".");
    EXPECT_TRUE(network->asked.empty());
    // The object is a temporary, gone with this statement, while the pages arrive during the wait.
    // Loading can't depend on its lifetime.
    FacebookFriendsList(ListType::All, note);
    perform("wait 11");
    EXPECT_EQ(names, ".A1C3.");
}

// Friends and those who can be invited end up in one list, told apart by "installed", 1 or 0. The
// picture's address is taken out of its nested data.
TEST_F(NetworkTest, HelpersMakeRowsOfFriendsAndRequests) {
    haveFriends(1);
    answer(SocialGraph::InvitableFriends, R"({"data": [{"id": "9", "picture": {"data": {"url": "face"}}}]})");
    answer(SocialGraph::Requests, R"({"data": [{"from": {"id": "9", "name": "Ann"}, "to": {"name": "Bob"}}]})");
    answer("/me/friends/55", R"({"data": [{}]})");
    FacebookHelpers::Rows friends, requests;
    FacebookHelpers::GetFriendsList(ListType::All, [&](const auto &rows) { friends = rows; });
    FacebookHelpers::GetPendingRequests([&](const auto &rows) { requests = rows; });
    std::string areFriends;
    for (const char *id : {"0", "55", "56"}) {
        // The same row is rewritten before any answer is waited for, so each call has to read the
        // id at once. "0" means no account, 55 has an entry in its answer, and for 56 no answer is
        // set: no, yes, no.
        Game::Me()->defaultRow()->set("fb_id", id);
        FacebookHelpers::IsFriendsWithMe(Game::Me(), [&](bool isFriend) { areFriends += isFriend ? "y" : "n"; });
    }
    perform("wait 0.5");
    EXPECT_EQ(areFriends, "nyn");
    ASSERT_EQ(friends.size(), 2u);
    EXPECT_EQ(friends[0].getInt("installed"), 1);
    EXPECT_EQ(friends[1].getString("picture") + friends[1].getString("installed"), "face0");
    ASSERT_EQ(requests.size(), 1u);
    EXPECT_EQ(requests[0].getString("send_name") + requests[0].getString("recipient_name"), "AnnBob");
}

// A chunk holds up to 50, so 101 make 50, 50 and 1. A cancelled chunk ends the sending, leaving
// the 50 that went before. A failed one is only left out, so 50 + 1 = 51 count. With no recipients
// no request is made, but the caller still gets its 0.
TEST_F(NetworkTest, RequestsGoInChunksAndOnlyThoseThatWereSentCount) {
    const struct {
        std::size_t recipients;
        std::vector<Outcome> outcomes;
        std::vector<std::size_t> chunks;
        int sent;
    } cases[] = {{0, {}, {}, 0},
                 {101, {}, {50, 50, 1}, 101},
                 {101, {Outcome::Sent, Outcome::Cancelled}, {50, 50}, 50},
                 {101, {Outcome::Failed}, {50, 50, 1}, 51}};
    for (const auto &one : cases) {
        network->chunks.clear();
        network->outcomes = one.outcomes;
        std::vector<int> reports;
        // The recipients are one id repeated, as only the number of them matters.
        ModalFacebookFriendSelect::ChunkAndSend(Ids(one.recipients, "1"), "", "", "",
                                                [&](int sent) { reports.push_back(sent); });
        perform("wait 0.2");
        EXPECT_EQ(network->chunks, one.chunks);
        // One report for the whole, not one for each chunk.
        EXPECT_EQ(reports, std::vector{one.sent});
    }
}

TEST_F(NetworkTest, ThePickerKeepsTheChoiceOfFriendsWhoHaveNoCellYetOrAreHidden) {
    haveFriends(120);
    Ids chosen;
    // Friend 1 is excluded, so 119 of the 120 start out selected.
    ModalFacebookFriendSelect::Make([&](const Ids &who) { chosen = who; }, ListType::All, {"1"});
    // Selecting none must also reach friends whose cells haven't been made yet. The search then
    // hides the one chosen first, who still counts and is sent.
    perform("until send; wait 1; expect selectedCount 119; tap none; tap chosen[1]; tap search; type d 118.; wait 1");
    perform("expect friends Friend 118.; tap chosen; expect selectedCount 2; tap send");
    EXPECT_EQ(chosen, (Ids{"2", "118"}));
}

TEST_F(NetworkTest, OnlyGiftsOfTheLastWeekAreListedAndAPaidOneGoesAlsoAfterTheScreen) {
    // Builds an entry as the network would list it. Without a sender it can't be shown as a gift
    // from anybody.
    const auto request = [](const char *id, const char *date, const char *data, bool hasSender = true) {
        ValueMap entry{{"id", id}, {"data", data}, {"created_time", date}};
        if (hasSender)
            entry.set("from", ValueMap{{"id", "7"}, {"name", "<b>Ann</b>"}});
        return entry;
    };
    const char *gift = ModalFacebookGifts::GiftData;
    // With its offset, 13:00+0100 is 12:00, exactly a week before the stage's time and already too
    // old. The fresh gift below, at 13:00+0000, is an hour inside the week.
    ValueList requests{request("old", "2027-03-01T13:00:00+0100", gift),
                       request("invitation", "2027-03-08T11:00:00+0000", R"({"type":"ref","ref":5})"),
                       request("nameless", "2027-03-08T11:00:00+0000", gift, false)};
    // Copies of the list share their entries: the gift added during the loop shows up in this
    // answer too, and turns the second result into "y".
    network->answers[SocialGraph::Requests] = {{"data", requests}};
    std::string pending;
    for (int turn = 0; turn < 2; ++turn) {
        ModalFacebookGifts::HasPendingGift([&](bool has) { pending += has ? "y" : "n"; });
        perform("wait 0.1");
        if (turn == 0)
            requests.add(request("fresh", "2027-03-01T13:00:00+0000", gift));
    }
    EXPECT_EQ(pending, "ny");

    perform("tap buttonFacebookGifts; until open; wait 0.5; expect gifts <b>Ann</b> sent you a gift!");
    // Requests that can't be opened as gifts are removed from the network, not just hidden.
    EXPECT_EQ(network->deleted, (Ids{"old", "invitation", "nameless"}));
    // A gift may land in any of the three, so only their sum is compared.
    const auto owned = [&] { return held("currencies", "1") + held("currencies", "2") + held("power_ups", "10"); };
    const int before = owned();
    // The screen is gone before the late network answers. The gift must still be paid out and its
    // request deleted.
    perform("network late; tap open; tap buttonBack; gone modalFacebookGifts; wait 6");
    EXPECT_EQ(network->deleted.back(), "fresh");
    EXPECT_GT(owned(), before);

    perform("network good; setting fb_gifts 0; tap buttonFacebookGifts; wait 1; expect modalMessage aren't available");
}

TEST_F(NetworkTest, AMomentIsPostedWithItsValuesEscaped) {
    setCell("shareable_moments", 1, "type_table", "network_friends");
    setCell("shareable_moments", 1, "title", "%name% & %prize% %unknown%");
    setCell("shareable_moments", 1, "caption", "Hi");
    setCell("shareable_moments", 1, "attachment_type", "");
    // Placeholders are filled in a single pass: the value "%prize%!" is not filled again, and an
    // unknown one stays as it is. The "Ann" given here doesn't appear in the title.
    ShareableMoments::Share(1, 7010, {{"name", "Ann"}, {"prize", "%prize%!"}});
    ASSERT_EQ(network->shared.size(), 1u);
    // Only the part from the address on is compared, where spaces, "&" and "%" must be escaped so
    // as not to break up the query.
    EXPECT_EQ(network->shared[0].substr(network->shared[0].find("&url")),
              "&url=https%3A%2F%2Fplay.pellwick.example%2Flauncher.php%3Fshareable%3D1"
              "&title=Eli%20Sutter%20%26%20%25prize%25%21%20%25unknown%25&description=Hi");
    // Neither a moment that belongs to another player nor one whose method is "Letter" is posted,
    // so the count stays at one.
    ShareableMoments::Share(1, -1, {}, Game::Me()->authority().get<User>("3"));
    setCell("shareable_moments", 1, "method", "Letter");
    ShareableMoments::Share(1, -1);
    EXPECT_EQ(network->shared.size(), 1u);
}

TEST_F(NetworkTest, TheQuickOfferPostsTheInvitationOfAPlayerWhoIsSignedIn) {
    ModalReferralQuick::Make();
    perform("wait 1; expect modalReferralQuick/payout 300; look; tap share");
    ASSERT_EQ(network->shared.size(), 1u);
    EXPECT_NE(network->shared[0].find("&image=https"), std::string::npos);
    PublishingEngine::AuthenticationFacebook::setConnected(false);
    // Without a connection there is nowhere to post, so no dialog is made at all.
    EXPECT_FALSE(ModalReferralQuick::Make());
}

} // namespace
