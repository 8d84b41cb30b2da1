/*
 * Opens the page of card backs: `Make` selects the active rows, orders them by `sortScore` and
 * hands them to the grid. Closing pauses input first and closes the modal only after the exit
 * animation.
 */
#include "shop/cardbacks/ModalCardBacks.h"

#include "data/tables/TypeSelect.h"
#include "data/tables/TypeTable.h"
#include "engine/object/Register.h"
#include "shop/cardbacks/CardBack.h"
#include "ui/animation/PolishingTransition.h"
#include "ui/input/TapPause.h"
#include "ui/lists/MonoTray.h"

#include <algorithm>

using namespace engine;

REGISTER(ModalCardBacks, StackableModal) {
    field("_grid", &ModalCardBacks::_grid).required();
    method("Make", &ModalCardBacks::Make);
}

// Lower comes first. The order of the tests matters: an earned back gets 1 only if it is neither
// owned nor seen. The rest follow their achievement's number, so 7 gives 107.
static int sortScore(const std::shared_ptr<TypeRow> &type) {
    const CardBack back(type);
    if (back.isInUse())
        return 0;
    if (back.isOwned())
        return 2;
    if (back.isSeen())
        return 4;
    return back.isEarned() ? 1 : 100 + type->getInt("achievement");
}

Ref<ModalCardBacks> ModalCardBacks::Make() {
    const auto modal = open<ModalCardBacks>("modal/modalCardBacks");
    auto backs = TypeSelect::Select("card_backs")->where("active", "=", 1)->rows();
    std::ranges::stable_sort(backs, {}, sortScore);
    modal->_grid->fillWith(backs, true);
    TapPause::On(modal->_grid->cellParent(), TapPause::costly); // a second tap on what has opened it buys nothing
    return modal;
}

void ModalCardBacks::stackClose() {
    interactabilityPause();
    object().componentBelow<PolishingTransition>()->playExit([this] { close(); });
}
