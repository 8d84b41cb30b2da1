#pragma once

#include "progression/tournaments/TierStanding.h"
#include "ui/modals/StackableModal.h"

class MonoTray;

// All tiers of the daily tournament with their prizes, how far the player is from each, and the friends who are in
// them. The tournament's screen pushes it.
class ModalTournamentTiers : public StackableModal {
    REGISTERED;

public:
    static engine::Ref<ModalTournamentTiers> Make();

    // For its cells.
    const TierStanding &standing() const { return _tierInfo; }
    std::int64_t score() const { return _tierInfo.score(); }
    int currentTierId() const { return _tierInfo.current() ? _tierInfo.current()->id : -1; }
    std::optional<TierStanding::Tier> tierInfo(int tierTypeId) const { return _tierInfo.find(tierTypeId); }

    void stackClose() override;

private:
    struct StateLoading;
    struct StateLoaded;

    engine::Ref<MonoTray> _grid; // with a `ListLoader` beside it
    TierStanding _tierInfo;
    bool _closing = false;
};
