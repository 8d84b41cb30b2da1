#include "tools/stage/Stage.h"

#include "engine/base/Log.h"
#include "engine/object/Template.h"
#include "engine/object/Waiting.h"
#include "engine/ui/Toggle.h"

#include <gtest/gtest.h>

using namespace engine;

namespace {

class StageTest : public testing::Test {
protected:
    // In front of the running game, on a ground of its own.
    void show(const std::string &objects) {
        perform("until contextWelcome");
        const auto authored = Template::parse(R"(<object name="page"><Canvas order="50"/>
            <object name="ground" anchors="fill"><Image/></object>)" +
                                                  objects + "</object>",
                                              "page.xml");
        page = authored->make();
        delete authored.get();
    }

    // Why the line fails; empty if it doesn't.
    std::string failure(const std::string &line) {
        try {
            stage.perform(line);
            return {};
        } catch (const std::exception &failure) {
            return failure.what();
        }
    }
    void perform(const std::string &line) { EXPECT_EQ(failure(line), "") << line; }
    void refuse(const std::string &line, const std::string &reason) {
        const std::string why = failure(line);
        EXPECT_NE(why.find(reason), std::string::npos) << line << ": " << why;
    }

    stage::Stage stage;
    Ref<SceneObject> page;
};

TEST_F(StageTest, FailsOnWhatItCannotRead) {
    const std::pair<const char *, const char *> cases[] = {
        {"dance", "no such command"},
        {"wait soon", "no number"},
        {"wait 1 2", "too much"},
        {"tap 10", "missing"},
        {"tap 5000 10", "outside"},
        {"tap row[0]", "counts from 1"},
        {"key Esc", "no such key"},
        {"key escape", "no such key"},
        {"expect sign", "missing"},
        {"skip 3", "no time"},
        {"network bad", "no network"},
        {"open dev/nothing", "no template"},
        {"options --time 2027-02-30T12:00", "no moment"},
        {"options --size 1920", "no size"},
        {"options --fast", "no option"},
    };
    perform("key Left Shift");
    for (const auto &[line, reason] : cases)
        refuse(line, reason);
}

TEST_F(StageTest, FailsOnErrorsAndExceptionsThatWereNotAllowed) {
    perform("allow lame horse");
    perform("wait 0");
    log::warning("dust");
    log::error("a lame horse");
    perform("wait 0.1");
    log::error("a broken wheel");
    refuse("wait 0.1", "broken wheel");

    perform("restart");
    perform("wait 0");
    nextFrame([] { throw std::runtime_error("a snake"); });
    refuse("wait 0.1", "snake");
}

TEST_F(StageTest, CountsOnlyWhatAPlayerSeesAndHits) {
    show(R"(<object name="covered" x="-600"><Image/><Button/><object name="label"><Text text="Buy"/></object></object>
        <object name="lid" x="-600" size="300 300"><Image/></object>
        <object name="blocked" x="-200"><Image/><Button/><object name="label"><Text text="Sell"/></object></object>
        <object name="blocker" x="-200" size="300 300"><HitArea/></object>
        <object name="faded"><CanvasGroup alpha="0"/><Image/><Button/></object>
        <object name="far" x="3000"><Image/><Button/></object>
        <object name="window" y="300"><Mask/><object name="masked" x="200"><Image/><Button/></object></object>
        <object name="half" x="600"><Image/><Toggle/></object>
        <object name="flap" x="630"><Image/></object>)");
    for (const std::string name : {"covered", "blocked", "faded", "far", "masked"}) {
        EXPECT_NE(failure("until " + name + " 0"), "") << name;
        EXPECT_NE(failure("tap " + name), "") << name;
    }
    refuse("expect covered Buy", "behind page/lid");
    perform("expect blocked Sell");
    refuse("gone covered 0", "still there");
    perform("gone masked 0");
    perform("tap half");
    EXPECT_TRUE(page->child("half")->component<Toggle>()->isOn());
}

TEST_F(StageTest, FindsWholeWordsByPathsWithPlaces) {
    show(R"(<object name="row" y="3000"><object name="price"><Text text="7"/></object></object>
        <object name="row" y="200"><object name="price" width="900"><Text text="1200 coins, 1,300 or 400.5"/></object></object>
        <object name="row"><object name="box"><object name="price" width="900"><Text text="Only 200, Señor!"/></object></object></object>)");
    for (const std::string text : {"200", "300", "400", "coin", "7"})
        refuse("expect row[1]/price " + text, "doesn't see");
    refuse("expect row[2] Se", "doesn't see");
    refuse("until row[3] 0", "outside");
    perform("expect row[1] 1200 coins");
    perform("expect page/row[2]/price 200");
}

} // namespace
