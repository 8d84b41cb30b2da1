/*
 * Fits the panel and its button to whether the player is in a club, may join one, or may not yet.
 * `showEvent` sets the look and `tapClub` asks the same questions again at the tap, so both must
 * keep the same order of cases.
 */
#include "events/collections/SharedClubvsClubEvent.h"

#include "clubs/event/ModalClub.h"
#include "clubs/joining/ModalAllianceSearch.h"
#include "core/contexts/Game.h"
#include "data/player/User.h"
#include "data/tables/LocalizationLoader.h"
#include "data/tables/TypeRow.h"
#include "engine/object/Register.h"
#include "engine/object/Waiting.h"
#include "engine/text/Text.h"
#include "engine/ui/Button.h"
#include "events/panels/ModalEvents.h"
#include "ui/dialogs/ModalMessage.h"
#include "ui/modals/ModalStack.h"

using namespace engine;

REGISTER(SharedClubvsClubEvent, EventPanel) {
    field("_eventTitle", &SharedClubvsClubEvent::_eventTitle).required();
    field("_clubButton", &SharedClubvsClubEvent::_clubButton).required();
    field("_clubsLocked", &SharedClubvsClubEvent::_clubsLocked).required();
    method("tapClub", &SharedClubvsClubEvent::tapClub);
}

void SharedClubvsClubEvent::showEvent() {
    showThemeText(_eventTitle, "event_title");
    if (Game::Me()->alliance())
        return;
    // The text is replaced only where the theme gives the button one.
    if (_themeRow && !_themeRow->getString("button_text").empty())
        _textButton->setText(LocalizationLoader::GetLocalized("Source.JOIN_CLUB"));
    if (mayJoinClub())
        return;
    // A player who may not join gets the advice in place of the description, and the locked object
    // instead of the button.
    _description->setText(clubAdvice());
    _clubsLocked->setActive(true);
    _clubButton->object().setActive(false);
}

void SharedClubvsClubEvent::tapClub() {
    if (Game::Me()->alliance()) {
        // The panel stays open for another 0.2 seconds, in which a second tap would show the club
        // twice.
        _clubButton->setInteractable(false);
        after(0.2f, this, ModalEvents::CloseOpen);
        ModalStack::Show(ModalClub::Make());
    } else if (mayJoinClub()) {
        ModalStack::Show(ModalAllianceSearch::Make());
        ModalEvents::CloseOpen();
    } else {
        ModalMessage::Make(clubAdvice());
    }
}
