/*
 * Runs one mission cell as a state machine. `process` loads the mission's row and goal, and
 * `detectState` picks the state from the number of claimed missions, the time trigger and the
 * player's own row. From there the states move on: the countdown ends in StateActive, a full goal
 * leads to StateClaim, and a tap to StateClaiming, whose answer either raises `onClaim` or has the
 * state found again. The states work on the cell's fields through `_m`, so `process` has to come
 * first.
 */
#include "events/seasonal/ChickletMissionsCupid.h"

#include "core/contexts/Game.h"
#include "core/states/WhileIn.h"
#include "core/time/ServerTime.h"
#include "core/values/Formatting.h"
#include "data/markup/Expressions.h"
#include "data/markup/MarrowenMLNode.h"
#include "data/markup/tokens/MarrowenMLLeaf.h"
#include "data/player/User.h"
#include "data/rows/MarrowenRow.h"
#include "data/rows/MarrowenRowSet.h"
#include "data/rows/Reading.h"
#include "data/tables/LocalizationLoader.h"
#include "data/tables/TypeRow.h"
#include "data/tables/TypeSelect.h"
#include "engine/draw/Image.h"
#include "engine/object/Register.h"
#include "engine/object/Waiting.h"
#include "engine/text/Text.h"
#include "engine/ui/Button.h"
#include "events/seasonal/SeasonProgress.h"
#include "server/commands/catalogue/EventCommands.h"
#include "server/commands/catalogue/GameCommands.h"
#include "ui/dialogs/Asking.h"
#include "ui/rewards/GoalText.h"
#include "ui/sound/SoundPlayer.h"

using namespace engine;

struct ChickletMissionsCupid::StateUpcoming : ParentState<ChickletMissionsCupid> {
    void enter(const ValueMap &) override {
        // The notification is requested only if this start lies later than the stored
        // `notif_time`.
        next = _m->_cupidEvent->startTime() + delay();
        if (next > Game::Me()->personal()->getInt("notif_time"))
            Server::AdventPushNotif(_m->_notifId, next, nullptr);
    }

    void onFrame() override {
        const int remaining = next - ServerTime::Now();
        // `_shown` starts at 0 and `remaining` is above 0 here, so the first frame writes the
        // text; after that it is written only when the number of seconds changes.
        if (remaining <= 0)
            toState<StateActive>();
        else if (std::exchange(_shown, remaining) != remaining)
            _m->_timeToGo->setText(LocalizationLoader::GetLocalized("Source.RESCUE_STARTS_IN",
                                                                    {Helpers::TimeToHuman(remaining, 3, true)}));
    }

    // Seconds from the event's start to the mission's.
    int delay() const {
        // Without a timeUnlock leaf or a readable number the delay is 0, and of several such
        // leaves the last one counts. A time of 3600 puts the mission one hour after the event's
        // start.
        int seconds = 0;
        for (const auto &token : Helpers::TokensOf(_m->trigger()))
            if (const auto leaf = std::dynamic_pointer_cast<MarrowenMLLeaf>(token);
                leaf && leaf->data()["type"].text() == "timeUnlock")
                seconds = int(reading::wholeNumber(leaf->data()["time"]).value_or(0));
        return seconds;
    }

    int next = 0;
    int _shown = 0;
};

struct ChickletMissionsCupid::StateActive : ParentState<ChickletMissionsCupid> {
    void enter(const ValueMap &) override {
        if (const auto own = _m->ownRow(); !own)
            unlock();
        else if (own->getInt("active") == 1)
            watch();
    }

    // No game counts for it before.
    void unlock() {
        // A refused unlock is tried again after this pause, with no limit on the number of tries.
        constexpr float pauseAfterRefusal = 10;
        const auto answered = [this](const ServerRequest::Ref &request) {
            if (request->succeeded())
                watch();
            else
                after(pauseAfterRefusal, this, [this] { unlock(); });
        };
        ServerBase::MissionUnlock(_m->_id, _m->_cupidEvent->startTime(), whileIn(*this, answered));
    }

    void watch() {
        // The direct call shows the present standing without waiting for progress, and leaves for
        // StateClaim at once if the goal is already full.
        _m->_requires->onProgress.listen(this, [this](const auto &) { showProgress(); });
        _m->_requires->activateEvents(0);
        showProgress();
    }

    void showProgress();
};

struct ChickletMissionsCupid::StateClaim : ParentState<ChickletMissionsCupid> {
    void enter(const ValueMap &) override { _m->_buttonClaim->setInteractable(true); }
};

