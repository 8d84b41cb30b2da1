/*
 * Checks the displays that follow a player's coins: a bar towards a target, a counter, a bar with
 * levels, and a component that triggers once an amount is reached. Most tests bind one of them,
 * change the amount with haveCoins(), which also plays time for the tweens, and read the text and
 * the fill. The player starts with 40 coins.
 */
#include "engine/draw/CanvasGroup.h"
#include "engine/draw/Image.h"
#include "engine/object/Register.h"
#include "engine/value/Json.h"
#include "tests/ui/rewards/RewardsTest.h"
#include "ui/rewards/MarrowenMLTriggerable.h"
#include "ui/rewards/PolishingLevelingBar.h"
#include "ui/rewards/PolishingMLBar.h"

using namespace engine;

namespace {

// Collects the ids of the rows that triggered, in order. It is global because the Heralds that
// write it are made from a template, out of the test's reach, so the test has to clear it first.
std::string triggered;

class Herald : public Component, public MarrowenMLTriggerable::IMarrowenMLTriggerable {
    REGISTERED;

public:
    void make(const std::shared_ptr<TypeRow> &typeRow) override { triggered += std::to_string(typeRow->id()); }
};

REGISTER(Herald, Component) {}

} // namespace

class ProgressTest : public RewardsTest {
protected:
    // An amount of coins as a markup attribute. It stands in single quotes because the token
    // itself is full of double ones.
    static std::string savings(int target) { return "'[" + token("2", target) + "]'"; }
    // The levels begin at 10, 100 and 250 XP in total, and the player's coins serve as the XP.
    // Further attributes can be passed in fields.
    Ref<PolishingLevelingBar> levelingBar(const std::string &fields = "") {
        table("steps", R"({"1": {"id": 1, "xp": 10}, "2": {"id": 2, "xp": 100}, "3": {"id": 3, "xp": 250}})");
        bind(R"(<object name="level"><Text/></object><object name="inner"><Text/></object><Image/>
            <PolishingLevelingBar _typeTableName="steps" _typeTableXPColumn="xp" _foreground="#v" _levelTextPro="#level"
                _internalTextPro="#inner" _marrowenMLProgress=)" +
             savings(1) + " " + fields + "/>");
        return bound->component<PolishingLevelingBar>();
    }
    void haveCoins(int amount, double seconds = 0.4) {
        coins->set("amount", amount);
        play(seconds);
    }
    float filled() const { return bound->component<Image>()->fillAmount(); }
};

TEST_F(ProgressTest, BarIsFullExactlyAtItsTarget) {
    bind(R"(<Image/><object name="t"><Text/></object><PolishingMLBar _foreground="#v" _text="#t" _mmlString=)" +
         savings(10) + "/>");
    const auto bar = bound->component<PolishingMLBar>();
    // The order matters, as the state depends on what came before: 12 isn't full, 10 fills the
    // bar, 11 keeps it full and 3 ends it.
    for (const auto &[amount, isFull] : {std::pair(12, false), {10, true}, {11, true}, {3, false}}) {
        haveCoins(amount);
        EXPECT_EQ(bar->isIn<PolishingMLBar::StateFull>(), isFull) << amount;
    }
    EXPECT_EQ(words(bound), "3/10");
    EXPECT_FLOAT_EQ(filled(), 0.3f);

    // The player still has 3 coins: 3 of 9 is shown without rounding, and a target of 0 counts as
    // reached instead of dividing by zero.
    for (const auto &[target, text] : {std::pair(9, "33.3333333333333%"), {0, "100%"}})
        EXPECT_EQ(words(bind(R"(<Image/><object name="t"><Text/></object>
            <PolishingMLBar _foreground="#v" _text="#t" _inPercent="true" _mmlString=)" +
                             savings(target) + "/>")),
                  text);
}

TEST_F(ProgressTest, BarTakesItsExpressionFromASetting) {
    // The expression contains quotes itself, so it is encoded once more to fit into the row as a
    // string.
    table("settings", R"({"7": {"id": 7, "name": "goal", "value": )" + json::encode("[" + token("2", 80) + "]") + "}}");
    bind(R"(<Image/><object name="t"><Text/></object>
        <PolishingMLBar _foreground="#v" _text="#t" _mmlSource="Settings" _settingTypeId="7"/>)");
    EXPECT_EQ(words(bound), "40/80");
}

TEST_F(ProgressTest, CounterIsSeenAboveZero) {
    haveCoins(0);
    bind(R"(<Text/><CanvasGroup/><PolishingTextTween/><PolishingMLCounter _container="#v" _text="#v" mml=)" +
         savings(1) + "/>");
    // Only the amount of exactly 0 hides the counter; -2 is shown too.
    for (const auto &[amount, alpha] : {std::pair(0, 0), {5, 1}, {-2, 1}, {0, 0}}) {
        haveCoins(amount);
        EXPECT_EQ(shown(), std::to_string(amount));
        EXPECT_EQ(bound->component<CanvasGroup>()->alpha(), alpha);
    }
}

