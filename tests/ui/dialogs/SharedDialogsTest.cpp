/*
 * Dialogs are opened through their factories and answered through `player`, which taps, types and
 * lets time pass, while `server` is told per command how late and with what to answer. Callbacks
 * write words into `calls`, so a test can compare who was called and in what order. The checks
 * centre on what happens at the edges: answers given by key or by closing, stacked dialogs,
 * refused requests, and dialogs that outlive a scene or refuse to close.
 */
#include "contract/Requests.h"
#include "core/config/Config.h"
#include "core/creation/Creation.h"
#include "core/time/ServerTime.h"
#include "data/markup/MarrowenMLNode.h"
#include "data/markup/ResolveML.h"
#include "data/tables/TypeSelect.h"
#include "dev/SampleGift.h"
#include "engine/audio/AudioSource.h"
#include "engine/object/Register.h"
#include "engine/ui/ScrollView.h"
#include "engine/value/Json.h"
#include "platform/notices/ModalConnectionError.h"
#include "platform/notices/ModalUserBanned.h"
#include "server/commands/catalogue/SessionCommands.h"
#include "tests/support/GameTest.h"
#include "ui/dialogs/Asking.h"
#include "ui/dialogs/ModalConfirm.h"
#include "ui/dialogs/ModalMessage.h"
#include "ui/dialogs/ModalSetField.h"
#include "ui/dialogs/SharedRequestSpinner.h"

using namespace engine;

namespace {

// Kept outside the fixture so that the component below, which is created without knowing the test,
// can write to it as well. It outlives a single test, hence the clearing in SetUp.
std::string calls;

// Takes the place of a reward that flies off. Its type is private to these tests, so dialogs can
// reach doAtoB just by the name it is registered under.
class FlyingCell : public Component {
    REGISTERED;

public:
    void doAtoB() { calls += "fly "; }
};

REGISTER(FlyingCell, Component) {
    method("doAtoB", &FlyingCell::doAtoB);
}

// The word is copied into the function, which may be called long after the caller's string is
// gone.
std::function<void()> noting(const std::string &word) {
    return [word] { calls += word + " "; };
}

} // namespace

class SharedDialogsTest : public GameTest {
protected:
    void SetUp() override {
        calls.clear();
        Config::setDistributionPlatform(DistributionPlatform::GooglePlay);
        enter();
    }
};

TEST_F(SharedDialogsTest, MessageShowsWhatItWasGivenAndLetsRewardsFly) {
    const auto plain = ModalMessage::Make("Howdy");
    // A message without rewards must not set anything flying, even if a component that could fly
    // is there.
    plain->object().add<FlyingCell>();
    ASSERT_TRUE(player.until("okay"));
    player.step(0.5);
    EXPECT_TRUE(player.shows("okay", "Okay"));
    EXPECT_FALSE(Scene::find("rewards") || Scene::find("image"));
    player.tap("okay");
    EXPECT_TRUE(player.gone("modalMessage"));
    EXPECT_EQ(calls, "");

    // An empty list still counts as rewards being given: the "rewards" object is there, and
    // closing by Escape sends them flying as well.
    ModalMessage::Make("Yours", MarrowenML::Make("[]"), true, "Collect", "icons/gift")->object().add<FlyingCell>();
    EXPECT_TRUE(Scene::find("rewards") && Scene::find("image"));
    player.key("Escape");
    EXPECT_EQ(calls, "fly ");
}

TEST_F(SharedDialogsTest, WindowBringsItsSoundsAndShowsNamesAsTheyAre) {
    // Finds a source by comparing its clip with the one loaded from the same path, and counts it
    // only while it is playing. That is why the checks follow within moments of the opening or the
    // tap.
    const auto plays = [](const std::string &path) {
        return std::ranges::any_of(Scene::all<AudioSource>(), [&](const auto &source) {
            return source->isPlaying() && source->clip == Resources::load<AudioClip>("audio/" + path);
        });
    };
    SampleGift::Make("<b>Dusty", 2500);
    player.step(0.05);
    EXPECT_TRUE(plays("Generic/window_popup_v2"));
    player.step(0.5);
    // The name contains a tag on purpose: it has to appear letter by letter and not turn the text
    // bold.
    EXPECT_TRUE(player.shows("sender", "<b>Dusty")) << player.tree("sender");
    player.tap("close");
    EXPECT_TRUE(plays("buttonPress"));
    EXPECT_TRUE(plays("Meta/woosh"));
}

