/*
 * Holds the two states of a watch on a row and the moves between them. The owner's ticks reach the
 * current state through onTick; the pending state acts on them, while the ready state listens to
 * the row's updates instead. The clock is read anew each time, so a changed end time counts from
 * the next look.
 */
#include "progression/timed/RowDeadline.h"

#include "core/config/Settings.h"
#include "core/time/ServerTime.h"
#include "core/time/TickingTimer.h"
#include "data/rows/MarrowenRow.h"

using namespace engine;

struct RowDeadline::ParentState : StateMachine::ParentState<RowDeadline> {
    virtual void onTick() {}
};

struct RowDeadline::StatePending : ParentState {
    void onTick() override {
        if (_m->timeLeft() == 0 && _m->mayBecomeReady())
            becameReady();
    }

    void becameReady() {
        // Listeners hear of it while the watch is still pending, and one of them may dispose of
        // it. Without the check that follows, the watch would go on to the ready state after its
        // end.
        _m->announceReady();
        if (exited()) // a listener has ended the watch
            return;
        toState<StateReady>();
        _m->afterReady();
    }
};

struct RowDeadline::StateReady : ParentState {
    void enter() override {
        _m->_row->onUpdate.listen(this, [this](const Row &) { onUpdate(); });
    }

    // A watch that became ready at 500 goes back to pending when an update moves the end to 800,
    // and can then be announced again.
    void onUpdate() {
        if (_m->timeLeft() > 0)
            toState<StatePending>();
    }
};

std::shared_ptr<TickingTimer> RowDeadline::MakeTimer(Owner owner, std::function<void()> tick) {
    // A setting of 0 or less gives a period of one second.
    const int period = std::max(1, Helpers::settingInt("appointment_sync_freq"));
    return TickingTimer::Make(std::move(owner), float(period), std::move(tick));
}

RowDeadline::RowDeadline(Row row, Owner watcher, std::function<void()> onBeforeDelete)
    : _row(std::move(row)),
      _deletion(
          _row->onBeforeDelete.add(std::move(watcher), [tell = std::move(onBeforeDelete)](const Row &) { tell(); })) {}

// This can't be done in the constructor, because endTime is pure virtual there.
void RowDeadline::detectState() {
    if (timeLeft() == 0)
        toState<StateReady>();
    else
        toState<StatePending>();
    // Catches a deadline that was reached since the check above.
    onTick();
}

void RowDeadline::onTick() {
    // The cast is unchecked, so every state of this machine must derive from ParentState. Before
    // detectState there is no state, and a tick does nothing.
    if (const auto current = std::static_pointer_cast<ParentState>(state()))
        current->onTick();
}

void RowDeadline::dispose() {
    StateMachine::dispose();
    _deletion.end();
}

int RowDeadline::timeLeft() const {
    return std::max(0, endTime() - ServerTime::Now());
}

bool RowDeadline::isReady() const {
    return dynamic_cast<const StateReady *>(state().get());
}
