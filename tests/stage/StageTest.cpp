/*
 * Tests the stage, which runs the game from script lines, through the lines it must carry out and
 * those it must refuse. Most tests lay a page of simple objects over the running game with show(),
 * then use perform() for lines that should pass and refuse() for lines that should fail for a
 * given reason. Both go through failure(), which turns the exception of a line into text. Errors
 * the game logs between two lines come out at the next line, so several tests cause trouble first
 * and then look for it with a short wait.
 */
#include "tools/stage/Stage.h"

#include "core/time/ServerTime.h"
#include "engine/base/Log.h"
#include "engine/device/Screen.h"
#include "engine/draw/CanvasGroup.h"
#include "engine/object/Template.h"
#include "engine/object/Waiting.h"
#include "engine/ui/Button.h"
#include "engine/ui/Toggle.h"
#include "server/commands/catalogue/SocialCommands.h"
#include "tools/stage/players/Hand.h"

#include <gtest/gtest.h>

using namespace engine;

namespace {

class StageTest : public testing::Test {
protected:
    // In front of the running game, on a ground of its own.
    void show(const std::string &objects) {
        // The game must be up before a page can be laid over it, so this line also starts the
        // stage for tests that do nothing else first.
        perform("until contextWelcome");
        const auto authored = Template::parse(R"(<object name="page"><Canvas order="50"/>
            <object name="ground" anchors="fill"><Image/></object>)" +
                                                  objects + "</object>",
                                              "page.xml");
        // make() builds the live page; the parsed template is only its model and is deleted right
        // after.
        page = authored->make();
        delete authored.get();
    }

    // Why the line fails; empty if it doesn't.
    std::string failure(const std::string &line) {
        try {
            // A line passes by returning and fails by throwing, so an empty text can stand for
            // success.
            stage.perform(line);
            return {};
        } catch (const std::exception &failure) {
            return failure.what();
        }
    }
    void perform(const std::string &line) { EXPECT_EQ(failure(line), "") << line; }
    void refuse(const std::string &line, const std::string &reason) {
        // A line that passes yields an empty text, in which no reason is found, so wrongly
        // accepting a line fails here as well.
        const std::string why = failure(line);
        EXPECT_NE(why.find(reason), std::string::npos) << line << ": " << why;
    }

    stage::Stage stage;
    Ref<SceneObject> page;
};

TEST_F(StageTest, FailsOnWhatItCannotRead) {
    // Each line is wrong in one way, and the reason must say which. Numbers must be complete and
    // within range, names of keys are matched exactly, places count from 1, and a day such as
    // February 30 is no moment. A row's value is compared as a whole: 20 doesn't match 200.
    const std::pair<const char *, const char *> cases[] = {
        {"dance", "no such command"},
        {"wait soon", "no number"},
        {"wait 1 2", "too much"},
        {"tap 10", "missing"},
        {"tap 5000 10", "outside"},
        {"tap row[0]", "counts from 1"},
        {"gone nothing/row[x]", "counts from 1"},
        {"skip 1e30d", "no number"},
        {"row curencies 2 amount = none", "no row set"},
        {"row currencies amount = none", "the key of currencies"},
        {"key Esc", "no such key"},
        {"key escape", "no such key"},
        {"expect sign", "missing"},
        {"skip 3", "no time"},
        {"network bad", "no network"},
        {"open dev/nothing", "no template"},
        {"options --time 2027-02-30T12:00", "no moment"},
        {"options --size 1920", "no size"},
        {"options --fast", "no option"},
        {"live 1 lazy", "no habit"},
        {"row currencies 2 amount = 20", "holds 200"},
        {"row currencies 99 amount = 0", "holds none"},
    };
    // A key's name may contain a space, so the rest of the line is read as one name.
    perform("key Left Shift");
    for (const auto &[line, reason] : cases)
        refuse(line, reason);
    perform("options --server http://127.0.0.1:9 --network refusing");
    refuse("wait 0", "inside the game");
}

