/*
 * Gives cells and dialogs one common set of fields for a player, so that templates can bind the
 * same names everywhere.
 */
#include "social/profile/PlayerFields.h"

#include "data/player/User.h"

void PlayerFields::fill(TieInDataSource &data, const User &who) {
    data.set("avatar", who.id());
    data.set("level", who.level());
    data.set("cardImage", cardImage(who));
    data.set("name", who.name());
}

std::string PlayerFields::cardImage(const User &who) {
    const auto cardBack = who.cardBack();
    return cardBack ? cardBack->getString("sprite") : "";
}
