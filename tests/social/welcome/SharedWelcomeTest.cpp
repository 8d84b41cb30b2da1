/*
 * Checks when the welcome screen asks for consent to the terms, when it sends that consent
 * unasked, and what it does with a bonus code that comes in late. The time zone of the process
 * decides between asking and not asking, so enterAt() sets it before the game starts and adds the
 * settings afterwards. Each test then taps a button and looks at the dialog on screen and at the
 * requests the test server has counted.
 */
#include "social/welcome/SharedWelcome.h"
#include "core/contexts/Game.h"
#include "core/start/RunParameters.h"
#include "data/tables/TypeSelect.h"
#include "engine/device/Device.h"
#include "engine/text/Text.h"
#include "engine/value/Json.h"
#include "platform/settings/ModalTermsAccept.h"
#include "tests/support/GameTest.h"

using namespace engine;

namespace {

// The player hasn't accepted the terms, and the settings allow accepting them unasked.
class SharedWelcomeTest : public GameTest {
protected:
    void enterAt(const char *timeZone) {
        // The zone must be in place before enter(); tzset() makes the C library take up the
        // changed variable.
        setenv("TZ", timeZone, 1);
        tzset();
        enter();
        TypeSelect::append("settings", json::decode(R"({"162": {"name": "accept_terms_silently", "value": 1},
            "2": {"name": "tos_version", "value": 2}, "3": {"name": "tos_url", "value": "https://a.test/terms"},
            "4": {"name": "pp_url", "value": "https://a.test/privacy"}})")
                                           .map());
    }
    ~SharedWelcomeTest() override {
        // The environment belongs to the whole process, so later tests would inherit the zone. A
        // variable that wasn't set before is removed again, not left empty.
        _timeZone ? setenv("TZ", _timeZone->c_str(), 1) : unsetenv("TZ");
        tzset();
    }

    // POSIX zones count westward: XYZ-1 is one hour ahead of UTC and XYZ+6 six hours behind.
    static constexpr const char *whereAsked = "XYZ-1", *elsewhere = "XYZ+6";

private:
    // Read while the fixture is built, before enterAt() can change it, and copied because setenv
    // may invalidate what getenv returned.
    const std::optional<std::string> _timeZone = getenv("TZ") ? std::optional<std::string>(getenv("TZ")) : std::nullopt;
};

TEST_F(SharedWelcomeTest, ASignInAcceptsTheTermsWhereNobodyMustBeAsked) {
    enterAt(elsewhere);
    ASSERT_TRUE(player.tap("buttonFacebook"));
    // Waiting in vain for the dialog also gives the request its second to arrive before it is
    // counted.
    EXPECT_FALSE(player.until("modalTermsAccept", 1));
    EXPECT_EQ(server.count("TermsAccept"), 1);
}

TEST_F(SharedWelcomeTest, ASignInAsksWhereItMust) {
    enterAt(whereAsked);
    ASSERT_TRUE(player.tap("buttonFacebook"));
    EXPECT_TRUE(player.until("modalTermsAccept", 1));
    EXPECT_EQ(server.count("TermsAccept"), 0);
}

TEST_F(SharedWelcomeTest, TheLookForTheGamePortalLeadsInToo) {
    enterAt(whereAsked);
    // In this state the guest button can't be tapped and the portal button takes the player in,
    // with the same question as any sign-in from this zone.
    Scene::first<SharedWelcome>()->toStateByName("StateQuorvane");
    player.step(0.5);
    EXPECT_FALSE(player.tap("buttonGuest"));
    ASSERT_TRUE(player.tap("buttonPortal"));
    EXPECT_TRUE(player.until("modalTermsAccept", 1));
}

TEST_F(SharedWelcomeTest, AGuestIsAlwaysAskedAndOnlyLinksOpenTheirPages) {
    // Uses the zone in which a sign-in isn't asked, so the dialog here is due to the guest button.
    enterAt(elsewhere);
    std::string opened;
    Device::setOpener([&](const std::string &address) { opened += address + " "; });
    ASSERT_TRUE(player.tap("buttonGuest"));
    ASSERT_TRUE(player.until("modalTermsAccept", 1));
    player.step(1);
    const auto words = Scene::first<ModalTermsAccept>()->object().child("sheet/content/words")->component<Text>();
    // Characters are counted without the markup: 0 is a, 2 is b and 4 is c. Tapping the plain a
    // must open nothing, so just two addresses follow, in the order of the taps.
    words->setText(R"(a <link="pp">b</link> <link="tos">c</link>)");
    player.step(0.1);
    for (const std::size_t character : {0, 2, 4}) {
        const glm::vec2 point = words->characterOnScreen(character).centre();
        // The two calls count height from opposite edges of a screen 1080 high: 300 becomes 780.
        player.tap(glm::vec2(point.x, 1080 - point.y));
    }
    player.step(0.1);
    EXPECT_EQ(opened, "https://a.test/privacy https://a.test/terms ");
    EXPECT_EQ(server.count("TermsAccept"), 0);
    // The opener holds a reference to a local string and must not outlive it.
    Device::setOpener(nullptr);
}

TEST_F(SharedWelcomeTest, ABonusCodeThatArrivesLaterIsSentOnce) {
    enter();
    // The scene is loaded a second time, so a listener left over from the first would make the
    // count 2.
    Game::Singleton()->reloadScene("contextWelcome");
    player.step(1);
    // Parameters without a bonus code must send nothing.
    RunParameters::OnRealTimeParams().raise(ValueMap{{"ref", "3"}});
    RunParameters::OnRealTimeParams().raise(ValueMap{{"bonusCode", 1849}}); // as a notification may have it
    player.step(1);
    EXPECT_EQ(server.count("BonusCode"), 1);
    EXPECT_EQ(server.parameter("BonusCode", "code"), "1849");
}

} // namespace