TEST_F(StageTest, FailsOnErrorsAndExceptionsThatWereNotAllowed) {
    // Part of a message is enough to allow it: "a lame horse" passes, while the broken wheel below
    // doesn't.
    perform("allow lame horse");
    perform("wait 0");
    log::error("a lame horse");
    perform("wait 0.1");
    log::error("a broken wheel");
    refuse("wait 0.1", "broken wheel");
    // A new start, so the failure just provoked doesn't count against the next case. Warnings and
    // exceptions thrown in a frame must fail a line just as errors do.
    perform("restart");
    perform("wait 0");
    log::warning("dust");
    refuse("wait 0.1", "dust");

    perform("restart");
    perform("wait 0");
    nextFrame([] { throw std::runtime_error("a snake"); });
    refuse("wait 0.1", "snake");
}

TEST_F(StageTest, TheLedgerMissesWhatWasPaidFor) {
    // The ledger has to be switched on by an option before it can be asked.
    refuse("ledger", "no ledger");
    // With the silent store the purchase is paid for but its goods don't arrive, which the ledger
    // must report as one open payment.
    perform("options --ledger on --template contexts/contextMain --player shopper --platform AppleAppStore"
            " --store silent");
    perform("tap modalSaleMainQueue/buy");
    perform("wait 2");
    refuse("ledger", "1 payments wait for their goods");
    // After the game is killed and started again the goods must be made up for, and the ledger
    // then balances.
    perform("restart killed");
    perform("until modalSaleMainQueue/buy");
    perform("wait 0.5");
    perform("ledger");
}

TEST_F(StageTest, CountsOnlyWhatAPlayerSeesAndHits) {
    // Each object is kept from the player in another way: by a picture in front, an invisible hit
    // area, full transparency, a place off the screen or a mask. Only half stays partly free
    // beside its flap.
    show(R"(<object name="covered" x="-600"><Image/><Button/><object name="label"><Text text="Buy"/></object></object>
        <object name="lid" x="-600" size="300 300"><Image/></object>
        <object name="blocked" x="-200"><Image/><Button/><object name="label"><Text text="Sell"/></object></object>
        <object name="blocker" x="-200" size="300 300"><HitArea/></object>
        <object name="faded"><CanvasGroup alpha="0"/><Image/><Button/></object>
        <object name="far" x="3000"><Image/><Button/></object>
        <object name="window" y="300"><Mask/><object name="masked" x="200"><Image/><Button/></object></object>
        <object name="half" x="600"><Image/><Toggle/></object>
        <object name="flap" x="630"><Image/></object>)");
    // The 0 leaves no time to wait, so until has to judge what is there at once.
    for (const std::string name : {"covered", "blocked", "faded", "far", "masked"}) {
        EXPECT_NE(failure("until " + name + " 0"), "") << name;
        EXPECT_NE(failure("tap " + name), "") << name;
    }
    refuse("expect covered Buy", "behind page/lid");
    // A hit area takes the tap but hides nothing, so the words behind it can still be read.
    perform("expect blocked Sell");
    // Being covered is not being gone, whereas being cut away by a mask is. A misspelt name is
    // refused, or a typing error would pass as an absence.
    refuse("gone covered 0", "still there");
    perform("gone masked 0");
    refuse("gone window/maskd 0", "named maskd");
    page->child("covered")->destroy();
    perform("gone page/covered[1] 1");
    // Passes only if the tap finds a spot the flap leaves free; the toggle then proves that it
    // landed.
    perform("tap half");
    EXPECT_TRUE(page->child("half")->component<Toggle>()->isOn());
}

TEST_F(StageTest, FindsWholeWordsByPathsWithPlaces) {
    // Places put what is on the screen first: row[1] is the second one written here, row[2] the
    // third, and row[3] the first, which lies far outside.
    show(R"(<object name="row" y="3000"><object name="price"><Text text="7"/></object></object>
        <object name="row" y="200"><object name="price" width="900"><Text text="1200 coins, 1,300, -50 or 400.5"/></object></object>
        <object name="row"><object name="box"><object name="price" width="900"><Text text="Only 200, Señor!"/></object></object></object>)");
    // Each is only part of something longer: 200 of 1200, 300 of 1,300, 400 of 400.5, 50 of -50,
    // coin of coins. The 7 stands in another row.
    for (const std::string text : {"200", "300", "400", "50", "coin", "7"})
        refuse("expect row[1]/price " + text, "doesn't see");
    // The ñ must count as a letter, or Se would pass as a word of its own.
    refuse("expect row[2] Se", "doesn't see");
    refuse("until row[3] 0", "outside");
    perform("expect row[1] 1200 coins");
    // A path may leave out steps: price lies inside box, which isn't named.
    perform("expect page/row[2]/price 200");
}

