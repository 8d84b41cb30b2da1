/*
 * Checks the path of a value from the dispatcher through a receiver's optional steps to the
 * component it fills. Most tests bind one object named "v", give it values of several types and
 * read the component, while the list of complaints shows whether a misfit was reported or passed
 * over. Other tests cover who receives what, refreshing by time, animated fills and swapping an
 * object for a shared template.
 */
#include "core/time/ServerTime.h"
#include "data/markup/MarrowenMLNode.h"
#include "data/tables/TypeSelect.h"
#include "engine/draw/CanvasGroup.h"
#include "engine/draw/Image.h"
#include "engine/layout/LayoutElement.h"
#include "engine/layout/LineGroup.h"
#include "engine/object/Register.h"
#include "engine/object/Resources.h"
#include "engine/ui/Button.h"
#include "engine/ui/Toggle.h"
#include "tests/ui/binding/BindingTest.h"
#include "ui/binding/SharedItemSwapper.h"
#include "ui/binding/TieInPostProcess.h"

using namespace engine;

class TieInReceiverTest : public BindingTest {
protected:
    // The other components stand before the receiver in the markup, on the same object.
    void bindTo(const std::string &kind, const std::string &components = "") {
        bind(components + "<TieInReceiver _applyTo=\"" + kind + "\"/>");
    }
};

TEST_F(TieInReceiverTest, EachReceiverBelongsToItsNearestDispatcherAlsoWhenHiddenOrLate) {
    const auto root = build(R"(<object><TieInDispatcher/>
        <object name="a" hidden="true"><Text/><TieInReceiver/></object>
        <object name="cell"><TieInDispatcher/><object name="a"><Text text="own"/><TieInReceiver/></object></object>
    </object>)");
    // The inner "a" has the right name but a dispatcher of its own, so it keeps its text. The
    // hidden "a" is filled all the same, and has its text ready when it is shown.
    root->component<TieInDispatcher>()->dispatch(ValueMap{{"a", "outer"}});
    EXPECT_EQ(root->child("a")->component<Text>()->text(), "outer");
    EXPECT_EQ(root->child("cell/a")->component<Text>()->text(), "own");

    const auto late = SceneObject::make("a", root);
    late->add<Text>();
    // The Text is added first so that there is something to fill. The last data has to arrive
    // without a new dispatch and without a frame.
    late->add<TieInReceiver>();
    EXPECT_EQ(late->component<Text>()->text(), "outer");
}

TEST_F(TieInReceiverTest, CellsThatDecideNothingShowTheirDataAsItIs) {
    // The cell class stands on the dispatcher's own object, where an interceptor would have its
    // say, so any change it made to the data would show in the text.
    for (const std::string cell : {"ChickletDailyMission", "ChickletPowerupLowInventory", "ChickletRevealCards",
                                   "ChickletUndoCards", "ChickletWildCards", "ChickletX2Cards"}) {
        const auto root = build("<object><" + cell + "/><TieInDispatcher/><object name='name'><Text/><TieInReceiver/>" +
                                "</object></object>");
        root->component<TieInDispatcher>()->dispatch(ValueMap{{"name", cell}});
        EXPECT_EQ(root->child("name")->component<Text>()->text(), cell);
    }
}

TEST_F(TieInReceiverTest, TextShowsAPlayersWordsLetterForLetter) {
    bindTo("Text", "<Text/>");
    // Size tags, a styled text object, a text key and a lookup cell: a player could type any of
    // these as a name, and none may take effect.
    for (const char *words : {"<size=900>Bob", R"({"en": "Sheriff", "style": {"font_size": 900}})", "@OKAY",
                              R"({"lookup_type": "localized", "en": "Sheriff"})"}) {
        give(words);
        EXPECT_EQ(shown(), words);
    }
    bindTo("Text", R"(<Text text="@KICK_CONFIRM"/>)");
    give("Ann");
    // The second name must replace the first inside the sentence, so the receiver has to keep the
    // text with its gap and not the filled one.
    give("<b>Bob");
    EXPECT_EQ(shown(), "Remove <b>Bob from the club?");
}

