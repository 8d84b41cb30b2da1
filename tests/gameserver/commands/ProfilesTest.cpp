/*
 * Checks what players may put on their profiles and what others get to see of them. Pictures are
 * uploaded or set by the player and then fetched again, by download or through the object and card
 * answers that a second client asks for. The later tests move the clock to follow the count of
 * days in a row and the answers of neighbours.
 */
#include "contract/Addresses.h"
#include "engine/base/Time.h"
#include "engine/draw/Texture.h"
#include "gameserver/Limits.h"
#include "gameserver/store/Rows.h"
#include "tests/gameserver/town/TownFixture.h"

#include <set>

using namespace engine;

namespace {

class ProfilesTest : public TownFixture {
protected:
    // The same size gives the same bytes, since each pixel is filled alike. A test can therefore
    // compare a download with a picture made here.
    static std::string png(int width, int height) {
        const auto bytes = Pixels{width, height, 4, std::vector<std::uint8_t>(width * height * 4, 200)}.encodePng();
        return {bytes.begin(), bytes.end()};
    }
    HttpAnswer download(const std::string &image) {
        return server->answer(
            {.method = "GET", .host = "host", .path = "/clients/art/" + image, .fields = {}, .headers = {}});
    }
    std::string image() { return client->rows("users").at("")["image"].text(); }
    void logSession() { client->ask("LogSession", {{"distro", "Dev"}}); }
};

TEST_F(ProfilesTest, TakesOnlyAPngOfSaneSizeAndHandsOutItsPixels) {
    start();
    // Besides broken files and wrong sizes, the last case is a good small picture with so many
    // bytes behind it that its length alone rules it out.
    for (const std::string &file :
         {std::string(), std::string("\xFF\xD8\xFF JPEG"), png(200, 200).substr(0, 60), png(700, 700), png(300, 201),
          png(8, 8) + std::string(gameserver::limits::avatarSize, 'x')})
        EXPECT_EQ(refusal("AvatarUpload", {{"avatar", file}}), "no PNG of a fit size") << file.size();
    EXPECT_EQ(image(), "0");
    // A refused upload must not leave a file behind under the first name either.
    EXPECT_EQ(download("avatars/1001-1.png").status, 404);

    // The bytes after the picture are accepted but not kept. What comes back is encoded anew from
    // the pixels and cut to a square of the shorter side: 200 x 266 becomes 200 x 200, and 266 x
    // 100 becomes 100 x 100.
    EXPECT_EQ(refusal("AvatarUpload", {{"avatar", png(200, 266) + "smuggled"}}), "");
    const std::string first = image();
    EXPECT_EQ(download(first).content, png(200, 200));
    EXPECT_EQ(refusal("AvatarUpload", {{"avatar", png(266, 100)}}), "");
    EXPECT_NE(image(), first);
    EXPECT_EQ(download(image()).content, png(100, 100));
}

// Whoever chose the host would learn from where everybody plays who meets that player.
TEST_F(ProfilesTest, OthersFetchPicturesOnlyFromHostsThatTheTownKnows) {
    start();
    Client stranger(*server, "stranger");
    stranger.start();
    const auto isShown = [&](const std::string &picture) {
        // Puts the picture into the row without the command that checks it. This shows that the
        // answer to a stranger filters pictures too, whatever the row holds.
        server->withPlayer(std::stoll(client->id()), [&](gameserver::Rows &rows, std::int64_t player) {
            rows.at({"user", player, "users", ""}).set("image", picture);
        });
        const Value card = stranger.ask("FetchObject", {{"id", client->id()}, {"type", "user"}});
        for (const Value &instruction : card["ins"].list())
            if (instruction["meta"]["object_id"].text() == client->id())
                return instruction["data"]["image"].text() == picture;
        return false;
    };
    for (const std::string &picture :
         {Addresses::defaultPicture(), std::string("https://graph.facebook.com/55/picture?type=large"),
          std::string("avatars/1001-1.png"), std::string("neighbours/3.png")}) {
        EXPECT_EQ(refusal("SetImage", {{"url", picture}, {"method", "1"}}), "") << picture;
        EXPECT_TRUE(isShown(picture)) << picture;
    }
    // Near misses of the known host: its name as the start of a longer one, as a user name before
    // the @, with a port, without a path or without TLS. The others try a known path on a foreign
    // host, a way out of the picture folder and a text that isn't an address.
    for (const char *picture :
         {"https://evil.example/1001.png", "https://graph.facebook.com.evil.example/1", "https://graph.facebook.com",
          "https://graph.facebook.com@evil.example/1", "https://graph.facebook.com:8080/1",
          "http://graph.facebook.com/1", "https://evil.example/clients/art/avatar.png",
          "avatars/../../index.php?c=GetMe", "//evil.example/1.png", R"(["prefab","modal/modalUserBanned"])"}) {
        EXPECT_EQ(refusal("SetImage", {{"url", picture}, {"method", "1"}}), "no picture from there") << picture;
        EXPECT_FALSE(isShown(picture)) << picture;
    }
}

TEST_F(ProfilesTest, ACardShowsNothingPrivate) {
    start();
    // The session has to be logged first, so that there is a count of sessions that the card could
    // give away.
    logSession();
    Client stranger(*server, "stranger");
    stranger.start();
    const Value card = stranger.ask("GetPlayerCard", {{"userId", client->id()}, {"isFacebook", "0"}});
    std::set<std::string> shown;
    for (const Value &instruction : card["ins"].list())
        if (instruction["meta"]["object_id"].text() == client->id())
            shown.insert(instruction["meta"]["row_set"].text() + " " + instruction["meta"]["key"].text());
    // Shows that the card was filled at all. Without it, the two absences below would also hold
    // for an empty answer.
    EXPECT_TRUE(shown.contains("stats wins"));
    EXPECT_FALSE(shown.contains("stats sessions"));
    EXPECT_FALSE(shown.contains("personal "));
    EXPECT_EQ(refusal("GetPlayerCard", {{"userId", "4711"}, {"isFacebook", "0"}}), "no such player");
    EXPECT_EQ(refusal("FetchObject", {{"id", stranger.id()}, {"type", "server"}}), "no such kind of object");
}

TEST_F(ProfilesTest, CountsTheMostDaysInARowAndNotesWhoIsThere) {
    start();
    // Each pair is the days that pass and the best row after the visit. A second visit on the same
    // day adds nothing, and a gap of two days starts a new row, which is at 2 when the pairs end.
    for (const auto &[days, best] : {std::pair{0, 1}, {0, 1}, {1, 2}, {1, 3}, {2, 3}, {1, 3}}) {
        skip(days * 24 * 60 * 60);
        logSession();
        EXPECT_EQ(client->number("stats", "streak_best", "c"), best);
    }
    for (const int best : {3, 4}) { // the game stays open
        skip(24 * 60 * 60);
        // No new session is logged here, so an ordinary request must carry the row on, from 2 to 3
        // and then 4.
        client->ask("MessagesSync");
        EXPECT_EQ(client->number("stats", "streak_best", "c"), best);
    }
    // Together the two jumps move the clock one day on. The visit in the far future must not break
    // the row, which goes on from 4 to 5.
    for (const int days : {400, -399}) { // the clock is wrong for a visit
        skip(days * 24 * 60 * 60);
        logSession();
    }
    EXPECT_EQ(client->number("stats", "streak_best", "c"), 5);
    EXPECT_EQ(refusal("StatsLog", {{"stat", "streak_best"}, {"statAmount", "99"}}), "no such statistic");
    skip(600);
    client->ask("MessagesSync");
    EXPECT_EQ(client->number("users", "", "last_request"), std::int64_t(Time::utc()));
}

TEST_F(ProfilesTest, ANeighbourAnswersOnceUnlessBlocked) {
    start();
    // Two messages go to neighbour 1 and one to neighbour 2, who is blocked before an answer is
    // due. One answer in all may come.
    for (const char *neighbour : {"1", "1", "2"})
        EXPECT_EQ(refusal("MessageCompose", {{"userId", neighbour}, {"message", "Howdy"}, {"replyTo", "-1"}}), "");
    client->ask("FriendListBlock", {{"userId", "2"}});
    EXPECT_TRUE(client->rows("messages").empty());
    for (int i = 0; i < 2; ++i) {
        skip(61);
        client->ask("MessagesSync");
        // Stops the test if the answer isn't there, because the lines below read its row.
        ASSERT_EQ(client->rows("messages").size(), 1u);
    }
    EXPECT_EQ(client->number("messages", "1", "sender"), 1);
    EXPECT_EQ(refusal("MessageReport", {{"messageId", "1"}, {"messageReason", ""}}), "");
    EXPECT_EQ(refusal("MessageReport", {{"messageId", "2"}, {"messageReason", ""}}), "no such message");
}

} // namespace