TEST_F(ProgressTest, LevelingBarShowsEachKindOfText) {
    // The text gives total XP, but the fill is measured within the level: 175 lies between 100 and
    // 250, so (175 - 100) / 150 = 0.5. Currency reads XP as cents, so 175 is $1.75. At level 3,
    // the last, there is no next target and the bar is full.
    const std::tuple<const char *, int, const char *, float> cases[] = {
        {"Detailed", 175, "2 175/250", 0.5f},     {"Detailed", 5, "0 5/10", 0.5f},   {"Percent", 175, "2 50.00%", 0.5f},
        {"Currency", 175, "2 $1.75/$2.50", 0.5f}, {"Currency", 1234, "3 $12.34", 1}, {"Percent", 250, "3 100%", 1},
    };
    for (const auto &[display, xp, text, fill] : cases) {
        levelingBar("_internalDisplay='" + std::string(display) + "'")->setXP(xp);
        EXPECT_EQ(words(bound), text);
        EXPECT_FLOAT_EQ(filled(), fill);
    }
}

TEST_F(ProgressTest, LevelingBarStepsThroughLevelsBothWaysAndTurnsRoundOnTheWay) {
    const auto bar = levelingBar();
    std::string levels;
    bar->tweenTo(300).setOnComplete(counting()).onLevelChange.listen(nobody, [&](int level) {
        levels += std::to_string(level);
    });
    play(2);
    EXPECT_EQ(words(bound), "3 300");
    EXPECT_EQ(calls, 1);
    haveCoins(55, 2);
    // From 40 coins, level 1, up to 300 the levels are 2 and 3, and down to 55 they are 2 and 1.
    // Levels passed on the way are told one by one.
    EXPECT_EQ(levels, "2321");
    // (55 - 10) / (100 - 10) = 0.5.
    EXPECT_FLOAT_EQ(filled(), 0.5f);

    haveCoins(300, 0.7);
    // Caught in the middle of the rise. After the turn the bar must go on from this value and not
    // jump to either end.
    const int onTheWay = bar->xp();
    haveCoins(20, 0.04);
    EXPECT_NEAR(bar->xp(), onTheWay, 20);
    play(3);
    EXPECT_EQ(words(bound), "1 20/100");
}

TEST_F(ProgressTest, LevelingBarCountsOnFromWhatItShowsAtTheTop) {
    haveCoins(1000);
    const auto bar = levelingBar();
    haveCoins(1100, 0.25);
    // About half of the way from 1000 to 1100. Counting from the last level's 250 would give a far
    // smaller value.
    EXPECT_NEAR(bar->xp(), 1050, 15);
}

TEST_F(ProgressTest, EachConditionTriggersOnceForGood) {
    triggered.clear();
    table("feats", R"({"5": {"id": 5, "when": [)" + token("2", 40) + R"(]}, "6": {"id": 6, "when": [)" +
                       token("2", 50) + R"(]}, "7": {"id": 7, "when": [)" + token("2", 90) + "]}}");
    const auto herald = Template::parse(R"(<object name="herald"><Herald/></object>)", "herald.xml");
    const auto watcher = [&](const std::string &marks) {
        // The resolver at the end gives the herald template for whatever is asked, so that
        // template has to live until the test ends. The watcher's own can go as soon as its object
        // is made.
        const auto authored = Template::parse(R"(<object name="watcher"><MarrowenMLTriggerable _typeTableName="feats"
            _marrowenMLColumn="when" _template="herald" _rowSetName=")" +
                                                  marks + "\"/></object>",
                                              "watcher.xml", [&](const auto &, auto) { return herald; });
        const auto made = authored->make();
        delete authored.get();
        return made;
    };
    const auto first = watcher("currencies"), second = watcher("currencies");
    // Both watchers find the 40 coins reached, yet row 5 triggers once, as what has triggered is
    // shared through the row set.
    EXPECT_EQ(triggered, "5");
    haveCoins(50);
    haveCoins(60);
    first->destroy();
    second->destroy();
    // Nobody is watching when 90 is reached, so row 7 triggers only when the next watcher is made.
    haveCoins(90);
    EXPECT_EQ(triggered, "56");
    watcher("currencies");
    // A row set that doesn't exist brings a complaint and triggers nothing.
    watcher("nowhere");
    EXPECT_EQ(triggered, "567");
    EXPECT_EQ(complaints.size(), 1u);
    delete herald.get();
}
