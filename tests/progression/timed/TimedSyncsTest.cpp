/*
 * VipSync, CurrencySync and ContentAlarms run here against small tables of the tests' own. The
 * tests give the player rows, let time pass and count the requests by name in asked, while the
 * request named in refused fails. Presentations of a VIP level don't end by themselves:
 * TestVipShow puts their callbacks into running, and the test calls them when it wants the queue
 * to go on.
 */
#include "core/time/ServerTime.h"
#include "engine/object/Register.h"
#include "progression/timed/ContentAlarms.h"
#include "progression/timed/CurrencySync.h"
#include "progression/timed/VipSync.h"
#include "tests/progression/OwnTablesGame.h"

using namespace engine;

namespace {

Static<std::vector<std::pair<int, std::function<void()>>>> running; // level and callback of each show

// Presents a VIP level in either way, and ends when the test says so.
class TestVipShow : public Component, public VipSync::IVipLevelUpTemplate {
    REGISTERED;

public:
    Ref<Object> make(int levelId, std::function<void()> callback) override {
        running->emplace_back(levelId, std::move(callback));
        return this;
    }
    // The action passes a level and a callback in one value. Going through make puts both ways of
    // presenting into the same list, and the captured copy keeps the callback usable after this
    // call has returned.
    void show(Value levelUp) {
        make(int(levelUp["level"].integer()), [done = levelUp["done"]] { done.callback()({}); });
    }
};

REGISTER(TestVipShow, Component) {
    method("show", &TestVipShow::show);
}

class TimedSyncsTest : public OwnTablesGame {
protected:
    TimedSyncsTest() {
        table("vips", "id|points\n1|300\n2|400\n3|500");
        // The perk begins at level 2, so 300 points (level 1) give none, while 500 points (level
        // 3) give 25.
        table("vip_perks", "id|min_level|impact_func\n1|2|linear/10/5");
        table("settings/vip", "name|value\nvip_currency|2");
    }

    int ends = 0;
};

TEST_F(TimedSyncsTest, VipLevelsFollowThePointsWithNothingToPresent) {
    enter();
    const auto vip = add<VipSync>();
    EXPECT_EQ(vip->targetLevel(), -9999);
    give("users", "", {{"vip_until", ServerTime::get() + 100}});
    give("currencies", "2", {{"amount", 300}});
    EXPECT_EQ(vip->levelId(), 1);
    EXPECT_FALSE(vip->getPerkImpact(1));
    give("currencies", "2", {{"amount", 500}});
    EXPECT_EQ(vip->getPerkImpact(1), 25);
    // The jump from level 1 to level 3 takes a single request, which makes two in all.
    EXPECT_EQ(asked["VipLevelUp"], 2);
    // vip_until has now been reached, and the perk ends with it although the points are still
    // there.
    later(100);
    EXPECT_FALSE(vip->getPerkImpact(1));
}

TEST_F(TimedSyncsTest, TheVipStepWaitsForEachPresentation) {
    enter();
    const auto vip = build(R"x(<object>
        <VipSync _isPartOfMainQueue="true" _onLevelUpTemplate="#show" _onLevelUpAction="#show.show($)"/>
        <object name="show"><TestVipShow/></object></object>)x")
                         ->component<VipSync>();
    give("currencies", "2", {{"amount", 400}});
    // As part of the main queue the sync must not raise the level on its own; it waits for
    // mainQueue.
    EXPECT_EQ(vip->levelId(), 0);
    ServerRequest::ProcessResponsesPause(2); // somebody else's payout is being shown
    vip->mainQueue([this] { ++ends; });
    player.step(3);
    // A copy, because a callback that started another show would make the loop's iterators
    // invalid.
    const auto shows = *running;
    ASSERT_EQ(shows.size(), 2u);
    for (const auto &[level, done] : shows) {
        EXPECT_EQ(level, 2);
        EXPECT_EQ(ends, 0);
        done();
        // A second call for the same show must not count for the other one: ends is still 0 when
        // the second show is reached.
        done();
    }
    EXPECT_EQ(ends, 1);
}

TEST_F(TimedSyncsTest, ARefusedVipLevelEndsTheStepAndIsAskedForLater) {
    enter();
    refused = "VipLevelUp";
    give("currencies", "2", {{"amount", 300}});
    const auto vip = add<VipSync>();
    vip->mainQueue([this] { ++ends; });
    player.step(2);
    // The refusal must not hold up the queue, so the step ends although the level was not reached.
    EXPECT_EQ(ends, 1);
    EXPECT_EQ(asked["VipLevelUp"], 1);
    refused = "nothing";
    later(30);
    EXPECT_EQ(vip->levelId(), 1);
}

TEST_F(TimedSyncsTest, ACurrencyRefillsUpToItsLimit) {
    table("currencies", "id|sync_frequency|sync_max\n1|0|0\n2|100|202");
    enter();
    give("currencies", "2", {{"sync_last", ServerTime::get() - 100}});
    refused = "CurrencySync";
    const auto sync = add<CurrencySync>();
    player.step(5);
    EXPECT_EQ(asked["CurrencySync"], 1);
    refused = "nothing";
    player.step(6);
    EXPECT_EQ(coins(), 201);
    // The next coin counts from the moment the last one fell due, not from the late answer: about
    // 11 of the 100 seconds have passed by now.
    EXPECT_NEAR(sync->timeToNext(2), 88, 2);
    for (int minutes = 0; minutes < 5; ++minutes)
        later(60);
    EXPECT_EQ(coins(), 202);
    EXPECT_EQ(sync->timeToNext(), -1);
    // One refused request and two granted ones; at the limit of 202 the sync stops asking.
    EXPECT_EQ(asked["CurrencySync"], 3);
    give("currencies", "2", {{"amount", 100}});
    later(60);
    EXPECT_GT(coins(), 100);
}

TEST_F(TimedSyncsTest, AlarmsAreRaisedOnceAnHourAndNotByTheStaff) {
    table("content_alarms", "id|active|ml\n1|1|needs 200 coins\n2|0|needs 200 coins\n3|1|needs 1 win");
    enter();
    // The second round comes 3500 seconds after the first alarm, still within the hour; the third
    // comes after 3700. Since each round adds a new component, the time of the last alarm can't be
    // kept in the component. In the last round the hour is over, but the player is staff.
    for (const auto &[wait, isStaff, alarms] : {std::tuple{0, 0, 1}, {3500, 0, 1}, {200, 0, 2}, {4000, 1, 2}}) {
        later(wait);
        give("users", "", {{"dev", isStaff}});
        add<ContentAlarms>();
        EXPECT_EQ(asked["ContentAlarm"], alarms);
    }
}

} // namespace
