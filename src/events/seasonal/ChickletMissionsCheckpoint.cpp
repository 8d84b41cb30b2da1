/*
 * Marks one mission on a progress bar as claimed or unclaimed, by comparing its number with the
 * count collected so far.
 */
#include "events/seasonal/ChickletMissionsCheckpoint.h"

#include "engine/draw/Image.h"
#include "engine/object/Register.h"
#include "events/seasonal/SeasonProgress.h"

REGISTER(ChickletMissionsCheckpoint, MonoChicklet) {
    field("_claimedSprites", &ChickletMissionsCheckpoint::_claimedSprites);
    field("_unclaimedSprites", &ChickletMissionsCheckpoint::_unclaimedSprites);
    field("_claimedImage", &ChickletMissionsCheckpoint::_claimedImage).required();
    field("_unclaimedImage", &ChickletMissionsCheckpoint::_unclaimedImage).required();
    state<StateClaimed>("StateClaimed");
    state<StateUnclaimed>("StateUnclaimed");
}

TieInDataSource ChickletMissionsCheckpoint::process(TieInDataSource dataSource) {
    _spriteId = dataSource.getInt("spriteId");
    _missionNumber = dataSource.getInt("missionNumber");
    // Both pictures are set whatever the state, so a later `detectState` can switch between them
    // without the data. `at` throws for a stage beyond the list.
    _claimedImage->setSprite(_claimedSprites.at(std::size_t(_spriteId)));
    _unclaimedImage->setSprite(_unclaimedSprites.at(std::size_t(_spriteId)));
    detectState();
    return dataSource;
}

// With 3 collected, missions 1 to 3 are claimed and 4 is not.
void ChickletMissionsCheckpoint::detectState() {
    if (SeasonProgress::Collected() < _missionNumber)
        toState<StateUnclaimed>();
    else
        toState<StateClaimed>();
}
