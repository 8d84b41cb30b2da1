/*
 * Lets the player write one letter and send it. Make opens the screen, and fill prepares it with
 * the length limit, the prefilled text, the recipient and the quoted letter. After that the work
 * is done by updateLength, tapSelect and tapSend, which are registered by name. The recipient and
 * the id of the answered letter stay in fields until tapSend hands them to the server, whose
 * answer closes the screen or makes the button usable again.
 */
#include "social/inbox/ModalMessageCompose.h"

#include "contract/Letters.h"
#include "core/config/Settings.h"
#include "core/contexts/Game.h"
#include "core/creation/PlayerPicture.h"
#include "core/values/Formatting.h"
#include "data/player/User.h"
#include "data/rows/MarrowenAuthorityServer.h"
#include "engine/object/Register.h"
#include "engine/text/InputField.h"
#include "engine/text/Translations.h"
#include "engine/ui/Button.h"
#include "engine/value/Unicode.h"
#include "server/chat/SocketManager.h"
#include "server/commands/catalogue/SessionCommands.h"
#include "server/commands/catalogue/SocialCommands.h"
#include "social/friends/ModalFriends.h"
#include "social/inbox/ChickletMessage.h"
#include "social/profile/PlayerFields.h"
#include "ui/dialogs/Asking.h"
#include "ui/dialogs/ModalMessage.h"
#include "ui/modals/ModalStack.h"

using namespace engine;

static constexpr std::size_t quotedLength = 70;

static void tell(const char *key) {
    ModalMessage::Make(Translations::words(key));
}

REGISTER(ModalMessageCompose, StackableModal) {
    field("_buttonSelect", &ModalMessageCompose::_buttonSelect).required();
    field("_replyText", &ModalMessageCompose::_replyText).required();
    field("_buttonSend", &ModalMessageCompose::_buttonSend).required();
    field("_charCount", &ModalMessageCompose::_charCount).required();
    field("_textInput", &ModalMessageCompose::_textInput).required();
    method("updateLength", &ModalMessageCompose::updateLength);
    method("tapSelect", &ModalMessageCompose::tapSelect);
    method("tapSend", &ModalMessageCompose::tapSend);
}

Ref<ModalMessageCompose> ModalMessageCompose::Make(const std::string &prefillRecipient, const std::string &prefillBody,
                                                   std::optional<int> replyTo) {
    const auto composer = open<ModalMessageCompose>("modal/modalMessageCompose");
    // When the screen can't be opened, the caller gets an empty Ref and has to test it.
    if (composer)
        composer->fill(prefillRecipient, prefillBody, replyTo);
    return composer;
}

void ModalMessageCompose::fill(const std::string &prefillRecipient, const std::string &prefillBody,
                               std::optional<int> replyTo) {
    _maxLength = Helpers::settingInt("message_p2p_max_length", longestLetter);
    _textInput->setCharacterLimit(_maxLength);
    _textInput->setTextSilently(prefillBody);
    updateLength();
    // This has to follow updateLength, which switches the button on. A prefilled letter therefore
    // can't be sent before updateLength has run once more.
    _buttonSend->setInteractable(false);
    _buttonSelect->object().setActive(prefillRecipient.empty());
    if (!prefillRecipient.empty())
        setRecipient(prefillRecipient);
    quote(replyTo);
}

void ModalMessageCompose::quote(std::optional<int> replyTo) {
    const auto letter = replyTo ? (*Game::Me())["messages"]->get({*replyTo}) : nullptr;
    _replyText->object().setActive(letter != nullptr);
    if (!letter)
        return;
    // Kept only when the letter was found. An id that isn't among the rows is dropped, and tapSend
    // then treats the text as a fresh letter.
    _replyTo = replyTo;
    const std::string body = ChickletMessage::RenderMessageBody(*letter);
    const std::string beginning(unicode::cut(body, quotedLength));
    // A body that the cut leaves whole is quoted as it is. A longer one is cut to quotedLength,
    // differs from the body and gets the dots.
    _replyText->setText(Translations::words("Source.MESSAGE_RE", {beginning == body ? body : beginning + "..."}));
}

void ModalMessageCompose::setRecipient(const std::string &userId) {
    _recipient = MarrowenAuthorityServer::Singleton().get<User>(userId);
    // The recipient is set before his row is known, so the letter can be sent while the fetch
    // still runs. The callback reads the field anew: if another player was chosen meanwhile, it is
    // that one who gets shown, and without a row the display stays as it was.
    if (_recipient->defaultRow())
        return showRecipient();
    ServerBase::FetchObject(userId, "user", {this, [this](const auto &) {
                                                 if (_recipient->defaultRow())
                                                     showRecipient();
                                             }});
}

void ModalMessageCompose::showRecipient() {
    TieInDataSource data(ValueMap{{"image", Helpers::imageURL(_recipient)}, {"hasRecipient", true}});
    PlayerFields::fill(data, *_recipient);
    processAndDispatch(data);
}

void ModalMessageCompose::updateLength() {
    _charCount->setText(Helpers::Grouped(unicode::length(_textInput->text())) + "/" + Helpers::Grouped(_maxLength));
    // This happens for an empty text too; tapSend tests for that and tells the player.
    _buttonSend->setInteractable(true);
}

void ModalMessageCompose::tapSelect() {
    // The list of friends is popped whatever has become of this screen. The Ref then tells whether
    // there is still a composer to receive the choice.
    const auto chosen = [composer = Ref(this)](const std::shared_ptr<User> &who) {
        ModalStack::Current()->pop();
        if (composer)
            composer->setRecipient(who->id());
    };
    ModalStack::Show(ModalFriends::Make(ModalFriends::Mode::Select, chosen));
}

void ModalMessageCompose::tapSend() {
    if (isPaused())
        return;
    if (_textInput->text().empty())
        return tell("Source.ENTER_A_MESSAGE");
    if (!_recipient)
        return tell("Source.SELECT_A_RECIPIENT");
    _textInput->release();
    // Off until the answer comes, so that a second tap doesn't send the letter twice. After a
    // refusal the text is still there for another try.
    _buttonSend->setInteractable(false);
    const auto next = Asking::successOrMessage(
        *this, [this](const auto &) { leave(); }, [this](const auto &) { _buttonSend->setInteractable(true); },
        "Source.MESSAGE_NOT_SENT");
    // The recipient hears of it also when the player has left this screen.
    const auto answered = [next, recipient = _recipient->id()](const ServerRequest::Ref &request) {
        // The screen's own part comes first. What follows uses only the captured id, since the
        // fields may be gone by now.
        next(request);
        if (!request->succeeded())
            return;
        tell("Source.MESSAGE_SENT");
        SocketManager::P2PSendMessage(recipient, "MSG", {}, true);
    };
    // Without a letter to answer, -1 goes out in place of its id.
    ServerBase::MessageCompose(_recipient->id(), _textInput->text(), _replyTo.value_or(-1), answered);
}