TEST_F(StageTest, LookRejectsWhatADesignerWould) {
    // The style is pasted into the Text tag unchecked, so "/><Button" closes that tag and sets a
    // button beside the text.
    const auto text = [](const std::string &place, const std::string &style) {
        return "<object name='words' " + place + "><Text text='A long day in the saddle' colour='ink' " + style +
               "/></object>";
    };
    const auto button = [](const std::string &place) {
        return "<object name='button' " + place + "><Image/><Button/></object>";
    };
    const auto picture = [](const std::string &look) {
        return "<object name='icon' size='60 60'><Image takesTaps='false' " + look + "/></object>";
    };
    // Each page comes with the flaw look must name, or with none. For a button both sides count,
    // and only the part a mask leaves. A picture over words is a flaw when it is opaque and on the
    // same canvas; a translucent one, one on a canvas of its own or one drawn before the words is
    // accepted.
    const std::pair<std::string, std::string> cases[] = {
        {button("size='88 88'") + button("anchors='fill'") + text("size='900 60'", ""), ""},
        {text("size='200 60'", "style='name'"), ""},
        {text("size='200 60'", "overflow='ellipsis' markup='false'"), "is cut"}, // as every bound text is
        {text("size='200 60'", "overflow='ellipsis'"), "is cut"},
        {text("size='200 60'", ""), "runs out"},
        {text("size='200 60'", "wrap='false'"), "runs out"},
        {text("size='900 60' x='-700'", ""), "edge of the screen"},
        {"<object name='words' size='900 60'><Text text='@NO_SUCH_WORDS'/></object>", "NO_SUCH_WORDS is missing"},
        {text("size='900 60' x='-500'", "align='left'"), "outside the safe area"},
        {"<object name='slit' size='300 40'><Mask/>" + button("") + "</object>", "smaller than a finger"},
        {button("size='300 60'"), "smaller than a finger"},
        {text("size='900 100'", "/><Button"), "nothing in the button takes taps"},
        {button("at='left' x='60'"), "outside the safe area"},
        {"<object name='dialog'><MonoModal/><Image/>" + button("x='1200'") + "</object>", "outside the screen"},
        {text("size='900 60'", "") + picture("colour='black'"), "partly behind a picture"},
        {text("size='900 60'", "") + picture("colour='#000000C0'"), ""},
        {text("size='900 60'", "") + "<object><Canvas order='1'/>" + picture("") + "</object>", ""},
        {picture("") + text("size='900 60'", ""), ""},
    };
    perform("options --notch 120");
    // The game logs the missing key itself. Unless that is allowed, the log would fail the line
    // before look can report the flaw.
    perform("allow no text with the key");
    for (const auto &[objects, flaw] : cases) {
        show(objects);
        // An empty flaw can't go to refuse(), since an empty text is found in any other.
        if (flaw.empty())
            perform("look");
        else
            refuse("look", flaw);
        page->destroy();
    }
}

TEST_F(StageTest, WanderFindsErrorsAndDeadEnds) {
    show(R"(<object name="trap"><Image/><Button/></object>)");
    // Longer than the minute that is too much further down: as long as something can be hit,
    // wandering goes on.
    perform("wander 70");
    page->child("trap")->component<Button>()->click.listen(nobody, [] { log::error("a trap"); });
    refuse("wander 30", "a trap");
    page->child("trap")->destroy();
    // The same dead end gets two reasons: a short walk ends without a hit, a long one is stuck for
    // more than a minute.
    refuse("wander 5", "nothing could be hit");
    refuse("wander 80", "than a minute");
}

