#include "platform/settings/ModalSupport.h"

#include "contract/Profiles.h"
#include "core/config/SettingId.h"
#include "core/config/Settings.h"
#include "core/contexts/Game.h"
#include "core/device/DeviceActions.h"
#include "core/values/Conversion.h"
#include "core/values/Formatting.h"
#include "data/player/User.h"
#include "data/tables/LocalizationLoader.h"
#include "data/tables/TypeSelect.h"
#include "engine/object/Register.h"
#include "engine/text/InputField.h"
#include "engine/ui/DropDown.h"
#include "engine/ui/ScrollView.h"
#include "engine/value/Unicode.h"
#include "platform/signin/PublishingEngine.h"
#include "server/commands/catalogue/SocialCommands.h"
#include "server/commands/catalogue/SupportCommands.h"
#include "ui/dialogs/Asking.h"
#include "ui/dialogs/ModalMessage.h"
#include "ui/text/Localization.h"

using namespace engine;

namespace {

constexpr int nobodyReported = -1;

auto personalRow() {
    const auto me = Game::Me();
    return me ? me->personal() : nullptr;
}

// With a fixed text, since the tables may not be there yet.
void tell(const Localization::FixedText &text, const std::vector<Value> &values = {}) {
    ModalMessage::Make(LocalizationLoader::GetLocalized(text, values));
}

} // namespace

REGISTER(ModalSupport, StackableModal) {
    field("_email", &ModalSupport::_email).required();
    field("_subject", &ModalSupport::_subject).required();
    field("_issue", &ModalSupport::_issue).required();
    field("_message", &ModalSupport::_message).required();
    field("_messageScroll", &ModalSupport::_messageScroll).required();
    field("_charactersRemaining", &ModalSupport::_charactersRemaining).required();
    field("_closeButton", &ModalSupport::_closeButton).required();
    field("_issueId", &ModalSupport::_issueId);
    field("_minSubjectLength", &ModalSupport::_minSubjectLength);
    field("_minMessageLength", &ModalSupport::_minMessageLength);
    method("Make", &ModalSupport::Make);
    method("tapIssueDropdown", &ModalSupport::tapIssueDropdown);
    method("messageEdited", &ModalSupport::messageEdited);
    method("tapSend", &ModalSupport::tapSend);
    method("tapFAQ", &ModalSupport::tapFAQ);
    method("tapClose", &ModalSupport::tapClose);
}

Ref<ModalSupport> ModalSupport::Make() {
    const auto modal = create<ModalSupport>("modal/modalSupport", CanvasManager::Layer::Modal);
    modal->fillForm();
    modal->make();
    return modal;
}

void ModalSupport::fillForm() {
    _closeButton->setActive(!Game::Context());
    if (const auto personal = personalRow(); personal && personal->getString("email") != "0")
        _email->setText(personal->getString("email"));
    if (const auto categories = TypeSelect::Select("support_categories")) {
        std::vector<std::string> names;
        for (const auto &category : *categories)
            names.push_back(category->getString("name"));
        _issue->fill(std::move(names));
        _issue->setIndexSilently(_issueId == noIssue ? -1 : _issueId - 1);
    } else {
        _issue->object().setActive(false);
    }
    messageEdited();
}

void ModalSupport::messageEdited() {
    _charactersRemaining->setText(Helpers::Grouped(unicode::length(_message->text())) + "/" +
                                  Helpers::Grouped(_message->characterLimit()));
    if (_message->caret() == _message->length())
        _messageScroll->setPosition({0, 0}); // its bottom
}

void ModalSupport::tapSend() {
    if (_buttonLock)
        return;
    if (_issueId == noIssue)
        return tell(Localization::SELECT_ISSUE_TYPE);
    if (!Helpers::isEmailValid(_email->text()))
        return tell(Localization::ENTER_VALID_EMAIL);
    if (const auto personal = personalRow();
        personal && personal->getInt("contact_info_method") != ProfileMethod::ByPlayer)
        ServerBase::SetContactInfo(_email->text(), "", "", ProfileMethod::ByPlayer, nullptr);
    if (int(_subject->length()) < _minSubjectLength || int(_message->length()) < _minMessageLength)
        return tell(Localization::SUBJECT_LENGTH, {_minSubjectLength, _minMessageLength});
    sendTicket();
}

// After a refusal the form stays as it was filled. A player who has gone back meanwhile is told all the same.
void ModalSupport::sendTicket() {
    _buttonLock = true;
    const auto session = PublishingEngine::CurrentSession();
    const std::string message = _message->text() + "\n\n" + (session ? session->supportInfo() : "");
    const auto answered = [self = Ref(this), resume = interactabilityPause()](const auto &request) {
        resume();
        if (self)
            self->_buttonLock = false;
        if (!request->succeeded())
            return;
        if (self)
            self->leave();
        tell(Localization::GET_BACK_SOON);
    };
    ServerBase::SupportTicketCreate(std::to_string(_issueId), _subject->text(), message, _email->text(), nobodyReported,
                                    Asking::orMessage(answered));
}

void ModalSupport::tapFAQ() {
    if (TypeSelect::Exists("settings"))
        Helpers::OpenUrl(Helpers::settingString(SettingId::FaqAddress));
}
