/*
 * Loads a club by its id and shows its default row and its members in a small window. Make stores
 * the id and enters StateLoading, which asks the server; the answer leads to StateLoaded, which
 * reads the club from the shared authority rather than from the answer itself.
 */
#include "clubs/joining/ModalAllianceQuickView.h"

#include "clubs/joining/ClubCrest.h"
#include "clubs/membership/Alliance.h"
#include "core/states/WhileIn.h"
#include "core/values/Conversion.h"
#include "data/rows/MarrowenAuthorityServer.h"
#include "data/rows/MarrowenRowSet.h"
#include "engine/object/Register.h"
#include "server/commands/catalogue/ClubCommands.h"
#include "ui/lists/MonoTray.h"

using namespace engine;

struct ModalAllianceQuickView::StateLoaded : ParentState<ModalAllianceQuickView> {
    void enter(const ValueMap &) override {
        const auto club = MarrowenAuthorityServer::Singleton().get<Alliance>(_m->_allianceId);
        // Without a row there is nothing to bind, so the window stays unfilled.
        if (!club || !club->defaultRow())
            return;
        TieInDataSource shown(club->defaultRow());
        shown.set("crest", crestOfClub(Helpers::ToInt32(_m->_allianceId)));
        _m->processAndDispatch(shown);
        _m->_grid->fillWith(club->getRowSet("members")->rows());
    }
};

struct ModalAllianceQuickView::StateLoading : ParentState<ModalAllianceQuickView> {
    void enter(const ValueMap &) override {
        // The answer isn't checked for success. After a failure StateLoaded still shows the club
        // if its row is already known.
        ServerBase::AllianceQuickView(_m->_allianceId,
                                      whileIn(*this, [this](const ServerRequest::Ref &) { toState<StateLoaded>(); }));
    }
};

REGISTER(ModalAllianceQuickView, MonoModal) {
    field("_grid", &ModalAllianceQuickView::_grid).required();
    state<StateLoading>("StateLoading");
    state<StateLoaded>("StateLoaded");
}

Ref<ModalAllianceQuickView> ModalAllianceQuickView::Make(const std::string &allianceId) {
    const auto view = open<ModalAllianceQuickView>("modal/modalAllianceQuickView");
    if (!view)
        return nullptr;
    // The id has to be there before the state changes, since StateLoading sends it.
    view->_allianceId = allianceId;
    view->toState<StateLoading>();
    return view;
}
