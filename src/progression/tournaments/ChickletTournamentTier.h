#pragma once

#include "ui/binding/IDispatchInterceptor.h"
#include "ui/lists/MonoChicklet.h"

class MonoTray;

// One tier in `ModalTournamentTiers`, from its row of "tiered_rewards": still ahead, the player's own, or passed. A
// tier that the server hasn't named shows none of the three.
class ChickletTournamentTier : public MonoChicklet, public IDispatchInterceptor {
    REGISTERED;

public:
    TieInDataSource process(TieInDataSource tier) override;

private:
    struct StateProgress : MonoState {};
    struct StateHere : MonoState {};
    struct StateDone : MonoState {};

    void showFriends(const std::vector<std::string> &ids);

    engine::Ref<MonoTray> _trayFriends;
};