TEST_F(SharedDialogsTest, QuestionGetsExactlyOneAnswer) {
    // A yes lets the rewards fly before the callback runs; a no runs its callback alone. Being
    // closed from outside by CloseAll counts as a no, so whoever asked is not left without an
    // answer.
    const std::pair<std::function<void()>, std::string> cases[] = {
        {[&] { player.tap("callbackOkay"); }, "fly yes "}, {[&] { player.key("Return"); }, "fly yes "},
        {[&] { player.tap("callbackCancel"); }, "no "},    {[&] { player.key("Escape"); }, "no "},
        {[&] { MonoModal::CloseAll(); }, "no "},
    };
    for (const auto &[act, expected] : cases) {
        ModalConfirm::Make("Sure?", nullptr, noting("yes"), noting("no"), {}, {}, true)->object().add<FlyingCell>();
        act();
        EXPECT_TRUE(player.gone("modalConfirm"));
        // Taking the words out with exchange empties `calls` for the next case, and an answer
        // given twice would show up as a doubled word.
        EXPECT_EQ(std::exchange(calls, {}), expected);
    }
}

TEST_F(SharedDialogsTest, ReturnReachesOnlyTheDialogInFront) {
    ModalSetField::Make("text", "Title", [](const std::string &) { calls += "saved "; });
    ModalConfirm::Make("First?", nullptr, noting("first"));
    ModalConfirm::Make("Second?");
    // The newest dialog, "Second?", takes this key and has no callback, so nothing is noted. The
    // next Return answers "First?", and the keypad's Enter then saves in the editor at the back.
    player.key("Return");
    EXPECT_EQ(calls, "");
    player.key("Return");
    player.key("Keypad Enter");
    EXPECT_EQ(calls, "first saved ");
}

TEST_F(SharedDialogsTest, EditorSavesOnlyTextsOfAnAllowedLength) {
    // Lengths are counted in characters, not bytes: "Joey🤠" has 5 characters in 8 bytes and fits a
    // limit of 5. Trimming comes before counting, so "  J  " is one character and too short, and
    // it removes the wide space U+3000 too. A limit of 0 or -1 sets no upper bound, and the
    // refusal then names the minimum alone.
    const struct {
        std::string text;
        int limit, minimum;
        bool trim;
        std::string saved, refusal;
    } cases[] = {
        {"Joe", 32, 4, false, "", "4 to 32"},     {"Joey", 32, 4, false, "Joey", ""},
        {" Joey\u3000", 32, 4, true, "Joey", ""}, {"  J  ", 32, 4, true, "", "4 to 32"},
        {"Joey", 0, 4, false, "Joey", ""},        {"Joe", -1, 4, false, "", "least 4"},
        {"Joey🤠", 5, 0, false, "Joey", ""},
    };
    for (const auto &one : cases) {
        std::string saved;
        const auto editor = ModalSetField::Make(
            one.text, "Name", [&](const std::string &text) { saved = text; }, ModalSetField::EditType::SingleLine,
            one.limit, one.minimum, one.trim);
        player.step(0.1);
        editor->tapSave();
        player.step(0.5);
        EXPECT_EQ(saved, one.saved) << one.text;
        // The reference turns false once the editor is gone: a saved text closes it, a refused one
        // leaves it open for another try.
        EXPECT_EQ(bool(editor), !one.refusal.empty()) << one.text;
        EXPECT_TRUE(one.refusal.empty() || player.shows("body", one.refusal)) << player.tree("body");
        // A refused editor is still open here and its callback refers to this round's `saved`, so
        // it has to go before the round ends.
        MonoModal::CloseAll();
    }
}

