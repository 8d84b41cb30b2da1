/*
 * Shows a trophy row unchanged and, on a tap, a message with the club, the trophy and the amount
 * won. The sprite is remembered in process for that message.
 */
#include "clubs/joining/ChickletClubCardTiers.h"

#include "data/rows/MarrowenObject.h"
#include "data/rows/MarrowenRow.h"
#include "data/rows/MarrowenRowSet.h"
#include "data/tables/LocalizationLoader.h"
#include "engine/object/Register.h"
#include "ui/dialogs/ModalMessage.h"

using namespace engine;

REGISTER(ChickletClubCardTiers, MonoChicklet) {
    method("tapMe", &ChickletClubCardTiers::tapMe);
}

TieInDataSource ChickletClubCardTiers::process(TieInDataSource trophy) {
    _sprite = trophy.getString("sprite");
    return trophy;
}

void ChickletClubCardTiers::tapMe() {
    const auto trophy = lastDataSource()->marrowenRow();
    // The trophy's row doesn't supply the club's name; it comes from the object that owns the row
    // set.
    const Value club = trophy->rowSet().marrowenObject().val("name");
    ModalMessage::Make(
        LocalizationLoader::GetLocalized("Source.HAS_WON", {club, trophy->getString("name"), trophy->getInt("amount")}),
        nullptr, true, {}, _sprite);
}
