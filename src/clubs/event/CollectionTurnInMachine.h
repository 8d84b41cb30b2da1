#pragma once

#include "events/schedule/EventSync.h"

// The control beside the item slots of the club's screen. Once the player holds all five items of the week, it offers
// to turn them in, shows the prize and tells the club.
class CollectionTurnInMachine : public MonoStateMachine {
    REGISTERED;

public:
    void setStartState(const EventSync::EventRef &event); // null while no club event runs
    bool isReady() const;
    void tapTurnIn();

protected:
    void onCreation() override;

private:
    struct StateTurnInNotReady : MonoState {};
    struct StateTurnInReady : MonoState {};
    struct StateTurningIn;

    void detectState();

    int _scheduleId = 0;
};
