/*
 * Pays out login rewards through the queue step, through dialogs and by direct claims, on tables
 * that each test writes before it enters. enterWith() sets up the groups, runStep() starts the
 * sync's queue step with a callback counted in ends, and closeTheDialog() stands in for the player
 * who closes what is open. A step has to call back once, after its last dialog, which is why ends
 * is checked between the closings. The daily bonus uses the same counter on tables of its own.
 */
#include "core/time/ServerTime.h"
#include "engine/object/Register.h"
#include "progression/login/DailyLoginBonusSync.h"
#include "progression/login/LoginRewardGroups.h"
#include "progression/login/LoginRewardGroupsSync.h"
#include "tests/progression/OwnTablesGame.h"
#include "ui/modals/MonoModal.h"

using namespace engine;

namespace {

constexpr int day = 86400;

// A dialog of either kind, which notes its reward and calls nothing back.
class TestRewardDialog : public MonoModal {
    REGISTERED;

public:
    static Ref<MonoModal> Offer(Value reward, Value, Value, Value) {
        const auto dialog = SceneObject::make("reward")->add<TestRewardDialog>();
        // The first value has to hold a TypeRow, since the result of the cast is used at once.
        dialog->rewardId = (*reward.as<std::shared_ptr<TypeRow>>())->id();
        dialog->make();
        return dialog;
    }
    static Ref<MonoModal> Paid(Value reward, Value, Value, Value, bool) { return Offer(reward, {}, {}, {}); }

    int rewardId = 0;
};

REGISTER(TestRewardDialog, MonoModal) {
    // Both makers go by the same name and differ in how many values they take, four or five, so
    // either form of the call ends in this dialog.
    method("Make", &TestRewardDialog::Offer);
    method("Make", &TestRewardDialog::Paid);
}

class LoginRewardsTest : public OwnTablesGame {
protected:
    void enterWith(const std::string &groups) {
        table("login_reward_groups",
              "id|payout_group|start_time|end_time|claim_mode|location|prefab|req_ml\n" + groups);
        // Payout group 7 gives reward 3, one coin, and then reward 6, ten coins. Payout group 8
        // has only reward 4, a hundred coins.
        table("login_rewards", "id|group_id|payout\n3|7|gives 1 coin\n4|8|gives 100 coins\n6|7|gives 10 coins");
        table("prefabs", "key|path\ngift|dev/dialogs/gift\nlost|modal/nowhere");
        enter();
    }
    void runStep(const Ref<LoginRewardGroupsSync> &sync) {
        sync->mainQueue([this] { ++ends; });
        player.step(0.5);
    }
    // The id of its reward; 0 for a dialog by key.
    int closeTheDialog() {
        // Anything but exactly one open dialog gives -1, so a missing dialog fails a test just as
        // two at once do.
        if (MonoModal::OpenModals().size() != 1)
            return -1;
        const auto dialog = MonoModal::OpenModals().front();
        const int reward = dialog.as<TestRewardDialog>() ? dialog.as<TestRewardDialog>()->rewardId : 0;
        dialog->close();
        // Gives the queue step time to go on to its next dialog, or to end, before the caller
        // checks.
        player.step(0.5);
        return reward;
    }

