/*
 * Sends a typed code to the server and turns the answer into a message, with the payout if there
 * is one. `tapSubmit` goes through `ApplyCode`, which also serves callers without a dialog;
 * `AfterApply` shows the message and passes the request back only when that has closed. Until then
 * the dialog stays busy and paused behind it.
 */
#include "platform/settings/ModalBonusCode.h"

#include "data/markup/MarrowenMLNode.h"
#include "data/tables/LocalizationLoader.h"
#include "engine/object/Register.h"
#include "engine/text/InputField.h"
#include "postgame/payouts/PayoutHold.h"
#include "server/commands/catalogue/ShopCommands.h"
#include "ui/dialogs/ModalMessage.h"
#include "ui/text/Localization.h"

using namespace engine;

namespace {

Localization::FixedText wordsFor(const Value &code) {
    if (code.isNone()) // somebody else's web page came instead of an answer
        return Localization::SOMETHING_WENT_WRONG;
    switch (code.integer()) {
    case AnswerCode::Done:
        return Localization::CODE_ACCEPTED;
    case AnswerCode::BonusCodeExpired:
    case AnswerCode::BonusCodeUsedUp:
        return Localization::BONUS_CODE_HAS_EXPIRED;
    case AnswerCode::BonusCodeClaimed:
        return Localization::ALREADY_CLAIMED_CODE;
    }
    // Any other number counts as an invalid code.
    return Localization::INVALID_BONUS_CODE;
}

} // namespace

REGISTER(ModalBonusCode, MonoModal) {
    field("_input", &ModalBonusCode::_input).required();
    method("tapSubmit", &ModalBonusCode::tapSubmit);
}

Ref<ModalBonusCode> ModalBonusCode::Make() {
    const auto modal = open<ModalBonusCode>("modal/modalBonusCode");
    modal->_input->focus();
    return modal;
}

void ModalBonusCode::ApplyCode(std::string_view code, ServerRequest::Callback callback) {
    // The hold is made before the request leaves and travels in the handler, so it spans the wait
    // as well as the message.
    ServerBase::BonusCode(code, [hold = PayoutHold(), callback = std::move(callback)](const auto &request) {
        hold.until(*AfterApply(request, callback));
    });
}

Ref<MonoModal> ModalBonusCode::AfterApply(const ServerRequest::Ref &request, ServerRequest::Callback callback) {
    const Value &answer = request->parsed();
    // A refused request shows no payout, even if the answer carries one.
    const std::string tokens = request->succeeded() ? answer["payout"].text() : "";
    const auto message = ModalMessage::Make(LocalizationLoader::GetLocalized(wordsFor(answer["code"])),
                                            tokens.empty() ? nullptr : MarrowenML::Make(Value(tokens)), true);
    if (callback)
        message->then(nobody, [request, callback = std::move(callback)] { callback(request); });
    return message;
}

void ModalBonusCode::tapSubmit() {
    if (_busy)
        return;
    _input->release();
    if (_input->text().empty()) {
        ModalMessage::Make(LocalizationLoader::GetLocalized(Localization::ENTER_A_CODE));
        return;
    }
    // Set before sending, so that a second tap or the return key can't send the code twice.
    _busy = true;
    interactabilityPause();
    // The dialog may be gone when the message closes, hence the test of `self`.
    ApplyCode(_input->text(), [self = Ref(this)](const ServerRequest::Ref &request) {
        if (self)
            self->afterApply(request);
    });
}

void ModalBonusCode::afterApply(const ServerRequest::Ref &request) {
    _busy = false;
    interactabilityResume();
    if (request->succeeded())
        close();
}