TEST_F(TieInReceiverTest, NoKindOfReceiverResolvesALookupCellThatAPlayerWrote) {
    // The cell's text is empty. If it were resolved, Enabled would read "" and hide the object;
    // left as written, it is a non-empty string and the object stays.
    row()->set("v", R"({"lookup_type": "localized", "en": ""})");
    // The value is read once straight from the dispatched row and once through steps that reach
    // the same row by way of the player's users table.
    for (const char *steps :
         {"", R"(_postProcesses="GameDotMe, MarrowenObjectToRowSet users, RowSetToRow '', RowValue v")"}) {
        bind(std::string(R"(<TieInReceiver _applyTo="Enabled" )") + steps + "/>");
        dispatcher->dispatch(row());
        EXPECT_TRUE(bound->isShown()) << steps;
    }
    EXPECT_EQ(complaints, std::vector<std::string>());
}

TEST_F(TieInReceiverTest, AHiddenReceiverGoesOnRefreshing) {
    // The steps turn the time left into 1 when it is 0 or less, and into 0 before that. The
    // receiver hides its own object, so if refreshing stopped with hiding, the object could never
    // come back.
    bind(R"(<TieInReceiver _applyTo="Enabled" _refreshRate="1"
                           _postProcesses="DataSourceValue v, TimeUntil, IntConditional LessThanOrEqual 0 1 0"/>)");
    give(ServerTime::get() + 2);
    EXPECT_FALSE(bound->isShown());
    play(3.5);
    EXPECT_TRUE(bound->isShown());
}

TEST_F(TieInReceiverTest, RichTextTakesTextObjectsAndSumsExpressions) {
    bindTo("RichText", "<Text/>");
    // A text object is read here, unlike in a plain Text receiver, and its bold tag is formatting
    // that does not count among the words.
    give(R"({"en": "<b>Play</b>", "style": {}})");
    EXPECT_EQ(shown(), "Play");
    give(MarrowenML::Make(R"([
        {"type": "cell", "rowSet": "currencies", "rowKey": "1", "column": "amount", "operator": "+=", "target": 1000},
        {"type": "cell", "rowSet": "currencies", "rowKey": "2", "column": "amount", "operator": "+=", "target": 500}])"));
    // The targets 1000 and 500 are added up even though they belong to two different currencies.
    EXPECT_EQ(shown(), "x1,500");
}

TEST_F(TieInReceiverTest, EnabledReadsEveryKindOfFlag) {
    bindTo("Enabled");
    // Texts and numbers differ: 2 shows but "2" hides. "yes" and an empty map show as well, while
    // "FALSE" hides whatever its case.
    for (const auto &[value, isShown] : std::vector<std::pair<Value, bool>>{{"", false},
                                                                            {"1", true},
                                                                            {"0", false},
                                                                            {2, true},
                                                                            {"2", false},
                                                                            {true, true},
                                                                            {0, false},
                                                                            {"yes", true},
                                                                            {"FALSE", false},
                                                                            {ValueMap{}, true},
                                                                            {false, false}}) {
        give(value);
        EXPECT_EQ(bound->isShown(), isShown) << convert::toText(value);
    }
}

