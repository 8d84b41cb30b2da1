#include "platform/settings/ModalTermsAccept.h"

#include "core/config/Settings.h"
#include "core/device/DeviceActions.h"
#include "engine/object/Register.h"
#include "engine/text/Text.h"
#include "engine/ui/Button.h"
#include "platform/notifications/NotificationChoice.h"
#include "server/commands/catalogue/SessionCommands.h"
#include "ui/dialogs/Asking.h"

using namespace engine;

REGISTER(ModalTermsAccept, MonoModal) {
    field("_acceptButton", &ModalTermsAccept::_acceptButton).required();
    field("_linkText", &ModalTermsAccept::_linkText).required();
    method("tapAccept", &ModalTermsAccept::tapAccept);
    method("tapTOS", &ModalTermsAccept::tapTOS);
    method("tapPP", &ModalTermsAccept::tapPP);
}

Ref<ModalTermsAccept> ModalTermsAccept::Make(std::function<void()> acceptCallback) {
    const auto modal = create<ModalTermsAccept>("modal/modalTermsAccept", CanvasManager::Layer::TopMost);
    modal->_callback = std::move(acceptCallback);
    return modal;
}

void ModalTermsAccept::tapAccept() {
    _acceptButton->setInteractable(false);
    ServerBase::TermsAccept{Asking::successOrMessage(
        *this, [this](const auto &) { accepted(); }, [this](const auto &) { _acceptButton->setInteractable(true); })};
}

void ModalTermsAccept::accepted() {
    NotificationChoice::passConsent();
    const Ref self(this);
    if (const auto callback = std::exchange(_callback, nullptr))
        callback();
    if (self)
        close();
}

void ModalTermsAccept::tapTOS() {
    Helpers::OpenUrl(Helpers::settingString("tos_url"));
}

void ModalTermsAccept::tapPP() {
    Helpers::OpenUrl(Helpers::settingString("pp_url"));
}

void ModalTermsAccept::pointerClick(PointerEvent &event) {
    const std::string link = _linkText->linkAt(event.position);
    if (link == "tos")
        tapTOS();
    else if (link == "pp")
        tapPP();
}
