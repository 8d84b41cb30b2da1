/*
 * Watches the player's login reward groups for their next claim time, and runs their part of the
 * pop-up queue. In the queue, mainQueue() keeps the callback and nextGroup() takes one due group
 * at a time: it is claimed and its reward shown, or its manual dialog is opened. When a dialog has
 * gone, continuation() leads back to nextGroup(), and endStep() finally lets the queue go on. The
 * claim is answered later, so the current group is kept in members in between.
 */
#include "progression/login/LoginRewardGroupsSync.h"

#include "core/contexts/Game.h"
#include "core/reporting/Logging.h"
#include "core/time/ServerTime.h"
#include "core/time/TickingTimer.h"
#include "data/markup/MarrowenMLNode.h"
#include "data/player/User.h"
#include "data/tables/TypeSelect.h"
#include "engine/object/Callbacks.h"
#include "engine/object/Register.h"
#include "engine/object/Waiting.h"
#include "progression/login/LoginRewardGroups.h"
#include "server/commands/catalogue/EventCommands.h"
#include "social/lobby/MainQueue.h"
#include "ui/bars/ScreensByName.h"
#include "ui/modals/MonoModal.h"
#include "ui/modals/OpenModal.h"

using namespace engine;

namespace {

// A negative "next_reward_id" or a "pass_step" of 1 keeps a group out of the queue even when its
// time has come.
bool isDueForStep(const MarrowenRow &row, const TypeRow &type) {
    return ServerTime::get() >= row.getInt("next_claim_time") && row.getInt("next_reward_id") >= 0 &&
           row.getInt("pass_step") != 1 && type.getMML("req_ml")->canAfford();
}

// Dialog arguments are Values, so a plain action is wrapped in a function that ignores what it is
// given.
Value asArgument(std::function<void()> action) {
    return [action = std::move(action)](const Value &) { action(); };
}

// Goes on when the dialog has gone, or when it turns out that it will never come.
void openByKey(const std::string &key, std::function<void()> goOn) {
    // Shared by the copies of the callback below. If they are all dropped without a call, no
    // dialog came, and the destructor goes on in the next frame.
    struct Waiting {
        std::function<void()> goOn;
        ~Waiting() {
            if (goOn)
                nextFrame(goOn);
        }
    };
    const auto waiting = std::make_shared<Waiting>();
    waiting->goOn = std::move(goOn);
    // Taking goOn out leaves the destructor nothing to run, so the dialog's closing alone decides
    // when to go on.
    MonoModal::Make([waiting](const Ref<MonoModal> &dialog) { dialog->then(nobody, std::exchange(waiting->goOn, {})); },
                    key);
}

} // namespace

REGISTER(LoginRewardGroupsSync, Component) {}

void LoginRewardGroupsSync::Sync(std::function<void()> callback) {
    // Calls back whether or not the request succeeded, so a failed sync doesn't hold up the queue.
    ServerBase::LoginRewardsGroupSync([callback = std::move(callback)](const ServerRequest::Ref &) { callback(); });
}

// --- One group ---

LoginRewardGroupsSync::LoginRewardGroup::LoginRewardGroup(LoginRewardGroupsSync &owner, const Row &row)
    : RowDeadline(row, &owner, [this] { _loginRewardGroupsSync->onBeforeDelete(*this); }),
      _loginRewardGroupsSync(&owner),
      _tRow(TypeSelect::Select("login_reward_groups", row->getInt("type_id"))) {}

// The deadline is the next claim, not the end of the group's period.
int LoginRewardGroupsSync::LoginRewardGroup::endTime() const {
    return _row->getInt("next_claim_time");
}

bool LoginRewardGroupsSync::LoginRewardGroup::mayBecomeReady() const {
    return !_row->getBool("claimed");
}

void LoginRewardGroupsSync::LoginRewardGroup::announceReady() {
    _loginRewardGroupsSync->onLoginRewardGroupReady.raise(_row);
}

// Groups in this mode are claimed as soon as they are ready, with no dialog. No callback is given,
// so the answer is not handled here.
void LoginRewardGroupsSync::LoginRewardGroup::afterReady() {
    if (_tRow && _tRow->getString("claim_mode") == "Background")
        ServerBase::LoginRewardsGroupClaim2(_row->getInt("id"), nullptr);
}

// --- Watching ---

void LoginRewardGroupsSync::created() {
    _t = RowDeadline::MakeTimer(this, [this] { onTick(); });
    _rowSet = (*Game::Me())["login_reward_groups_2"];
    // Of the rows that are already there, those whose period is over or hasn't begun get no watch.
    for (const Row &row : *_rowSet)
        if (LoginRewardGroups::IsRunning(row->getInt("start_time"), row->getInt("end_time")))
            loginRewardGroupAdded(row);
    listen(_rowSet->onAdd, [this](const Row &row) { loginRewardGroupAdded(row); });
}

void LoginRewardGroupsSync::destroyed() {
    if (_t)
        _t->dispose();
    for (const auto &group : std::exchange(_loginRewardGroups, {}))
        group->dispose();
}

void LoginRewardGroupsSync::loginRewardGroupAdded(const Row &row) {
    _loginRewardGroups.emplace_back(std::make_shared<LoginRewardGroup>(*this, row))->detectState();
}

void LoginRewardGroupsSync::onTick() {
    for (const auto &group : Groups(_loginRewardGroups)) // a listener may add or delete rows
        group->onTick();
}