// Every bindTo() builds a new object, so no kind sees what an earlier one left. The single check
// at the end covers them all, including the values that are quietly ignored.
TEST_F(TieInReceiverTest, FillsPicturesControlsAndPlaces) {
    bindTo("ImageSource", "<Image/>");
    give("icons/coin");
    EXPECT_EQ(bound->component<Image>()->sprite(), Resources::load<Sprite>("icons/coin"));
    give(Resources::load<Sprite>("icons/gem"));
    EXPECT_EQ(bound->component<Image>()->sprite(), Resources::load<Sprite>("icons/gem"));
    bindTo("Material", "<Image/>");
    // A name without a material behind it leaves the image without one and is not reported.
    give("no material");
    EXPECT_FALSE(bound->component<Image>()->material());
    bindTo("ImageURL", "<Image/>");
    // A number cannot be an address; the picture stays empty, again without a complaint.
    give(7);
    EXPECT_FALSE(bound->component<Image>()->sprite());
    bindTo("GroupAlpha", "<CanvasGroup/>");
    give("0.5");
    EXPECT_EQ(bound->component<CanvasGroup>()->alpha(), 0.5f);
    bindTo("Toggle", "<Toggle/>");
    give(true);
    EXPECT_TRUE(bound->component<Toggle>()->isOn());
    bindTo("Rotation");
    give(ValueMap{{"rotation_z", "30"}});
    EXPECT_EQ(bound->transform().localAngles(), glm::vec3(0, 0, 30));
    bindTo("Position");
    // Numbers and numeric texts may be mixed within one map.
    give(ValueMap{{"position_x", 5}, {"position_y", "-7"}});
    EXPECT_EQ(bound->transform().localPosition(), glm::vec3(5, -7, 0));
    bindTo("Scale");
    give("1.5");
    EXPECT_EQ(bound->transform().localScale().y, 1.5f);
    bindTo("ImageFill", "<Image/>");
    give("0.25");
    EXPECT_EQ(bound->component<Image>()->fillAmount(), 0.25f);
    bindTo("ButtonInteractable", "<Button/>");
    give(0);
    EXPECT_FALSE(bound->component<Button>()->interactable());
    // The colour is converted by a step here, from 0 to 255 per channel to 0 to 1, with full alpha
    // when none is given.
    bind(R"(<Text/><TieInReceiver _applyTo="TextColor" _postProcesses="DataSourceValue v, ConvertToColor"/>)");
    give("255,0,0");
    EXPECT_EQ(bound->component<Text>()->colour(), (Colour{1, 0, 0, 1}));
    bindTo("LayoutElement", R"(<LayoutElement minimumWidth="7"/>)");
    // Only the height is named, so the width keeps the 7 from the markup.
    give(ValueMap{{"height_min", 9}});
    EXPECT_EQ(bound->component<LayoutElement>()->minimumSize(), glm::vec2(7, 9));

    bindTo("LayoutGroup", "<VerticalGroup/>");
    // _padding sets all sides to 10, then single sides override it: left becomes 4, and for the
    // top _padding_top wins over padding_top, which gives 2.
    give(ValueMap{{"_padding", 10}, {"padding_left", 4}, {"padding_top", 1}, {"_padding_top", 2}, {"spacing", 8}});
    EXPECT_EQ(bound->component<LineGroup>()->padding(), (Padding{4, 10, 2, 10}));
    EXPECT_EQ(bound->component<LineGroup>()->spacing(), 8);

    bindTo("TemplateChild", "<object/><object/>");
    // The template takes the place of both children from the markup, so one is left after the
    // frame.
    give("cards/back");
    frame();
    EXPECT_EQ(bound->childCount(), 1u);

    bindTo("ButtonCallback", "<Button/>");
    int taps = 0;
    give([&] { ++taps; });
    // Each dispatch adds the callback to the button again, so the single tap below runs it twice.
    dispatcher->redispatch();
    bound->component<Button>()->click.raise();
    EXPECT_EQ(taps, 2);
    EXPECT_EQ(complaints, std::vector<std::string>());
}

TEST_F(TieInReceiverTest, FillsAListFromEveryKindOfRows) {
    // Builds a fresh tray for each value and counts its cells right away, without a frame.
    const auto cellsFor = [&](auto value) {
        bindTo("TrayFill", R"(<MonoTray ChickletTemplateDefault="dev/animationCactus"/>)");
        give(value);
        return bound->childCount();
    };
    EXPECT_EQ(cellsFor(user("7")->getRowSet("currencies")), 1u);
    // The same row twice makes two cells; rows are not checked for duplicates.
    EXPECT_EQ(cellsFor(std::vector{coins, coins}), 2u);
    EXPECT_EQ(cellsFor(TypeSelect::Select("rarities")), 3u);
    // The 7 is no row and is skipped without a complaint.
    EXPECT_EQ(cellsFor(ValueList{ValueMap{}, 7, ValueMap{}}), 2u);
    EXPECT_EQ(cellsFor(""), 0u);
    EXPECT_EQ(complaints, std::vector<std::string>());
}

