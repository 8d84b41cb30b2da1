// What differs between distributions and players, and what reaches the services. The ways through the dialogs stand in
// tests/stage/settings/.
#include "core/config/Config.h"
#include "core/config/SettingId.h"
#include "core/time/ServerTime.h"
#include "engine/device/Device.h"
#include "engine/device/Folder.h"
#include "engine/net/Network.h"
#include "engine/object/Scene.h"
#include "engine/services/PushMessages.h"
#include "engine/services/VideoAds.h"
#include "platform/rating/ModalRating.h"
#include "platform/rating/RatingGet.h"
#include "tests/support/Sight.h"
#include "tests/support/StagedGameTest.h"

using namespace engine;

namespace {

// Each test enters the lobby itself, since the player and the platform decide what the dialogs
// show.
class SettingsTest : public StagedGameTest {
protected:
    // The options go to the stage as they are, so a caller can name a player alone or add a
    // platform. The second of waiting lets the lobby settle before the first tap.
    void enter(const std::string &options) {
        perform("options --template contexts/contextMain " + options + "; wait 1");
    }
    // Gives the names that are drawn, in the order asked for and each followed by a space. One
    // comparison of text thus catches a button too many as well as one missing, but an expected
    // text has to keep that order and the last space.
    static std::string drawnOf(std::initializer_list<std::string> names) {
        std::string drawn;
        for (const std::string &name : names)
            drawn += sight::find(name, sight::isDrawn).empty() ? "" : name + " ";
        return drawn;
    }
};

TEST_F(SettingsTest, ShowsWhatTheDistributionHas) {
    const std::pair<std::string, std::string> cases[] = {
        {"regular --platform AppleAppStore", "buttonFacebook buttonApple targetedAds notifications "},
        {"regular --platform AmazonApps", "buttonFacebook targetedAds notifications "},
        {"regular --platform FacebookCanvas", ""},
        {"staff", "buttonFacebook buttonLanguage levelEditorButton targetedAds "},
    };
    // The expected text joins two pages: the first five names are looked up on the settings page,
    // the last two only after buttonTermsPrivacy has opened the next one. facebookConnected stands
    // in no expected text, so it must stay hidden in all four cases.
    for (const auto &[options, expected] : cases) {
        enter("--player " + options);
        // With this cell at 0 the language button is left to the staff. It is set before the
        // settings open, so the page is built with it.
        setCell("settings", SettingId::LanguagesForAll, "value", 0);
        perform("tap buttonHamburger; wait 1");
        const std::string page =
            drawnOf({"buttonFacebook", "facebookConnected", "buttonApple", "buttonLanguage", "levelEditorButton"});
        perform("tap buttonTermsPrivacy; wait 1");
        EXPECT_EQ(page + drawnOf({"targetedAds", "notifications"}), expected) << options;
    }
}

TEST_F(SettingsTest, TellDesignersOfAWrongLineInTheirLevels) {
    enter("--player staff");
    Folder::persistent().write("editedLevels.tsv", "id\tlayout\n7\t{}\n8\t{}\n");
    perform("allow editedLevels.tsv:2; restart; until buttonPlay; tap buttonHamburger");
    // Both buttons have to end in the same message. It is closed and seen to be gone at the end of
    // each round; otherwise the next "until modalMessage" would be met by the old one.
    for (const std::string button : {"levelEditorButton", "buttonLevelApprove"}) {
        perform("tap " + button + "; until modalMessage; wait 1; look");
        perform("expect modalMessage Something went wrong. Please try again. The server says:");
        perform("expect modalMessage editedLevels.tsv:2: the layout has no rounds.");
        perform("tap modalMessage/okay; gone modalMessage");
    }
    // Without a layout column there is nothing left to complain about, and the editor opens in the
    // same run, with no restart in between.
    Folder::persistent().write("editedLevels.tsv", "id\tstatus\n7\tPending\n");
    perform("tap levelEditorButton; until newStack");
}

TEST_F(SettingsTest, TheServicesFollowWhatTheServerHoldsAlsoAfterTheDialogHasClosed) {
    enter("--player regular --platform GooglePlay");
    // Targeting starts switched on, so that the false at the end can only come from the tap on
    // targetedAds.
    Service<VideoAds>::get().allowTargeting(true);
    // While the server refuses, a tap on the notifications must not reach the service: the player
    // is still subscribed afterwards.
    perform("tap buttonHamburger; tap buttonTermsPrivacy; network refusing");
    perform("tap notifications/button; tap modalMessage/okay");
    EXPECT_TRUE(Service<PushMessages>::get().subscribed);
    // Escape closes the dialog while the answer is still on its way. The seven seconds give the
    // late answer time to arrive, and the service has to follow it with no dialog left.
    perform("network late; tap targetedAds/button; key Escape; wait 7");
    EXPECT_FALSE(Service<VideoAds>::get().targeting);
}

TEST_F(SettingsTest, AcceptingTheTermsAgainBringsNoNotificationsBack) {
    enter("--player regular --platform GooglePlay");
    // The notifications are switched off before the consent is tapped. The way back leads through
    // the guest sign-in and buttonAccept, and none of these steps may subscribe the player again.
    perform("tap buttonHamburger; tap buttonTermsPrivacy; tap notifications/button; wait 1; tap consent/button");
    perform("tap callbackOkay; until buttonGuest; tap buttonGuest; tap buttonAccept; until buttonPlay");
    EXPECT_FALSE(Service<PushMessages>::get().subscribed);
}

TEST_F(SettingsTest, OpensOnlySecureLinksOfOtherGames) {
    enter("--player regular --platform AmazonApps");
    std::string distro, opened;
    // The capture copies the present server before serve() puts this one in its place, so whatever
    // isn't the request for other games is still answered as before.
    Network::serve(Config::HostName, [&, server = *Network::server(Config::HostName)](const HttpMessage &request) {
        if (request.path != "/crosspromo/fetch/1")
            return server(request);
        distro = request.field("distro");
        // One good product among three that must not open anything: a link that isn't https, an
        // empty entry and a number where an object belongs.
        return HttpAnswer{.content = R"({"products": {
            "b": {"name": "Bees", "description": "", "link": "mailto:x@a.test", "picture": "avatar.png"},
            "pellwick": {}, "odd": 3,
            "a": {"name": "Ants", "description": "", "link": "https://a.test/", "picture": "avatar.png"}}})"};
    });
    // The opener appends instead of replacing, so a second address opened by either tap would make
    // the text longer and fail the comparison.
    Device::setOpener([&](const std::string &address) { opened += address; });
    perform("tap buttonHamburger; tap buttonMoreGames; tap chickletMoreGames[1]; tap chickletMoreGames[2]; wait 1");
    EXPECT_EQ(opened, "https://a.test/");
    EXPECT_EQ(distro, "amazon");
    EXPECT_EQ(drawnOf({"chickletMoreGames[3]"}), "");
}

