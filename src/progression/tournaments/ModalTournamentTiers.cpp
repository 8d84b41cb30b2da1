/*
 * Lists the solo tiers from the game's own table and marks the player's place with what the server
 * answers. Opening the screen starts the loader, which leads to the request; a usable answer is
 * stored as the standing and only then is the list built. The cells and the scrolling read that
 * standing from the screen.
 */
#include "progression/tournaments/ModalTournamentTiers.h"

#include "contract/EventType.h"
#include "core/states/WhileIn.h"
#include "data/tables/TypeSelect.h"
#include "engine/object/Register.h"
#include "server/commands/catalogue/EventCommands.h"
#include "ui/animation/PolishingTransition.h"
#include "ui/lists/ListLoader.h"
#include "ui/lists/MonoTray.h"

using namespace engine;

static constexpr int soloGroup = 1; // of "tiered_rewards"

struct ModalTournamentTiers::StateLoaded : ParentState<ModalTournamentTiers> {
    void enter(const ValueMap &) override {
        MonoTray &list = _m->_grid->object().component<ListLoader>()->loaded();
        const auto tiers = TypeSelect::Select("tiered_rewards")->where("group_id", "=", soloGroup);
        for (const auto &tier : tiers->where("category", "=", "Solo")->rows()) {
            const auto cell = list.addDefaultChicklet(tier, tier);
            // Without a current tier the id is -1, which matches no ordinary row, and the list
            // isn't scrolled.
            if (tier->id() == _m->currentTierId())
                list.scrollToChicklet(cell);
        }
    }
};

struct ModalTournamentTiers::StateLoading : ParentState<ModalTournamentTiers> {
    void enter(const ValueMap &) override {
        ServerBase::EventTierInfoByType(
            EventType::SoloTournament, true,
            whileIn(*this, [this](const ServerRequest::Ref &request) { got(request->parsed()["result"]); }));
    }
    void got(const Value &result) {
        // Without a map there is no standing to show, so the loader is told of the failure and the
        // loaded state is never entered.
        if (!result.isMap())
            return _m->_grid->object().component<ListLoader>()->failed();
        // Must be set before the change of state, since the loaded state reads the current tier on
        // entering.
        _m->_tierInfo = TierStanding(result, TierStanding::Pick::ByCategory);
        toState<StateLoaded>();
    }
};

REGISTER(ModalTournamentTiers, StackableModal) {
    field("_grid", &ModalTournamentTiers::_grid).required();
    state<StateLoading>("StateLoading");
    state<StateLoaded>("StateLoaded");
}

Ref<ModalTournamentTiers> ModalTournamentTiers::Make() {
    const auto screen = open<ModalTournamentTiers>("modal/modalTournamentTiers");
    if (screen)
        screen->_grid->object().component<ListLoader>()->load([screen] { screen->toState<StateLoading>(); });
    return screen;
}

void ModalTournamentTiers::stackClose() {
    // The flag is set by the first call, so further calls during the exit animation neither
    // restart it nor close the screen twice.
    if (std::exchange(_closing, true))
        return;
    if (const auto transition = object().componentBelow<PolishingTransition>())
        transition->playExit([this] { close(); });
    else
        close();
}
