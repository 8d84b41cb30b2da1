/*
 * Compares the level the player has with the one the points reach, and asks the server for a rise
 * while there is a gap. A rise starts its presentations as counted threads; when the last one
 * ends, goOn looks for a further level. The same cycle serves two callers, updates of the points
 * and a step of a queue, and _busy keeps it to one round at a time. A refusal sets a delay, which
 * holds back new commands until it has run out.
 */
#include "progression/timed/VipSync.h"

#include "core/config/Settings.h"
#include "core/contexts/Game.h"
#include "core/reporting/Logging.h"
#include "core/states/Continuation.h"
#include "core/time/ServerTime.h"
#include "data/player/User.h"
#include "data/tables/TypeSelect.h"
#include "engine/object/Callbacks.h"
#include "engine/object/Register.h"
#include "server/commands/catalogue/EventCommands.h"

using namespace engine;

REGISTER(VipSync, Component) {
    field("_vipCurrencyId", &VipSync::_vipCurrencyId);
    field("_isPartOfMainQueue", &VipSync::_isPartOfMainQueue);
    field("_listenForVipLevelUp", &VipSync::_listenForVipLevelUp);
    field("_onLevelUpTemplate", &VipSync::_onLevelUpTemplate);
    field("_onLevelUpAction", &VipSync::_onLevelUpAction);
}

void VipSync::started() {
    if (!_listenForVipLevelUp)
        return;
    if (!_isPartOfMainQueue)
        checkForLevel();
    if ((_listenerRow = pointsRow()))
        listen(_listenerRow->onUpdate, [this](const auto &) { pointsUpdated(); });
}

// --- What the player has ---

// Null in a game without VIP points.
std::shared_ptr<MarrowenRow> VipSync::pointsRow() const {
    const int currency = _vipCurrencyId != 0 ? _vipCurrencyId : Helpers::settingInt("vip_currency");
    // The row is created if need be, so that there is something to listen to before the first
    // point is earned.
    return currency != 0 ? (*Game::Me())["currencies"]->getOrCreate({currency}) : nullptr;
}

int VipSync::points() const {
    const auto purse = pointsRow();
    return purse ? purse->getInt("amount") : 0;
}

// With rows 1, 2 and 3 at 0, 100 and 500 points, a player with 250 points gets 2. Ids must
// therefore rise with the points.
int VipSync::targetLevel() const {
    constexpr int noLevel = -9999;
    const auto levels = TypeSelect::Select("vips");
    return levels ? int(levels->where("points", "<=", points())->max("id")) : noLevel;
}

int VipSync::levelId() const {
    return Game::Me()->getInt("vip_level");
}

std::shared_ptr<TypeRow> VipSync::level() const {
    return TypeSelect::Select("vips", levelId());
}

bool VipSync::isActive() const {
    // In the very second of "vip_until" the player still counts as a VIP, although timeLeft is 0
    // by then.
    return Game::Me()->getInt("vip_until") >= ServerTime::get();
}

int VipSync::timeLeft() const {
    return std::max(0, Game::Me()->getInt("vip_until") - ServerTime::get());
}

std::optional<double> VipSync::getPerkImpact(int perkId) const {
    const auto perk = TypeSelect::Select("vip_perks", perkId);
    if (!perk || !isActive() || levelId() < perk->getInt("min_level"))
        return {};
    return perk->runFunction("impact_func", levelId());
}

// --- Rising ---

void VipSync::pointsUpdated() {
    // Until the queue has had its turn, a rise is left to it, so that its presentation doesn't
    // come ahead of the queue.
    if (!_isPartOfMainQueue || _doneMainQueue)
        checkForLevel();
}

void VipSync::checkForLevel() {
    if (_busy || _retry.isPending() || !canLevelUp())
        return;
    _busy = true;
    // The level is noted as the command is made, since the answer may already have changed the row
    // when afterLevelUp compares.
    ServerBase::VipLevelUp({this, [this, before = levelId()](const ServerRequest::Ref &) { afterLevelUp(before); }});
}

void VipSync::mainQueue(std::function<void()> callback) {
    _mainQueueRunning = true;
    _mainQueueCallback = std::move(callback);
    mainQueue2();
}

void VipSync::mainQueue2() {
    if (!_isPartOfMainQueue)
        Helpers::Log("You should turn on \"is part of main queue\" on the VipSync module of the context");
    checkForLevel();
    // When a command is under way the queue's callback stays stored, and goOn comes back here
    // after the round.
    if (_busy)
        return;
    _mainQueueRunning = false;
    _doneMainQueue = true;
    // The member is emptied before the call, so the callback may start a new queue without losing
    // its own callback.
    if (const auto callback = std::exchange(_mainQueueCallback, nullptr))
        callback();
}

// Success is judged by the player's row and not by the request: only a higher level than before is
// presented.
void VipSync::afterLevelUp(int levelBefore) {
    constexpr float glance = 0.25f;
    constexpr float retryWait = 30;
    if (ServerRequest::ProcessResponsesPaused()) { // the rows don't tell yet what the server did
        after(glance, this, [=, this] { afterLevelUp(levelBefore); });
    } else if (levelId() > levelBefore) {
        present();
    } else {
        _retry = after(retryWait, this, [this] {
            // Must be cleared first, because checkForLevel returns while a retry is pending.
            _retry = {};
            checkForLevel();
        });
        // Comes after the retry is set. The other way round, goOn would find the gap still open
        // and send the refused command again at once.
        goOn();
    }
}

void VipSync::present() {
    // This extra thread keeps the count above zero while the others are started. With a template
    // that ends at once, the count goes 1, 2, 1, and reaches 0 at allBegun; without it, goOn would
    // run before the bound actions were called.
    const auto allBegun = beginThread(); // a presentation may end at once
    if (_onLevelUpTemplate) {
        const Ref<SceneObject> shown = SceneObject::copy(_onLevelUpTemplate);
        const auto done = Continuation::Make(*shown, this, beginThread());
        // If the template fails it won't call back, so its thread is ended here and the round
        // isn't stuck.
        if (!guarded([&] { shown->component<IVipLevelUpTemplate>()->make(levelId(), done); }))
            done();
    }
    for (const Binding &binding : _onLevelUpAction.bindings) {
        const auto done = beginThread();
        const ValueMap levelUp{{"level", levelId()}, {"done", [done](const Value &) { done(); }}};
        // A binding that doesn't receive the event never gets "done", so nobody but this loop
        // could end its thread.
        const bool isWaitedFor = binding.target && binding.passesEvent;
        if (!guarded([&] { binding.call(levelUp); }) || !isWaitedFor)
            done();
    }
    allBegun();
}

// The result ends it, once.
std::function<void()> VipSync::beginThread() {
    ++_threads;
    // Ending a thread twice would bring the count down too early, hence the single use. The
    // component may also be gone by the time a presentation ends.
    return once([self = Ref(this)] {
        if (self)
            self->endThread();
    });
}

void VipSync::endThread() {
    Helpers::Log("Thread ended");
    if (--_threads == 0)
        goOn();
}

// Another level may be waiting.
void VipSync::goOn() {
    // Cleared first, since checkForLevel does nothing while it is set.
    _busy = false;
    if (_mainQueueRunning)
        mainQueue2();
    else
        checkForLevel();
}
