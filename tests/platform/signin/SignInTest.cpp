// Who the sign-in run asks, what it tells the authority, and what happens when somebody doesn't answer.
#include "core/config/Config.h"
#include "data/player/User.h"
#include "data/rows/MarrowenAuthority.h"
#include "engine/device/Device.h"
#include "engine/device/Preferences.h"
#include "engine/services/AppleSignIn.h"
#include "engine/services/PlatformUser.h"
#include "engine/services/SocialNetwork.h"
#include "engine/value/Digest.h"
#include "engine/value/Json.h"
#include "engine/value/ValueList.h"
#include "platform/signin/AuthenticationApple.h"
#include "platform/signin/AuthenticationDeviceID.h"
#include "platform/signin/AuthenticationFacebook.h"
#include "tests/support/EngineTest.h"

using namespace engine;
using Distribution = DistributionPlatform;
using Platform = PublishingEngine::AuthenticationPlatform;

namespace {

// Signs everybody in, and keeps what it was told.
class Authority final : public MarrowenAuthority {
public:
    Authority() : MarrowenAuthority(false) {}
    std::shared_ptr<User> me() override { return nullptr; }
    using MarrowenAuthority::authenticate;
    // Answers within the call itself, so the time a run takes is spent on the platforms alone. The
    // credentials are kept first, as the callback may already look at them.
    void authenticate(const ValueMap &credentials, Answer callback) override {
        told = credentials;
        callback({{"userId", 7}, {"auth", "key"}});
    }

    ValueMap told;
};

// The fixture runs a whole sign-in against the Authority above and puts what that was told into a
// short text, which the tests compare.
class SignInTest : public EngineTest {
protected:
    // The kinds in the order of the run; "+" marks those that are connected. Empty without an end.
    std::string signIn(Distribution distribution, const Value &promptFor = nullptr, double seconds = 0.2) {
        Config::setDistributionPlatform(distribution);
        // What was told and the session are both cleared before a run. kinds() takes a session as
        // the sign that the run has ended, so one left from an earlier run would make an
        // unfinished one look complete.
        authority.told = {};
        session = nullptr;
        authority.authenticate([this](const auto &answer) { session = answer; }, promptFor);
        // A fifth of a second is enough where everybody answers at once. Tests with slow or silent
        // services pass a longer time.
        play(seconds);
        return kinds();
    }
    // Can be asked again later without starting a new run, which is how a test looks at a run that
    // needed more time than signIn() gave it.
    std::string kinds() const {
        std::string kinds;
        for (const auto &[kind, entry] : authority.told)
            kinds += std::string(kind) + (entry["isLoggedIn"].integer() ? "+ " : " ");
        return session ? kinds : "";
    }
    // The list of platforms that may put a question to the player, here with a single entry.
    static Value only(Platform platform) { return ValueList{int(platform)}; }

    Authority authority;
    std::shared_ptr<PublishingSession> session;
    // Both references are bound when the fixture is built. A test that installs another service
    // with use() has to fetch it through get() again, as these don't follow.
    SocialNetwork &network = Service<SocialNetwork>::get();
    PlatformUser &gamesService = Service<PlatformUser>::get();
};

} // namespace

TEST_F(SignInTest, AsksEveryoneWhoMayKnowThePlayer) {
    // The device is connected in each of these runs, so there is always one way in, and it comes
    // last.
    EXPECT_EQ(signIn(Distribution::Dev), "Apple DeviceID+ ");
    EXPECT_EQ(signIn(Distribution::GooglePlay), "Facebook GooglePlayGameServices DeviceID+ ");
    EXPECT_EQ(signIn(Distribution::AppleAppStore), "Facebook Apple GameCenter DeviceID+ ");
    EXPECT_EQ(signIn(Distribution::FacebookCanvas), "Facebook DeviceID+ "); // a guest in a browser
    // From here on the network lets the player in when it asks. The next run still shows Facebook
    // without a plus, because only Apple may put a question there.
    network.allows = true;
    // Those who may show a question come first, even where they are unusual.
    EXPECT_EQ(signIn(Distribution::AmazonApps, only(Platform::Apple)), "Apple Facebook DeviceID+ ");
    EXPECT_EQ(signIn(Distribution::AmazonApps, only(Platform::Facebook)), "Facebook+ DeviceID+ ");
    EXPECT_TRUE(PublishingEngine::AuthenticationFacebook::Connected());
    // The session handed to the callback and the one kept for everybody else have to be the same
    // object.
    EXPECT_EQ(PublishingEngine::CurrentSession(), session);
}

