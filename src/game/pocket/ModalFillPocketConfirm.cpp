/*
 * Works out the largest offer the player can pay for, then shows its price and a matching text.
 * Either button runs the action it was given and closes the question; the purchase itself is up to
 * the fill action.
 */
#include "game/pocket/ModalFillPocketConfirm.h"

#include "data/markup/Expressions.h"
#include "data/markup/MarrowenML.h"
#include "data/tables/LocalizationLoader.h"
#include "engine/object/Register.h"
#include "engine/text/Text.h"
#include "game/pocket/Pockets.h"
#include "postgame/payouts/ChickletMLToken.h"
#include "server/commands/PriceCheck.h"

using namespace engine;

REGISTER(ModalFillPocketConfirm, MonoModal) {
    field("_priceToken", &ModalFillPocketConfirm::_priceToken).required();
    field("_fillText", &ModalFillPocketConfirm::_fillText).required();
    method("tapFill", &ModalFillPocketConfirm::tapFill);
    method("tapCancel", &ModalFillPocketConfirm::tapCancel);
}

Ref<ModalFillPocketConfirm> ModalFillPocketConfirm::Make(Action fillAction, Action cancelAction) {
    const std::vector<int> empty = Pockets::emptyRanks();
    std::vector<int> offered = empty;
    // The ranks come lowest first, so the highest are dropped until the sum is affordable: with 2,
    // 5 and 9 empty and money for two, 9 goes.
    while (!offered.empty() && !PriceCheck::canPay(Pockets::priceOf(offered)))
        offered.pop_back();
    const auto price = Helpers::FirstToken(Pockets::priceOf(offered));
    // No empty pocket, or none affordable, leaves an empty price without a token.
    if (!price) {
        cancelAction();
        return nullptr;
    }

    const auto modal = open<ModalFillPocketConfirm>("modal/modalFillPocketConfirm");
    modal->_fillAction = std::move(fillAction);
    modal->_cancelAction = std::move(cancelAction);
    modal->_priceToken->setToken(price);
    // An untouched list means that every empty pocket is covered.
    modal->_fillText->setText(
        LocalizationLoader::GetLocalized(offered == empty ? "Source.FILL_AND_PLAY" : "Source.FILL_MAX_AND_PLAY"));
    return modal;
}

void ModalFillPocketConfirm::closeWith(Action action) {
    action();
    close();
}