TEST_F(TieInReceiverTest, ShowsNumbersRewardsAndCurrencies) {
    const char *price =
        R"([{"type": "cell", "rowSet": "currencies", "rowKey": "2", "column": "amount", "operator": "+=", "target": 5}])";
    bindTo("PolishingTextTween", "<Text/><PolishingTextTween/>");
    // The first number is shown at once; the next one gets a second to count up.
    give("1200");
    EXPECT_EQ(shown(), "1,200");
    give(20'000'001); // more than a float can tell from its neighbours
    play(1);
    EXPECT_EQ(shown(), "20,000,001");

    bindTo("MLDisplay", "<MLDisplay/>");
    give(price);
    // The same price, once as text and once already parsed, must replace the earlier display and
    // not add to it.
    give(MarrowenML::Make(price));
    EXPECT_EQ(bound->childCount(), 1u);
    give("");
    EXPECT_EQ(bound->childCount(), 0u);

    bindTo("CurrencyDisplayMml", R"(<Text/><PolishingTextTween/><SharedCurrencyDisplay _text="#v"/>)");
    give(price);
    play(1);
    // The price only names the currency. What is shown is the 40 coins the player owns, not the 5
    // asked for.
    EXPECT_EQ(shown(), "40");
    give("");
    EXPECT_EQ(complaints, std::vector<std::string>());
}

TEST_F(TieInReceiverTest, AValueThatDoesNotFitIsToldOnceAndChangesNothing) {
    bindTo("ImageColor", "<Image/>");
    give(Colour{1, 0, 0, 1});
    give("green");
    // The second misfit in a row stays silent, so a receiver that is refreshed often does not
    // repeat itself.
    give("blue");
    EXPECT_EQ(bound->component<Image>()->colour(), (Colour{1, 0, 0, 1}));
    // The message names the kind, the object and the value, and the image keeps its last good
    // colour.
    EXPECT_EQ(complaints, std::vector<std::string>{R"(The ImageColor receiver "v" failed: "green" is not a colour)"});

    bindTo("ImageFill", "<Text/>");
    // The missing Image is known before any value arrives; giving one then adds the second
    // complaint.
    EXPECT_EQ(bound->component<TieInReceiver>()->problem(), "needs an Image on its object");
    give(1);
    EXPECT_EQ(complaints.size(), 2u);
}

TEST_F(TieInReceiverTest, ChainsOfSteps) {
    // Without a comparison IntConditional tests for equality. 3725 seconds are 1 hour, 2 minutes
    // and 5 seconds, of which the seconds are dropped. "linear/10/5" at level 3 gives 10 + 5 x 3 =
    // 25. ConvertToBool takes "False" for false, but "FALSE" and the empty text for true.
    // RowSetSum and ConvertToTypeRow let a plain text through, and a key without a row leaves the
    // Text as it was.
    const struct {
        Value input;
        const char *steps;
        const char *result;
    } cases[] = {
        {"5", "IntConditional 5 yes no", "yes"},
        {4, "IntConditional GreaterThanOrEqual 5 yes @CANCEL", "Cancel"},
        {4, "IntConditional LessThan 4 yes no", "no"},
        {5, "IntConditional GreaterThan 4 yes no", "yes"},
        {"0.50", "ConvertToFloat, ConvertToString, RowSetSum, ConvertToTypeRow", "0.5"},
        {3725, "TimeToHuman", "1h 2m"},
        {"x", "RowValue amount", "0"},
        {"False", "ConvertToBool, InvertBool, BoolConditional on off", "on"},
        {"FALSE", "ConvertToBool", "True"},
        {"", "ConvertToBool", "True"},
        {"1.5", "MultiplyBy 2, Wrap '[ ' ]", "[ 3]"},
        {ServerTime::get() + 90, "TimeSince", "-90"},
        {0, "GameDotMe, MarrowenObjectToRowSet currencies, RowSetCount", "1"},
        {7, "GetMarrowenObject user, MarrowenObjectToRowSet currencies, RowSetToRow 2, RowValue amount", "40"},
        {2, "GetRowFromKey currencies, ConvertToDataSource, DataSourceValue name", "Coin"},
        {"1", "TypeSelect prizes, TypeRowValue name", "Hat"},
        {9, "GetRowFromKey currencies", "unchanged"},
        {"linear/10/5", "RunFunction level", "25"},
        {"many", "ConvertToInt, Wrap '' !", "many!"}, // the step that fails is passed over
    };
    for (const auto &[input, steps, result] : cases) {
        bind(std::string(R"(<Text text="unchanged"/><TieInReceiver _postProcesses="DataSourceValue v, )") + steps +
             "\"/>");
        // The level travels beside the value, because RunFunction looks it up by name in the same
        // data.
        dispatcher->dispatch(ValueMap{{"v", input}, {"level", 3}});
        EXPECT_EQ(shown(), result) << steps;
    }
    // Only the failed conversion of "many" is reported; the missing row 9 is not.
    EXPECT_EQ(complaints.size(), 1u);
    // An empty step, an unknown name, a number and too many arguments are all refused.
    for (const char *wrong : {"", "Warp", "99", "Wrap a b c d"})
        EXPECT_FALSE(TieInReceiver::PostProcess::parse(wrong)) << wrong;
}

TEST_F(TieInReceiverTest, ARefreshedTimeCountsDown) {
    // The steps are written as elements here, the other form besides the comma separated text.
    bind(R"(<Text/><TieInReceiver _refreshRate="1"><_postProcesses>
        <Step _operation="DataSourceValue" _prop1="v"/><Step _operation="TimeUntil"/>
    </_postProcesses></TieInReceiver>)");
    frame(0.5); // so that no tick falls on the edge of a second
    give(ServerTime::get() + 90);
    EXPECT_EQ(shown(), "90");
    play(3.5);
    // Ticks at 1, 2 and 3 seconds fit into 3.5, so 90 has gone down to 87.
    EXPECT_EQ(shown(), "87");
    // The refreshing has to end with the object; a tick during the next two seconds would meet a
    // destroyed one.
    bound->destroy();
    play(2);
    EXPECT_EQ(complaints, std::vector<std::string>());
}

TEST_F(TieInReceiverTest, AFillSetAtOnceEndsTheOneUnderWay) {
    // This kind hands the value on to the ProgressFillReceiver on the same object, which does the
    // filling.
    bindTo("ITieInReceiver", R"(<Image fillAmount="0"/><ProgressFillReceiver _duration="1"/>)");
    const auto image = bound->component<Image>();
    give(0.8);
    play(0.3);
    EXPECT_GT(image->fillAmount(), 0);
    EXPECT_LT(image->fillAmount(), 0.8f);
    give(ValueMap{{"_fill", "0.25"}, {"_duration", "0"}});
    // Leaves the first fill more than the time it still needed. Were it still running, it would
    // carry the bar on to 0.8.
    play(1);
    EXPECT_EQ(image->fillAmount(), 0.25f);
}

// Records how make() was called. The sign carries the flag, so one number shows both arguments,
// and 0 means that it was not called.
class SharedBadge : public Component {
    REGISTERED;

public:
    void make(int number, bool isGold) { made = isGold ? number : -number; }
    int made = 0;
};
REGISTER(SharedBadge, Component) {
    // Registered by name, so that the swapper can find the method without knowing the class.
    method("make", &SharedBadge::make);
}

TEST_F(TieInReceiverTest, ASwapperPutsItsTemplateInPlaceAndCallsMake) {
    const auto badge = Template::parse(R"(<object name="SharedBadge"><SharedBadge/></object>)", "SharedBadge.xml");
    // The first swapper has its parameters in the markup. The second is set to Manual and waits
    // for the dispatched list, whose texts "3" and "false" must become a number and a flag, hence
    // -3.
    const auto screen = Template::parse(R"(<object><TieInDispatcher/>
        <object name="first"><SharedItemSwapper _sharedTemplate="badge" _parameters="7, true"/></object>
        <object name="second">
            <Image/><TieInReceiver _applyTo="Swapper"/>
            <SharedItemSwapper _sharedTemplate="badge" _invokeOn="Manual" _replacementStrategy="Child"/>
        </object>
    </object>)",
                                        "test.xml", [&](const ClassInfo &, std::string_view) { return badge; });
    // The resolver above answers every reference with the parsed badge, so the name "badge" needs
    // no template of its own.
    const auto root = screen->make();
    root->component<TieInDispatcher>()->dispatch(ValueMap{{"second", ValueList{"3", "false"}}});
    frame();
    ASSERT_EQ(root->childCount(), 2u);
    // The first object is replaced by the badge in the same place among its siblings. With the
    // Child strategy the second object stays and holds the badge, but loses its image and swapper.
    EXPECT_EQ(root->child(0)->component<SharedBadge>()->made, 7);
    const auto second = root->child("second");
    EXPECT_EQ(second->componentBelow<SharedBadge>()->made, -3);
    EXPECT_FALSE(second->component<Image>() || second->component<SharedItemSwapper>());
    EXPECT_EQ(complaints, std::vector<std::string>());
    // The test deletes the templates itself, the screen before the badge that it refers to.
    delete screen.get();
    delete badge.get();
}
