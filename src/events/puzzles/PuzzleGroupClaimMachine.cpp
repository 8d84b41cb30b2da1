/*
 * Runs the claim of a page's reward through three states: claimable, claiming and claimed. `init`
 * sets the state from the player's rows, both when a page is shown and after a claim, so the
 * outcome is read from the data and not from the answer. The machine is used again for other
 * pages, and so a claim carries its own page along.
 */
#include "events/puzzles/PuzzleGroupClaimMachine.h"

#include "data/markup/MarrowenMLNode.h"
#include "data/tables/LocalizationLoader.h"
#include "data/tables/TypeSelect.h"
#include "engine/object/Register.h"
#include "engine/ui/Button.h"
#include "events/puzzles/Puzzle.h"
#include "server/commands/catalogue/EventCommands.h"
#include "ui/dialogs/Asking.h"
#include "ui/dialogs/ModalMessage.h"
#include "ui/text/Localization.h"

using namespace engine;

REGISTER(PuzzleGroupClaimMachine, MonoStateMachine) {
    field("_claimButton", &PuzzleGroupClaimMachine::_claimButton).required();
    method("tapClaim", &PuzzleGroupClaimMachine::tapClaim);
    state<StateClaimable>("StateClaimable");
    state<StateClaiming>("StateClaiming");
    state<StateClaimed>("StateClaimed");
}

void PuzzleGroupClaimMachine::init(int groupId) {
    _groupId = groupId;
    _claimButton->setInteractable(PuzzlePage::isComplete(groupId));
    if (PuzzlePage::claimed(groupId) != 0)
        toState<StateClaimed>();
    else
        toState<StateClaimable>();
}

void PuzzleGroupClaimMachine::tapClaim() {
    // This also turns away further taps while a claim is under way.
    if (!isIn<StateClaimable>())
        return;
    toState<StateClaiming>();
    // By the time of the answer the book may be closed, or open at another page.
    const auto page = TypeSelect::Select("collection_groups", _groupId);
    // Holds the page itself, as `_groupId` may have changed by the time this runs.
    const auto refresh = [machine = Ref(this), page](const auto &) {
        if (machine)
            machine->afterClaimed(page->id());
    };
    Asking::once("puzzle page " + std::to_string(page->id()), Asking::orMessage(refresh),
                 [page](const Asking::Answer &answered) {
                     Server::CollectionGroupClaim(page->id(), [=](const ServerRequest::Ref &request) {
                         // The message needs only the page, so it appears even if the book has
                         // been closed.
                         if (request->succeeded())
                             ModalMessage::Make(LocalizationLoader::GetLocalized(Localization::YOU_GOT_2),
                                                page->getMML("payout"), true);
                         answered(request);
                     });
                 });
}

void PuzzleGroupClaimMachine::afterClaimed(int groupId) {
    // If page 3 was claimed and the book now shows page 5, the answer is dropped; `init` has
    // already set the state for page 5.
    if (groupId == _groupId)
        init(groupId);
}
