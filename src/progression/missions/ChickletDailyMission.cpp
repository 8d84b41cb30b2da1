/*
 * Ties the cell's four empty states to the names they are registered under.
 */
#include "progression/missions/ChickletDailyMission.h"

#include "engine/object/Register.h"

REGISTER(ChickletDailyMission, MonoChicklet) {
    state<StateInProgress>("StateInProgress");
    state<StateReady>("StateReady");
    state<StateClaiming>("StateClaiming");
    state<StateClaimed>("StateClaimed");
}