void LoginRewardGroupsSync::onBeforeDelete(LoginRewardGroup &group) {
    // Dispose first: the erase may free the group that the reference points to.
    group.dispose();
    std::erase_if(_loginRewardGroups, [&](const auto &watched) { return watched.get() == &group; });
}

// --- The step of the pop-up queue ---

void LoginRewardGroupsSync::mainQueue(std::function<void()> callback) {
    _callback = std::move(callback);
    // There is one each day. The server hasn't yet heard that the clock was put back since the last one.
    constexpr int day = 24 * 60 * 60;
    // A next claim 90000 seconds away is beyond the 86400 of a day and calls for a sync first. If
    // no group is that far off, the request is spared.
    if (std::ranges::none_of(_loginRewardGroups, [](const auto &group) { return group->timeLeft() > day; }))
        return nextGroup();
    Sync([goOn = continuation(), queue = object().component<MainQueue>()] {
        // After the wait for the server something else may be in front, so the queue decides when
        // to go on. Without one the step goes on at once.
        queue ? queue->whenLobbyIsInFront(goOn) : goOn();
    });
}

void LoginRewardGroupsSync::nextGroup() {
    // Goes over a copy, because a claim or a dialog started from here may change the list.
    for (const auto &group : Groups(_loginRewardGroups)) {
        const int id = group->pRow()->getInt("id");
        if (std::ranges::count(_passedSteps, id))
            continue;
        // Noted before the checks and the claim, so that the next call moves on to another group
        // and doesn't claim or show this one twice.
        _passedSteps.push_back(id);
        if (!group->tRow() || !isDueForStep(*group->pRow(), *group->tRow()))
            continue;
        _currentType = group->tRow();
        _currentRow = group->pRow();
        // Any mode other than "Manual" is claimed right here, without asking the player.
        if (_currentType->getString("claim_mode") != "Manual")
            return claim();
        // A manual group with another location or without a prefab is passed over, and the loop
        // looks at the next one.
        if (_currentType->getString("location") == "MainQueue" && !_currentType->getString("prefab").empty())
            return showManual();
    }
    endStep();
}

std::function<void()> LoginRewardGroupsSync::continuation() {
    // A dialog may call this itself and again by closing; once() is there so that the step
    // advances a single time. The Ref is tested because the component may have gone with its scene
    // by then.
    return once([self = Ref(this)] {
        if (self)
            self->nextGroup();
    });
}

void LoginRewardGroupsSync::showManual() {
    const auto goOn = continuation();
    // A prefab that OpenModal knows is opened by its key and gets no reward. Otherwise the name is
    // that of a dialog made by showKind(), which needs a reward to show: the first of the payout
    // group.
    if (const std::string prefab = _currentType->getString("prefab"); OpenModal::Find(prefab)) {
        Helpers::Log("creating daily Reward queue pop");
        return openByKey(prefab, goOn);
    }
    const auto rewards = TypeSelect::Select("login_rewards");
    const auto reward =
        rewards ? rewards->where("group_id", "=", _currentType->getInt("payout_group"))->first() : nullptr;
    if (reward)
        showKind({Value::of(reward), asArgument(goOn), nullptr, nullptr}, goOn);
    else
        goOn();
}

void LoginRewardGroupsSync::claim() {
    constexpr float longestHold = 10;
    // Holds back the processing of responses while the reward is shown, for 10 at the longest.
    // Calling _pause ends the hold.
    _pause = ServerRequest::ProcessResponsesPause(longestHold);
    // Carries its own copy of the release, so that the hold also ends when the component is gone
    // before the answer.
    const auto answered = [self = Ref(this), release = _pause](const ServerRequest::Ref &answer) {
        if (self)
            self->afterReward(*answer);
        else
            release();
    };
    ServerBase::LoginRewardsGroupClaim2(_currentRow->getInt("id"), answered);
}

void LoginRewardGroupsSync::afterReward(const ServerRequest &answer) {
    const Value rewardId = answer.parsed()["reward_id"];
    const auto reward =
        answer.succeeded() && !rewardId.isNone() ? TypeSelect::Select("login_rewards", rewardId) : nullptr;
    // A failed claim, an unknown reward or a group without a prefab leaves nothing to show. The
    // hold must still end, and the whole step ends with it, without a look at the remaining
    // groups.
    if (!reward || _currentType->getString("prefab").empty()) {
        _pause();
        return endStep();
    }
    // First ends the hold, then moves on to the next group. The dialog also gets the release by
    // itself, so it can end the hold before it closes.
    const auto goOn = inTurn(_pause, continuation());
    showKind({Value::of(reward), Value::of(_currentRow), asArgument(_pause), asArgument(goOn), true}, goOn);
}

void LoginRewardGroupsSync::showKind(const std::vector<Value> &arguments, std::function<void()> whenGone) {
    const std::string kind = _currentType->getString("prefab");
    // whenGone runs either way: after the dialog, or at once if there is none, so that a missing
    // prefab doesn't stop the queue.
    if (const auto dialog = makeDialog(kind, arguments))
        return dialog->then(nobody, std::move(whenGone));
    log::warning("there is no dialog \"" + kind + "\" for a login reward");
    whenGone();
}

void LoginRewardGroupsSync::endStep() {
    // Cleared before the call, so that a second end does nothing and the callback may start a new
    // step.
    if (const auto callback = std::exchange(_callback, nullptr))
        callback();
}