TEST_F(StageTest, ThePersonsHandTellsWhatItHadNotAimedAt) {
    // Both buttons fill the same spot, so the one in front decides what a tap hits. Tapping keep
    // brings delete forward, and a quick second tap then lands on the wrong button.
    show(R"(<object name="delete" size="300 300"><Image/><Button/></object>
        <object name="keep" size="300 300"><CanvasGroup/><Image/><Button/></object>)");
    const auto keep = page->child("keep"), remove = page->child("delete");
    remove->component<Button>()->click.listen(nobody, [] { ServerBase::MessageDelete(1, nullptr); });
    keep->component<Button>()->click.listen(nobody, [&] { remove->toFront(); });
    stage::Hand hand(
        stage, [this](double seconds) { stage.driver().step(seconds); }, [](const auto &) {});
    const glm::vec2 point = glm::vec2(Screen::size()) / 2.0f;
    const auto tapTwice = [&](const auto &front) {
        for (int time = 0; time < 8; ++time) { // after a long pause the player has seen what has come
            front->toFront();
            // The aim is taken before the first tap, because that tap may already change what lies
            // at the point.
            const auto aim = stage::Hand::look(point);
            stage.driver().tap(point);
            hand.tapAgain(point, aim);
        }
    };
    const std::string mistake = "meant for page/keep \"\" hit page/delete \"\", and sent MessageDelete messageId=1";

    tapTwice(keep);
    refuse("wait 0", mistake);
    // Here delete was the aim from the start and stays in front, so deleting twice is no mistake.
    tapTwice(remove);
    perform("wait 0");

    keep->toFront();
    // This time the change comes by itself after a delay, not from a tap, and the hand has to wait
    // for it.
    after(3, nobody, [&] { remove->toFront(); });
    hand.tapWhatChanges({point});
    refuse("wait 0", mistake);
    hand.tapWhatChanges({point}); // nothing does
    perform("wait 0");

    // keep is drawn in front but lets taps through, so the player sees keep and hits delete.
    keep->component<CanvasGroup>()->setBlocksTaps(false); // as while it flies in
    after(3, nobody, [&] { keep->toFront(); });
    hand.tapWhatChanges({point});
    refuse("wait 0", mistake);
}

TEST_F(StageTest, WanderComesBackToItsPage) {
    // The walk starts on another page than the one wander is given, so finding the gallery shows
    // that wander went there.
    perform("options --template dev/list");
    perform("wander 1 dev/gallery");
    perform("expect gallery Howdy");
}

TEST_F(StageTest, AuditFindsWhatTheServerHoldsOtherwise) {
    perform("options --template contexts/contextMain --player regular");
    perform("wait 2");
    perform("audit");
    // Changes the server's books behind the game's back. The game still holds 2400, and the audit
    // must name both amounts.
    stage.run().books().setAmount("currencies", "2", 7);
    refuse("audit", "currencies 2 amount is \"7\" for the server and \"2400\" for the game");
}

TEST_F(StageTest, TimeGoesOnFromStartToStart) {
    const stage::DeviceFolder folder("");
    // Both starts use the same data folder, which is what lets the skipped time outlast them.
    const std::string options = "options --time 2027-03-01T12:00 --data " + folder.path();
    // Noon UTC of the day in the options, in seconds since 1970.
    constexpr double noon = 1'803'902'400, day = 24 * 60 * 60;
    perform(options);
    perform("skip 3d");
    perform("skip 90m");
    // Restarting and giving the same options again must both go on from the skipped time, not fall
    // back to noon: 3 days and 90 minutes are 264,600 s, so 1,804,167,000 is expected. The ten
    // seconds allow for the start itself.
    for (const std::string &next : {std::string("restart"), options}) {
        perform(next);
        perform("until contextWelcome");
        EXPECT_NEAR(Time::utc(), noon + 3 * day + 90 * 60, 10);
        // The server's clock must have moved along with the device's.
        EXPECT_NEAR(ServerTime::NowAccurate(), Time::utc(), 2);
    }
}

} // namespace