TEST_F(SettingsTest, AsksForARatingOnlyWhenOneIsDue) {
    enter("--player regular");
    perform("setting rating_ask_req_ml []"); // the shipped one lets more time go by
    // Puts the player into a state that began so many seconds ago, runs the question once and
    // gives the step the dialog shows, or an empty text without a dialog. The dialog is closed
    // again so that the next call starts without one.
    const auto stepAt = [this](int state, int secondsAgo) {
        Game::Me()->personal()->set("rating_state", state);
        Game::Me()->personal()->set("rating_time", ServerTime::get() - secondsAgo);
        int calls = 0;
        Game::Context<RatingGet>()->run([&] { ++calls; });
        const auto dialog = Scene::first<ModalRating>();
        const std::string step = dialog ? dialog->inWords() : "";
        if (dialog)
            dialog->close();
        // The count is checked only after the dialog has closed and a second has passed. The
        // callback has to run exactly once, with a dialog or without.
        perform("wait 1");
        EXPECT_EQ(calls, 1);
        return step;
    };
    constexpr int day = 86400;
    // The first row of the table below repeats this very call after 301 seconds and does get a
    // question, so here it is the short time since the start that prevents it.
    EXPECT_EQ(stepAt(0, 0), "") << "just after the start";
    perform("skip 301s");
    // Each row holds a state, its age in seconds and the step expected. State 1 asks again after
    // three days: nothing at 259,199 seconds, the question at 259,201. States 2, 4 and 7 wait one
    // day, while 3, 5, 6 and 9 stay quiet even after nine.
    const std::tuple<int, int, std::string> cases[] = {
        {0, 0, "StateEnjoyingGame"},
        {1, 3 * day - 1, ""},
        {1, 3 * day + 1, "StateEnjoyingGame"},
        {2, day - 1, ""},
        {2, day + 1, "StateGiveRating"},
        {4, day + 1, "StateShareRating"},
        {7, day + 1, "StateShareRating"},
        {3, 9 * day, ""},
        {5, 9 * day, ""},
        {6, 9 * day, ""},
        {9, 9 * day, ""},
    };
    for (const auto &[state, secondsAgo, expected] : cases)
        EXPECT_EQ(stepAt(state, secondsAgo), expected) << state << " " << secondsAgo;

    // State 0 brought up the question in the table; with a rating stored it brings none, and the
    // state moves on to 8.
    Game::Me()->personal()->set("rating", 3);
    EXPECT_EQ(stepAt(0, 0), "");
    EXPECT_EQ(held("personal", "", "rating_state"), 8);

    // Made directly, without RatingGet deciding whether it is due, the dialog goes straight to its
    // thanks, and closing it leaves the state at 8.
    ModalRating::Make();
    perform("wait 1; expect modalRating Thank you; look; tap modalRating/buttonClose; gone modalRating");
    EXPECT_EQ(held("personal", "", "rating_state"), 8);
}

} // namespace
