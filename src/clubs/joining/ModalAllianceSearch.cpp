/*
 * Runs the club search and shows its results in a loading list. Make starts the first search and
 * tapSearch the later ones; both go through search, whose answer ends in onResults. Chicklets in
 * the list call joiningClub to block the screen during a join.
 */
#include "clubs/joining/ModalAllianceSearch.h"

#include "clubs/joining/ModalAllianceCreate.h"
#include "engine/object/Register.h"
#include "engine/text/InputField.h"
#include "server/commands/catalogue/ClubCommands.h"
#include "ui/lists/ListLoader.h"
#include "ui/lists/MonoTray.h"
#include "ui/modals/ModalStack.h"

using namespace engine;

REGISTER(ModalAllianceSearch, StackableModal) {
    field("_tray", &ModalAllianceSearch::_tray).required();
    field("_input", &ModalAllianceSearch::_input).required();
    method("Make", &ModalAllianceSearch::Make);
    method("tapSearch", &ModalAllianceSearch::tapSearch);
    method("tapCreate", &ModalAllianceSearch::tapCreate);
}

Ref<StackableModal> ModalAllianceSearch::Make() {
    const auto screen = open<ModalAllianceSearch>("modal/modalAllianceSearch");
    if (screen)
        screen->search("");
    return screen;
}

void ModalAllianceSearch::tapSearch() {
    _input->release();
    search(_input->text());
}

void ModalAllianceSearch::search(const std::string &query) {
    // The query is copied, so the request doesn't depend on the caller's string.
    _tray->load([this, query] {
        ServerBase::AllianceSearch(query,
                                   {this, [this](const ServerRequest::Ref &request) { onResults(request->parsed()); }});
    });
}

void ModalAllianceSearch::onResults(const Value &answer) {
    // An empty list is still a result; only an answer without a list counts as failed.
    if (answer["results"].isList())
        _tray->loaded().fillWith(answer["results"].list());
    else
        _tray->failed();
}

void ModalAllianceSearch::tapCreate() {
    ModalStack::Current()->replace(ModalAllianceCreate::Make());
}

void ModalAllianceSearch::joiningClub(bool joining) {
    // A new pause begins before the old one ends, so repeated calls leave no gap. Ending without a
    // pause does nothing.
    if (const auto endPause = std::exchange(_endPause, joining ? interactabilityPause() : nullptr))
        endPause();
}
