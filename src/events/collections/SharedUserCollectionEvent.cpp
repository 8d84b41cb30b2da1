/*
 * Shows the player's progress in one collection and handles its turn-in. showEvent fills the grid
 * and chooses between the completed view and the button; a tap sends the turn-in to the server,
 * and success leads into the celebration. The flag _celebrating marks a payout that is paid but
 * not yet presented, so that either the celebration or close presents it.
 */
#include "events/collections/SharedUserCollectionEvent.h"

#include "core/contexts/Game.h"
#include "core/creation/Content.h"
#include "data/markup/MarrowenMLNode.h"
#include "data/player/User.h"
#include "data/tables/TypeRow.h"
#include "engine/draw/CanvasGroup.h"
#include "engine/draw/ParticleSystem.h"
#include "engine/object/Register.h"
#include "engine/ui/Button.h"
#include "events/collections/ChickletCollectionItem.h"
#include "postgame/payouts/ModalItemReceived.h"
#include "server/commands/catalogue/EventCommands.h"
#include "ui/binding/TieInDispatcher.h"
#include "ui/dialogs/Asking.h"
#include "ui/lists/MonoTray.h"
#include "ui/text/Teletype.h"

using namespace engine;
using Self = SharedUserCollectionEvent;

REGISTER(SharedUserCollectionEvent, EventPanel) {
    field("_particles", &Self::_particles).required();
    field("_burst_light", &Self::_burst_light).required();
    field("_rewardsArea", &Self::_rewardsArea).required();
    field("_completedBurst", &Self::_completedBurst).required();
    field("_completedArea", &Self::_completedArea).required();
    field("_collectionItem", &Self::_collectionItem).required();
    field("_buttonPreGame", &Self::_buttonPreGame).required();
    field("_buttonTurnIn", &Self::_buttonTurnIn).required();
    field("_collectionPiecesGrid", &Self::_collectionPiecesGrid).required();
    field("_collectionArea", &Self::_collectionArea).required();
    field("_buttonsArea", &Self::_buttonsArea).required();
    field("_giantSparkle", &Self::_giantSparkle).required();
    field("_completedAreaAnimations", &Self::_completedAreaAnimations).required();
    field("_completedLabel", &Self::_completedLabel).required();
    field("_rewardsDrawn", &Self::_rewardsDrawn).required();
    field("_collectionItemAnimPiece", &Self::_collectionItemAnimPiece).required();
    field("_sparkles", &Self::_sparkles).required();
    method("tapTurnIn", &Self::tapTurnIn);
}

void Self::showEvent() {
    _collection = {.id = _eve->subType(), .eventId = _eve->id()};
    // Withdraws the turn-in button when the event ends while the panel is open.
    eventEndAction([this] { offerTurnIn(false); });
    for (const auto &item : _collection.items())
        _collectionPiecesGrid->addDefaultChicklet(ChickletCollectionItem::DataOf(*item, _collection.amountOf(item)));

    // Both conditions must hold. At the limit without a turn-in in this run, the panel still shows
    // the grid and the usual buttons.
    if (_collection.isAtLimit() && _collection.wasTurnedInThisRun()) {
        showCompleted();
        _rewardsArea->setAlpha(0.4f);
    } else {
        offerTurnIn(_collection.hasAllItems());
    }

    const auto type = _collection.type();
    if (!type)
        return;
    Helpers::SetContent(_collectionItem, type->getString("sprite"));
    Helpers::SetContent(_collectionItemAnimPiece, type->getString("sprite"));
    // The same payout goes out under two names, one for the resting rewards and one for those that
    // the celebration animates.
    TieInDataSource payout = ValueMap();
    payout.set("reward", type->getMML("payout"));
    payout.set("rewardsAnimated", type->getMML("payout"));
    object().component<TieInDispatcher>()->dispatch(payout);
}

// What is complete at the event's end is paid by letter.
void Self::offerTurnIn(bool offered) {
    // Whatever the caller asks for, an event that is not running offers no turn-in, and the
    // pregame button takes its place.
    offered &= _eve->running();
    _buttonTurnIn->object().setActive(offered);
    _buttonPreGame->setActive(!offered);
}

void Self::showCompleted() {
    _collectionArea->setActive(false);
    _completedBurst->setActive(true);
    _completedArea->setActive(true);
    offerTurnIn(false);
}

void Self::tapTurnIn() {
    // Keeps a second tap from sending another request while this one is open. A failure enables
    // the button again at once, a success not before stepSix.
    _buttonTurnIn->setInteractable(false);
    const auto answered = Asking::successOrMessage(
        *this, [this](const auto &) { animateCollection(); },
        [this](const auto &) { _buttonTurnIn->setInteractable(true); }, "Source.TURN_IN_FAILED");
    // The collection is copied into the callback, because the payout must still be found when the
    // panel no longer exists.
    ServerBase::CollectionComplete(
        _collection.id, [answered, panel = Ref(this), collection = _collection](const ServerRequest::Ref &request) {
            answered(request);
            if (!panel && request->succeeded()) // the dialog has gone meanwhile
                PresentPayout(collection);
        });
}

void Self::PresentPayout(const Collection &collection) {
    if (const auto type = collection.type())
        ModalItemReceived::Make(type->getMML("payout", 1, Game::Me()));
}

void Self::close() {
    EventPanel::close();
    // The exchange clears the flag before presenting, so a repeated close presents nothing more.
    // After stepFive the flag is already false.
    if (std::exchange(_celebrating, false))
        PresentPayout(_collection);
}