TEST_F(SharedDialogsTest, LongEditorCountsAndKeepsReturnForItself) {
    // The limit is chosen so that the count crosses a thousand: "ab" and the line break from
    // Return use 3 of 1203, which leaves "1,200", written with a separator.
    const auto editor = ModalSetField::Make("ab", "News", nullptr, ModalSetField::EditType::MultiLine, 1203);
    editor->focus();
    player.key("Return");
    player.step(0.5);
    // Return must add a line here instead of saving, so the editor has to be alive still.
    ASSERT_TRUE(editor);
    EXPECT_TRUE(player.shows("limit", "1,200"));
    // With 1200 characters left, 1300 are typed; the surplus is dropped and the count stops at 0
    // instead of going negative.
    player.type(std::string(1300, 'x'));
    player.step(0.1);
    EXPECT_TRUE(player.shows("limit", "0"));

    for (int line = 0; line < 60; ++line)
        player.key("Up");
    EXPECT_NEAR(Scene::first<ScrollView>()->position().y, 1, 0.02); // the view follows the caret
}

TEST_F(SharedDialogsTest, SendsOnceAndTellsOfARefusal) {
    const auto dialog = Helpers::create<MonoModal>("dev/dialogs/small");
    dialog->make();
    const auto ask = [&] {
        Asking::confirmAndSend(
            *dialog, "Send?", [](const auto &answer) { Server::Null{answer}; }, [](const auto &) { calls += "sent "; });
    };
    server.delays["Null"] = 1;
    ask();
    player.key("Return");
    // The dialog is paused from the confirmation until the answer, which arrives after 1 second,
    // so it cannot send a second time meanwhile.
    EXPECT_TRUE(dialog->isPaused());
    player.step(2);
    EXPECT_FALSE(dialog->isPaused());
    EXPECT_EQ(calls, "sent ");

    // The delay of 1 second still applies, so this refusal arrives after the dialog that asked has
    // been closed.
    server.answers["Null"] = R"({"code": 5})";
    ask();
    player.key("Return");
    dialog->close(); // the refusal is told all the same
    EXPECT_TRUE(player.until("modalMessage"));
    EXPECT_EQ(calls, "sent ");
}

TEST_F(SharedDialogsTest, RefusalIsToldInFrontOfTheDialogThatAsked) {
    const auto dialog = Helpers::create<MonoModal>("dev/dialogs/small");
    // In the topmost layer the dialog would cover a message opened in an ordinary one, and the tap
    // on "okay" would miss.
    dialog->setLayer(CanvasManager::Layer::TopMost)->make();
    server.answers["Null"] = R"({"code": 5})";
    Server::Null{Asking::successOrMessage(*dialog, nullptr)};
    player.step(1);
    EXPECT_TRUE(player.tap("okay"));
}

TEST_F(SharedDialogsTest, EndlessMessageKeepsItsButtonOnTheScreen) {
    std::string tale;
    // The line has 30 characters, so this makes 200 lines, far more than fit on a screen.
    while (tale.size() < 6000)
        tale += "The bull ran past the saloon.\n";
    ModalMessage::Make(tale, nullptr, false, {}, "icons/gift");
    player.step(0.5);
    EXPECT_TRUE(player.tap("okay"));
}