TEST_F(SignInTest, TheWebBuildNamesItsBrowserToAServerOfFriends) {
    network.allows = true;
    Config::setServer("http://localhost:8080");
    // Nobody may put a question here, yet in the browser Facebook comes out connected. The Dev run
    // after it shows that the same server adds no Facebook elsewhere.
    EXPECT_EQ(signIn(Distribution::FacebookCanvas), "Facebook+ DeviceID+ ");
    EXPECT_EQ(signIn(Distribution::Dev), "Apple DeviceID+ ");
}

TEST_F(SignInTest, KnowsADeviceForEver) {
    using Device = PublishingEngine::AuthenticationDeviceID;
    // Players are found by this very text: it may never change.
    EXPECT_EQ(Device::digestOf("device"), "e0a503f16f6a52426613fcde655af8e4");
    EXPECT_NE(Device::digestOf("device"), Device::digestOf("devicf"));
}

TEST_F(SignInTest, GoesOnWithoutThoseWhoDontAnswer) {
    // Drops both callbacks without calling them, so the run can go on only by its own limit of
    // time.
    struct Silent : SocialNetwork {
        void start(Owner, Done) override {}
        void logIn(const std::vector<std::string> &, Owner, Done) override {}
    };
    Service<SocialNetwork>::use(std::make_unique<Silent>());
    EXPECT_EQ(signIn(Distribution::AmazonApps, only(Platform::Facebook), 60), ""); // the player may still be typing
    // Together with the 60 seconds before, this makes 360. By then the run has given up on
    // Facebook, lists it as not connected and ends with the device.
    play(300);
    EXPECT_EQ(kinds(), "Facebook DeviceID+ ");
    // Only logIn() fails here, and by an exception. That has to count as a plain no, within the
    // usual short time and without ending the run.
    struct Broken : SocialNetwork {
        void logIn(const std::vector<std::string> &, Owner, Done) override { throw std::runtime_error("no window"); }
    };
    Service<SocialNetwork>::use(std::make_unique<Broken>());
    EXPECT_EQ(signIn(Distribution::AmazonApps, only(Platform::Facebook)), "Facebook DeviceID+ ");
    Service<SocialNetwork>::get().loggedIn = true; // and only the question for permissions fails
    EXPECT_EQ(signIn(Distribution::AmazonApps, only(Platform::Facebook)), "Facebook+ DeviceID+ ");
}

TEST_F(SignInTest, AsksForPermissionsOnceAWeek) {
    network.loggedIn = network.allows = true;
    // Sets the permissions back to one and signs in with a question allowed. More than one
    // afterwards means that the player was asked and the network granted the rest.
    const auto asked = [&] {
        network.granted = {"public_profile"};
        signIn(Distribution::AmazonApps, only(Platform::Facebook));
        return network.granted.size() > 1;
    };
    EXPECT_TRUE(asked());
    // Six days after the question nothing is asked. Two more make eight, and a new question is
    // due: the run on the sixth day didn't start the week again.
    clock.step(6 * 86400);
    EXPECT_FALSE(asked());
    clock.step(2 * 86400);
    EXPECT_TRUE(asked());
    // The player was asked a moment ago, but a stored value that can't be read as a time counts as
    // long past.
    Preferences::set("fb_last_read", "yesterday");
    EXPECT_TRUE(asked());
    network.granted = {"public_profile"};
    // Eight days later a question would be due. Without a platform in promptFor none is put, and
    // the one permission stays alone.
    clock.step(8 * 86400);
    signIn(Distribution::AmazonApps); // without a question
    EXPECT_EQ(network.granted.size(), 1u);
}

