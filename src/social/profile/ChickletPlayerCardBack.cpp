/*
 * Opens a message about the achievement that a tapped card back belongs to. The card back's data
 * name the achievement, whose row gives the description, while the owner of the row set decides
 * between the wording for oneself and the one with a name.
 */
#include "social/profile/ChickletPlayerCardBack.h"

#include "core/contexts/Game.h"
#include "data/player/User.h"
#include "data/tables/TypeSelect.h"
#include "engine/object/Register.h"
#include "engine/text/Translations.h"
#include "ui/binding/TieInDataSource.h"
#include "ui/dialogs/ModalMessage.h"

using namespace engine;

REGISTER(ChickletPlayerCardBack, MonoChicklet) {
    method("tapMe", &ChickletPlayerCardBack::tapMe);
}

void ChickletPlayerCardBack::tapMe() {
    const TieInDataSource cardBack = *lastDataSource();
    const auto achievement = TypeSelect::Select("achievements", cardBack.getInt("achievement"));
    // A card back whose achievement has no row doesn't react to a tap.
    if (!achievement)
        return;
    const auto &owner = dynamic_cast<const User &>(cardBack.marrowenRow()->rowSet().marrowenObject());
    const std::string earned = owner.id() == Game::Me()->id()
                                   ? Translations::words("Source.EARNED_CARD_FOR_SELF")
                                   : Translations::words("Source.EARNED_CARD_FOR", {owner.name()});
    ModalMessage::Make(earned + "\n\n" + achievement->getString("description"), nullptr, false, {},
                       cardBack.getString("sprite"));
}