    int ends = 0;
};

TEST_F(LoginRewardsTest, ABackgroundGroupIsClaimedAsEachRewardFallsDue) {
    enterWith("1|7|0|-1|Background");
    const auto sync = add<LoginRewardGroupsSync>();
    int ready = 0;
    sync->onLoginRewardGroupReady.listen(nobody, [&](const auto &) { ++ready; });
    later(40);
    EXPECT_EQ(coins(), 200) << "what was due before is left to the queue";
    EXPECT_TRUE(sync->activeGroups().at(0)->isReady());
    runStep(sync);
    EXPECT_EQ(coins(), 201);
    EXPECT_EQ(ends, 1);
    // Three days pass, but payout group 7 has just one reward left: 201 + 10 = 211. The days after
    // it send nothing, hence two claims in all, the queue's and this one.
    for (int i = 0; i < 3; ++i)
        later(day);
    EXPECT_EQ(coins(), 211);
    EXPECT_EQ(ready, 1);
    EXPECT_EQ(asked["LoginRewardsGroupClaim2"], 2);
    (*Game::Me())["login_reward_groups_2"]->remove(row("login_reward_groups_2", 1));
    EXPECT_TRUE(sync->activeGroups().empty());
}

TEST_F(LoginRewardsTest, TheStepShowsOneDialogAfterAnotherAndEndsOnce) {
    // Only the rows 1, 7 and 8 lead to a dialog, in this order. Row 2 belongs to the Shop, 3 names
    // no prefab, 4 needs a win, 5 and 6 name nothing that opens, and 9 has another claim mode.
    enterWith("1|7|0|-1|Manual|MainQueue|gift\n"
              "2|7|0|-1|Manual|Shop|gift\n"
              "3|7|0|-1|Manual|MainQueue\n"
              "4|7|0|-1|Manual|MainQueue|gift|needs 1 win\n"
              "5|7|0|-1|Manual|MainQueue|lost\n"
              "6|7|0|-1|Manual|MainQueue|NoSuchDialog\n"
              "7|8|0|-1|Background||TestRewardDialog\n"
              "8|7|0|-1|Manual|MainQueue|TestRewardDialog\n"
              "9|7|0|-1|Other||NoSuchDialog");
    const auto sync = add<LoginRewardGroupsSync>();
    runStep(sync);
    EXPECT_EQ(closeTheDialog(), 0);
    EXPECT_EQ(coins(), 200) << "held back until the dialog has shown it";
    EXPECT_EQ(closeTheDialog(), 4);
    EXPECT_EQ(coins(), 300);
    EXPECT_EQ(ends, 0);
    // The last dialog brings reward 3, one coin, and only its closing ends the step.
    EXPECT_EQ(closeTheDialog(), 3);
    EXPECT_EQ(coins(), 301);
    EXPECT_EQ(ends, 1);
    runStep(sync);
    EXPECT_EQ(ends, 2) << "all were looked at";
}

TEST_F(LoginRewardsTest, NoAnswerStaysHeldAfterARefusalOrWithoutTheLobby) {
    enterWith("1|8|0|-1|Background||TestRewardDialog");
    refused = "LoginRewardsGroupClaim2";
    runStep(add<LoginRewardGroupsSync>());
    EXPECT_EQ(ends, 1);
    // Answers are held back while a background claim waits for its dialog. A refusal brings no
    // dialog, so the hold must be lifted here or later answers would stay stuck.
    EXPECT_FALSE(ServerRequest::ProcessResponsesPaused());

    refused = "nothing";
    const auto sync = add<LoginRewardGroupsSync>();
    sync->mainQueue([this] { ++ends; });
    // The object goes while its claim is still on the way. The 100 coins must arrive all the same,
    // but the callback of the vanished step must not run, so ends stays at 1.
    sync->object().destroy();
    player.step(0.5);
    EXPECT_EQ(coins(), 300);
    EXPECT_EQ(ends, 1);
}

TEST_F(LoginRewardsTest, ADialogClaimsWhatIsDue) {
    using Groups = LoginRewardGroups;
    // Group 2 ended at second 5, long ago, so it is neither active nor known to a claim.
    enterWith("1|7|0|-1|Manual|Shop\n2|7|0|5|Manual|Shop");
    EXPECT_TRUE(Groups::IsActiveAndLocation(1, "Shop"));
    EXPECT_FALSE(Groups::IsActiveAndLocation(1, "MainQueue"));
    EXPECT_FALSE(Groups::IsActive(2));
    int paid = 0;
    Groups::onLoginRewardGroupClaimed().listen(nobody,
                                               [&](auto answer) { paid = answer->parsed()["reward_id"].integer(); });
    EXPECT_EQ(Groups::LoginRewardGroupClaim(2), Groups::NoSuchGroup);
    EXPECT_EQ(Groups::LoginRewardGroupClaim(1), Groups::Sent);
    player.step(0.5);
    EXPECT_EQ(paid, 3);
    EXPECT_EQ(Groups::NextRewardId(1), 6);
    EXPECT_EQ(Groups::NextClaimTime(1), ServerTime::get() + ServerTime::TimeToEndOfDay());
    EXPECT_EQ(Groups::LoginRewardGroupClaim(1), Groups::NotDue);
    // The end is inclusive. With end_time equal to now the group is still running and merely not
    // due; one second later it is NotRunning.
    row("login_reward_groups_2", 1)->set("end_time", ServerTime::get());
    EXPECT_EQ(Groups::LoginRewardGroupClaim(1), Groups::NotDue) << "its last second";
    later(1);
    EXPECT_EQ(Groups::LoginRewardGroupClaim(1), Groups::NotRunning);
}

TEST_F(LoginRewardsTest, TheDailyBonusFollowsTheStreak) {
    table("daily_login_bonus", "id\n1\n2\n3");
    table("settings/daily", "name|value\ndaily_login_reset_on_miss|1");
    enter();
    const auto bonus = add<DailyLoginBonusSync>();
    // In turn: claimed today, so wait for bonus 2; gift 2 yesterday, so 3 is ready; gift 3
    // yesterday, so it stays at the last; gift 2 two days ago, so the missed day sends the streak
    // back to 1.
    for (const auto &[daysAgo, gift, isReady, next] :
         {std::tuple{0, 1, false, 2}, {1, 2, true, 3}, {1, 3, true, 3}, {2, 2, true, 1}}) {
        give("personal", "", {{"daily_login_day", ServerTime::getDay() - daysAgo}, {"daily_login_gift", gift}});
        EXPECT_EQ(bonus->bonusReady(), isReady);
        EXPECT_EQ(bonus->timeToNext(), isReady ? 0 : ServerTime::TimeToEndOfDay());
        EXPECT_EQ(bonus->nextBonus(), next);
        bonus->mainQueue([this] { ++ends; });
    }
    EXPECT_EQ(ends, 4) << "there is no dialog to wait for";
}

} // namespace
