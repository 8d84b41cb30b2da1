#pragma once

#include "ui/binding/IDispatchInterceptor.h"
#include "ui/lists/MonoChicklet.h"

// A mission's cell that has the states of `ChickletMissions` and decides nothing: its template or its owner moves it.
class ChickletDailyMission : public MonoChicklet, public IDispatchInterceptor {
    REGISTERED;

public:
    TieInDataSource process(TieInDataSource mission) override { return mission; }

private:
    struct StateInProgress : ParentState<ChickletDailyMission> {};
    struct StateReady : ParentState<ChickletDailyMission> {};
    struct StateClaiming : ParentState<ChickletDailyMission> {};
    struct StateClaimed : ParentState<ChickletDailyMission> {};
};
