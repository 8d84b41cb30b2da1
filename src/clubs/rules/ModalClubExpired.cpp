/*
 * Lists leftover club items and trades them in with one command. The answer's "paid" is shown in a
 * message, and the dialog closes after that.
 */
#include "clubs/rules/ModalClubExpired.h"

#include "core/contexts/Game.h"
#include "core/values/Conversion.h"
#include "data/markup/MarrowenMLNode.h"
#include "data/player/User.h"
#include "data/rows/MarrowenRow.h"
#include "data/rows/MarrowenRowSet.h"
#include "data/tables/LocalizationLoader.h"
#include "engine/object/Register.h"
#include "events/schedule/EventSync.h"
#include "server/commands/catalogue/ClubCommands.h"
#include "ui/dialogs/Asking.h"
#include "ui/dialogs/ModalMessage.h"
#include "ui/lists/MonoTray.h"

#include <limits>

using namespace engine;

REGISTER(ModalClubExpired, MonoModal) {
    field("_grid", &ModalClubExpired::_grid).required();
    method("tapScrap", &ModalClubExpired::tapScrap);
}

Ref<ModalClubExpired> ModalClubExpired::Make() {
    return open<ModalClubExpired>("modal/modalClubExpired");
}

void ModalClubExpired::onMake() {
    // Items of the running event are left out: if its id is 12, those of 11 are listed and those
    // of 12 aren't. Without an event, the largest int takes its place as the limit.
    const auto week = EventSync::Current(EventType::ClubCollection);
    _grid->fillWith(Game::Me()
                        ->getRowSet("club_collection_items")
                        ->where("amount", ">", 0)
                        ->where("schedule_id", "<", week ? week->schedulerId() : std::numeric_limits<int>::max())
                        ->rows());
}

void ModalClubExpired::tapScrap() {
    // Sets the flag and tests its old value in one step, so a second tap sends nothing. Only a
    // failure clears it; after a success it stays set while the message is open.
    if (std::exchange(_called, true))
        return;
    Server::ClubCollectionScrap(Asking::successOrMessage(
        *this, [this](const ServerRequest::Ref &request) { afterScrap(*request); },
        [this](const ServerRequest::Ref &) { _called = false; }));
}

void ModalClubExpired::afterScrap(const ServerRequest &request) {
    const auto paid = MarrowenML::Make(Helpers::jsonArray(request.parsed(), "paid").list());
    ModalMessage::Make(LocalizationLoader::GetLocalized("Source.ITEMS_SCRAPPED"), paid, true)->then(this, [this] {
        doneMessage();
    });
}