void ChickletMissionsCupid::StateActive::showProgress() {
    MarrowenML &goal = *_m->_requires;
    if (goal.progressPercent() >= 1) {
        toState<StateClaim>();
        return;
    }
    _m->_sliderImage->setFillAmount(goal.progressPercentHuman());
    _m->_barText->setText(goalText(goal));
}

struct ChickletMissionsCupid::StateClaiming : ParentState<ChickletMissionsCupid> {
    void enter(const ValueMap &) override {
        // Both callbacks hold the cell, not this state object. A success changes no state here; it
        // hands the payout to the listeners of `onClaim`.
        const auto answer = Asking::successOrMessage(
            *_m,
            [cell = _m](const auto &request) {
                cell->onClaim.raise(Helpers::GetMML(request->parsed()["chanceDropPayout"]));
            },
            [cell = _m](const auto &) { cell->detectState(); });
        // On success the answer is handled before `unpause`, so the payout is raised while other
        // responses are still held back.
        ServerBase::MissionClaim(
            _m->_id, [answer, unpause = ServerRequest::ProcessResponsesPause(10)](const ServerRequest::Ref &request) {
                // A refusal brings the true rows, by which the state is found again.
                if (!request->succeeded())
                    unpause();
                answer(request);
                unpause();
            });
        SoundPlayer::PlaySound("Generic/Rise07");
    }
};

REGISTER(ChickletMissionsCupid, MonoChicklet) {
    field("_itemSprites", &ChickletMissionsCupid::_itemSprites);
    field("_sliderImage", &ChickletMissionsCupid::_sliderImage).required();
    field("_barText", &ChickletMissionsCupid::_barText).required();
    field("_timeToGo", &ChickletMissionsCupid::_timeToGo).required();
    field("_buttonClaim", &ChickletMissionsCupid::_buttonClaim).required();
    field("_notifId", &ChickletMissionsCupid::_notifId);
    method("tapClaim", &ChickletMissionsCupid::tapClaim);
    state<StateLocked>("StateLocked");
    state<StateUpcoming>("StateUpcoming");
    state<StateActive>("StateActive");
    state<StateClaim>("StateClaim");
    state<StateClaiming>("StateClaiming");
    state<StateComplete>("StateComplete");
}

TieInDataSource ChickletMissionsCupid::process(TieInDataSource dataSource) {
    _id = dataSource.getInt("typeId");
    _spriteId = dataSource.getInt("spriteId");
    _missionNum = dataSource.getInt("missionNumber");
    _cupidEvent = dataSource.get<EventSync::EventRef>("cupidEvent");
    // The goal and the payout come from this row, and `detectState` reads the row, the goal and
    // the event, so it comes last.
    _typeRow = TypeSelect::Select("missions", _id);
    _requires = _typeRow->getMML("requires");
    _payout = _typeRow->getMML("payout");
    dataSource.set("missionText", _typeRow->getString("name"));
    dataSource.set("item", _itemSprites.at(std::size_t(_spriteId)));
    detectState();
    return dataSource;
}

void ChickletMissionsCupid::onDestruction() {
    MonoChicklet::onDestruction();
    // The goal is null if the cell goes before `process` has run.
    if (_requires)
        _requires->dispose();
}

std::shared_ptr<MarrowenML> ChickletMissionsCupid::trigger() const {
    return MarrowenML::Make(Value(_typeRow->getString("auto_trigger")), 1, nullptr,
                            ValueList{_cupidEvent->startTime()});
}

std::shared_ptr<MarrowenRow> ChickletMissionsCupid::ownRow() const {
    return Game::Me()->getRowSet("missions")->get({_id});
}

void ChickletMissionsCupid::detectState() {
    // With 2 claimed, missions 1 and 2 are complete, 3 is next and 4 is locked. Only the next one
    // is tested further. Without a row of its own it goes to StateActive even if its goal is full,
    // because the unlock is requested there.
    const int claimed = SeasonProgress::Collected();
    const auto own = ownRow();
    if (claimed >= _missionNum)
        toState<StateComplete>();
    else if (_missionNum != claimed + 1)
        toState<StateLocked>();
    else if (!trigger()->canAfford())
        toState<StateUpcoming>();
    else if (own && own->getInt("active") == 1 && _requires->canAfford())
        toState<StateClaim>();
    else
        toState<StateActive>();
}

void ChickletMissionsCupid::tapClaim() {
    // A second tap finds the cell in another state and is ignored. StateClaim enables the button
    // again when a refused claim leads back to it.
    if (!isIn<StateClaim>())
        return;
    _buttonClaim->setInteractable(false);
    toState<StateClaiming>();
}
