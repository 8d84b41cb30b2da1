/*
 * Opens the dialog and ties it to its watch button: a payout that the button announces replaces
 * the dialog with `ModalItemReceived`, and `tapVisitStore` replaces it with the shop. Either way
 * the successor is made first, and this dialog closes itself last.
 */
#include "platform/ads/ModalAdPlacement.h"

#include "engine/object/Register.h"
#include "engine/text/Text.h"
#include "engine/ui/Button.h"
#include "platform/ads/AdWatchButton.h"
#include "platform/analytics/AnalyticsWrapper.h"
#include "postgame/payouts/ModalItemReceived.h"
#include "ui/bars/ScreensByName.h"
#include "ui/modals/ModalStack.h"

using namespace engine;

REGISTER(ModalAdPlacement, MonoModal) {
    field("buttonVisitStore", &ModalAdPlacement::buttonVisitStore);
    field("text", &ModalAdPlacement::text);
    field("_watchButton", &ModalAdPlacement::_watchButton).required();
    method("Make", &ModalAdPlacement::Make);
    method("tapVisitStore", &ModalAdPlacement::tapVisitStore);
    method("tapCancel", &ModalAdPlacement::tapCancel);
}

Ref<ModalAdPlacement> ModalAdPlacement::Make() {
    const auto modal = open<ModalAdPlacement>("modal/modalAdPlacement");
    // When the dialog or its button is missing nothing is wired, and the caller gets whatever
    // `open` returned. The result can therefore be null.
    if (modal && modal->_watchButton)
        modal->listen(modal->_watchButton->onMLPayout,
                      [modal](const auto &payout, const auto &release) { modal->afterPayout(payout, release); });
    return modal;
}

void ModalAdPlacement::tapVisitStore() {
    AnalyticsWrapper::StoreOpened(AnalyticsWrapper::StoreType::Premium, "club_cards", "shop");
    constexpr int noCategory = -1;
    ModalStack::Show(makeScreen("ModalShop", {noCategory}));
    close();
}

void ModalAdPlacement::afterPayout(const std::shared_ptr<MarrowenML> &payout, const std::function<void()> &release) {
    const auto presentation = ModalItemReceived::Make(payout, false);
    if (release)
        presentation->then(nobody, release);
    close();
}