TEST_F(SharedDialogsTest, TopUpIsBoughtAfterAYes) {
    // Gives currency 8 a price in currency 2, which is what makes it possible to offer a top-up
    // when it runs short.
    TypeSelect::append("currencies",
                       json::decode(R"({"8": {"id": 8, "top_up_cost": [{"type": "cell", "column": "amount",
        "rowSet": "currencies", "rowKey": "2", "operator": ">=", "target": {"type": "func", "func": "linear/0/10"}}]}})")
                           .map());
    const auto price = MarrowenML::Make(R"([{"type": "cell", "rowSet": "currencies", "rowKey": "8", "column": "amount",
        "operator": ">=", "target": "3"}])");
    ResolveML(price, noting("paid"), noting("failed"));
    // Declining the offer ends the payment as failed, and nothing may have been sent by then.
    player.key("Escape");
    EXPECT_EQ(server.count("CurrencyTopUp"), 0);
    ResolveML(price, noting("paid"), noting("failed"));
    ASSERT_TRUE(player.tap("callbackOkay"));
    player.step(1);
    // The player has none of currency 8, so the whole price of 3 is bought. "paid" follows after
    // the purchase has gone through.
    EXPECT_EQ(server.parameter("CurrencyTopUp", "map"), R"({"8":"3"})");
    EXPECT_EQ(calls, "failed paid ");
}

TEST_F(SharedDialogsTest, WheelTurnsOnlyForSlowAnswersAndOutlivesTheScene) {
    SharedRequestSpinner::Make();
    player.step(0.1);
    // The spinner was made in the scene that is replaced here and must go on working in the next.
    Scene::load();
    server.delays["Null"] = 0.7f;
    Server::Null{nullptr};
    // An answer after 0.7 seconds comes before the wheel would appear; one that takes 3 seconds
    // brings it up within 1.5 and lets it go once it is there.
    EXPECT_FALSE(player.until("wheel", 3));
    server.delays["Null"] = 3;
    Server::Null{nullptr};
    EXPECT_TRUE(player.until("wheel", 1.5));
    EXPECT_TRUE(player.gone("wheel", 3));
}

TEST_F(SharedDialogsTest, ConnectionDialogTriesAgainHoweverItEnds) {
    ModalConnectionError::Make(noting("key"));
    player.key("Escape");
    // The dialog is lost with its scene here, and its callback must run even so, or the request
    // waiting for it would never be tried again.
    ModalConnectionError::Make(noting("load"));
    Scene::load();
    player.step(0.2);
    EXPECT_EQ(calls, "key load ");

    const auto dialog = ModalConnectionError::Make(noting("one"));
    // While one is open, a second request joins it instead of stacking another dialog. One tap
    // then calls both, in the order they came.
    EXPECT_EQ(ModalConnectionError::Make(noting("all")), dialog);
    player.step(1);
    player.tap("retry");
    EXPECT_EQ(calls, "key load one all ");
    EXPECT_FALSE(player.until("modalConnectionError", 0));
}

TEST_F(SharedDialogsTest, ConnectionDialogSaysWhatTheServerFailedFor) {
    for (const auto &[status, dialog] :
         {std::pair{500, "modalConnectionError"}, {Requests::cantKeep, "modalNoRoom"}, {0, "modalConnectionError"}}) {
        server.status = status;
        Server::Null{nullptr};
        EXPECT_TRUE(player.until(dialog, 20)) << status << player.tree();
        // The server is made well again before the tap, so that the repeated request succeeds and
        // no dialog is left over for the next case.
        server.status = 200;
        player.tap("retry");
        player.step(1);
    }
}

TEST_F(SharedDialogsTest, BanCountsDownToZeroAndStays) {
    const auto ban = ModalUserBanned::Make("<b>spurs", int(ServerTime::get()) + 3);
    // Neither Escape nor CloseAll may remove the ban.
    player.key("Escape");
    MonoModal::CloseAll();
    // The ban ends 3 seconds from now, so after 5 the countdown has to rest at "0s" instead of
    // running below zero.
    player.step(5);
    EXPECT_TRUE(player.shows("reason", "<b>spurs"));
    EXPECT_TRUE(player.shows("time", "0s")) << player.tree("time");

    // An end of -1 means for good: the open dialog is rewritten, and its time disappears.
    EXPECT_EQ(ModalUserBanned::Make("spurs", -1), ban); // every command that waited brings the news anew
    player.step(0.5);
    EXPECT_TRUE(player.shows("description", "permanently"));
    EXPECT_FALSE(Scene::find("time"));
}
