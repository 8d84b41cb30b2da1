#pragma once

#include "core/states/StateMachine.h"

class MarrowenRow;
class TickingTimer;

// Watches one of the player's rows that falls due at a moment of the server's clock. It is pending until a tick finds
// that moment reached, and then ready until the row names a later one. A derived class says which moment that is and
// what happens then; its owner ticks it, and calls `detectState` first.
class RowDeadline : public StateMachine {
public:
    using Row = std::shared_ptr<MarrowenRow>;
    struct ParentState;
    struct StatePending;
    struct StateReady;

    // The timer for an owner's watches: every "appointment_sync_freq" seconds, and at most once a second.
    static std::shared_ptr<TickingTimer> MakeTimer(engine::Owner owner, std::function<void()> tick);

    // A row that is due already is ready at once, unannounced.
    void detectState();
    void onTick();
    void dispose() override;

    virtual int endTime() const = 0;
    int timeLeft() const; // never below 0
    bool isReady() const;

protected:
    RowDeadline(Row row, engine::Owner watcher, std::function<void()> onBeforeDelete);

    virtual bool mayBecomeReady() const { return true; }
    virtual void announceReady() = 0; // before the state changes
    virtual void afterReady() {}

    const Row _row;

private:
    engine::Subscription _deletion;
};