TEST_F(SignInTest, LosesPatienceWithGameCenter) {
    // Says yes, but only after nine seconds, and counts how often it was asked.
    struct Slow : PlatformUser {
        void signIn(Owner owner, std::function<void(bool)> answer) override {
            ++asked;
            after(9, owner, [answer] { answer(true); });
        }
        int asked = 0;
    };
    // Two failures are on record already, so one more reaches the number at which the run stops
    // asking.
    Preferences::set("gcFails", 2);
    Service<PlatformUser>::use(std::make_unique<Slow>());
    // The cast holds because a Slow was installed on the line before; it is needed to read the
    // counter.
    auto &slow = static_cast<Slow &>(Service<PlatformUser>::get());
    slow.available = true;
    // After 8.2 seconds the run is complete without Game Center, so it doesn't wait for the answer
    // at nine.
    EXPECT_EQ(signIn(Distribution::AppleAppStore, nullptr, 8.2), "Facebook Apple GameCenter DeviceID+ ");
    play(5);
    EXPECT_EQ(Preferences::integer("gcFails"), 3); // the late answer changes nothing
    // With three failures on record this run ends within a fifth of a second, and the counter
    // below stays at 1: Game Center isn't asked any more.
    EXPECT_EQ(signIn(Distribution::AppleAppStore), "Facebook Apple GameCenter DeviceID+ ");
    EXPECT_EQ(slow.asked, 1);
}

TEST_F(SignInTest, RemembersGamesServicesAndApple) {
    gamesService.available = true;
    EXPECT_EQ(signIn(Distribution::GooglePlay), "Facebook GooglePlayGameServices+ DeviceID+ ");
    // The service is gone, but the sign-in that worked before is remembered and still counts as
    // connected.
    gamesService.available = false;
    EXPECT_EQ(signIn(Distribution::GooglePlay), "Facebook GooglePlayGameServices+ DeviceID+ ");

    auto &apple = Service<AppleSignIn>::get();
    // An authorised credential alone isn't enough: the first run has no leave to ask and stays
    // unconnected. After one run with a question the user is remembered, and the third needs none.
    apple.credential = {AppleSignIn::State::Authorized, "rosie", "token"};
    EXPECT_EQ(signIn(Distribution::Dev), "Apple DeviceID+ ");
    EXPECT_EQ(signIn(Distribution::Dev, only(Platform::Apple)), "Apple+ DeviceID+ ");
    EXPECT_EQ(signIn(Distribution::Dev), "Apple+ DeviceID+ ");
    EXPECT_EQ(PublishingEngine::AuthenticationApple::UserId(), "rosie");
    // What is remembered holds only as long as the credential does; once revoked, Apple drops back
    // to unconnected.
    apple.credential.state = AppleSignIn::State::Revoked;
    EXPECT_EQ(signIn(Distribution::Dev), "Apple DeviceID+ ");
}

TEST(PublishingSessionTest, TellsTheStaffNothingThatSignsIn) {
    // The word "secret" stands in each place that must not get out: the key of the session, both
    // keys of Apple and the id of the device.
    const ValueMap answer = json::decode(R"({"userId": 7, "auth": "secret", "platforms":
        {"Apple": {"state": "connected", "foreignId": "rosie", "foreignAuth": "secret", "auth": "secret"},
         "DeviceID": {"foreignId": "secret"}}})")
                                .map();
    const PublishingSession session(answer);
    // Apple's foreignId stays readable for the staff, but that of the device is left out, since
    // knowing it is enough to sign in. The entry itself remains, empty.
    EXPECT_EQ(digest::base64Decode(session.supportInfo()),
              R"({"userId":7,"platforms":{"Apple":{"state":"connected","foreignId":"rosie"},"DeviceID":{}}})");
    EXPECT_EQ(session.auth, "secret"); // the session itself keeps it
    EXPECT_EQ(session.platforms["Apple"]["auth"].text(), "secret");
}
