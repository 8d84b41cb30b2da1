/*
 * Shows how often a trophy was earned and explains it in a message on a tap. `process` changes
 * only the data to be shown; `tapMe` goes back to the row behind the last data source for the
 * plain number, and to that row's set for its owner.
 */
#include "social/profile/ChickletPlayerCardAward.h"

#include "core/contexts/Game.h"
#include "core/values/Formatting.h"
#include "data/player/User.h"
#include "engine/object/Register.h"
#include "engine/text/Translations.h"
#include "ui/binding/TieInDataSource.h"
#include "ui/dialogs/ModalMessage.h"

using namespace engine;

REGISTER(ChickletPlayerCardAward, MonoChicklet) {
    method("tapMe", &ChickletPlayerCardAward::tapMe);
}

TieInDataSource ChickletPlayerCardAward::process(TieInDataSource trophy) {
    // An amount of 3 is shown as "x3".
    trophy.set("amount", "x" + Helpers::Grouped(trophy.marrowenRow()->getInt("amount")));
    return trophy;
}

void ChickletPlayerCardAward::tapMe() {
    const TieInDataSource trophy = *lastDataSource();
    // The cast to a reference throws if the rows belong to anything but a `User`.
    const auto &owner = dynamic_cast<const User &>(trophy.marrowenRow()->rowSet().marrowenObject());
    const std::string times = Helpers::Grouped(trophy.marrowenRow()->getInt("amount"));
    const std::string earned = owner.id() == Game::Me()->id()
                                   ? Translations::words("Source.EARNED_THIS_TROPHY_SELF", {times})
                                   : Translations::words("Source.EARNED_THIS_TROPHY", {owner.name(), times});
    ModalMessage::Make(earned + "\n\n" + trophy.getString("description"), nullptr, false, {},
                       trophy.getString("sprite"));
}
