/*
 * Turns the reasons for a failed purchase into a message box. `fail` puts a general heading above
 * the explanation, `explain` shows the explanation alone, and both call `onNotBought` before the
 * box is made.
 */
#include "shop/purchases/ExplainedPurchase.h"

#include "data/tables/LocalizationLoader.h"
#include "ui/dialogs/ModalMessage.h"

void ExplainedPurchase::onTransactionFailed(const std::string &reason) {
    if (reason == PublishingIAP::UserCancelled)
        explain("Source.PURCHASE_CANCELLED");
    else if (reason == PublishingIAP::OfferHasChanged)
        explain("Source.PRICE_HAS_CHANGED");
    else
        fail("Source.NOTHING_CHARGED");
}

void ExplainedPurchase::fail(std::string_view key) {
    onNotBought();
    ModalMessage::Make(LocalizationLoader::GetLocalized("Source.TRANSACTION_FAILED") + "\n" +
                       LocalizationLoader::GetLocalized(key));
}

void ExplainedPurchase::explain(std::string_view key) {
    onNotBought();
    ModalMessage::Make(LocalizationLoader::GetLocalized(key));
}
