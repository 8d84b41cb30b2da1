/*
 * Joins a tier's table row with what the server said about that tier, which it takes from the
 * dialog above it. The texts and the progress go into the data, the position relative to the
 * player becomes a state, and the friends fill a nested tray. The cell works only inside a
 * ModalTournamentTiers.
 */
#include "progression/tournaments/ChickletTournamentTier.h"

#include "core/values/Formatting.h"
#include "data/tables/LocalizationLoader.h"
#include "engine/object/Register.h"
#include "engine/value/Convert.h"
#include "progression/tournaments/ModalTournamentTiers.h"
#include "ui/lists/MonoTray.h"

using namespace engine;

REGISTER(ChickletTournamentTier, MonoChicklet) {
    field("_trayFriends", &ChickletTournamentTier::_trayFriends).required();
    state<StateProgress>("StateProgress");
    state<StateHere>("StateHere");
    state<StateDone>("StateDone");
}

TieInDataSource ChickletTournamentTier::process(TieInDataSource tier) {
    const auto screen = object().componentAbove<ModalTournamentTiers>();
    const int id = tier.getInt("id");
    const bool isCurrent = id == screen->currentTierId();
    // The table holds a fraction: 0.25 becomes 25 in the text.
    const int percent = convert::toInt32(tier.getFloat("cohort_max") * 100);
    tier.set("currentTier", isCurrent);
    tier.set("subTitle", LocalizationLoader::GetLocalized("Source.COHORT_MAX", {percent}));

    const auto record = screen->tierInfo(id);
    tier.set("progress", record ? screen->standing().progressTowards(*record) : 0.f);
    // Without a record there is no score to compare with, so the cell stops here, with a progress
    // of 0.
    if (!record)
        return tier;
    const std::int64_t missing = record->enterScore - screen->score();
    tier.set("pointsNeeded", LocalizationLoader::GetLocalized("Source.POINTS_NEEDED", {Helpers::Grouped(missing)}));
    // With an entry score of 5000, a player at 4200 lacks 800 and sees progress. At 5000 nothing
    // is missing, and the tier is either the player's own or passed.
    if (missing > 0)
        toState<StateProgress>();
    else if (isCurrent)
        toState<StateHere>();
    else
        toState<StateDone>();
    showFriends(record->friends);
    return tier;
}

void ChickletTournamentTier::showFriends(const std::vector<std::string> &ids) {
    // Emptied first, so that processing the cell again doesn't double the faces.
    _trayFriends->clear();
    for (const std::string &id : ids)
        _trayFriends->addDefaultChicklet(ValueMap{{"userid", id}});
}
