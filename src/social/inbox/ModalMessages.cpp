#include "social/inbox/ModalMessages.h"

#include "contract/Letters.h"
#include "core/contexts/Game.h"
#include "data/player/User.h"
#include "data/tables/TypeSelect.h"
#include "engine/draw/Image.h"
#include "engine/object/Register.h"
#include "engine/text/Text.h"
#include "server/commands/catalogue/SocialCommands.h"
#include "ui/dialogs/Asking.h"
#include "ui/lists/LazyFiller.h"

#include <algorithm>

using namespace engine;

static constexpr int cellsOfFrame = 2;

static std::vector<MarrowenRowSet::Row> messages() {
    const auto rows = Game::Me()->getRowSet("messages");
    return rows ? rows->rows() : std::vector<MarrowenRowSet::Row>();
}

REGISTER(ModalMessages, StackableModal) {
    field("_tray", &ModalMessages::_tray).required();
    field("_text", &ModalMessages::_text).required();
    field("_dimbox", &ModalMessages::_dimbox).required();
    field("_texture", &ModalMessages::_texture).required();
    field("_containerImage", &ModalMessages::_containerImage).required();
    method("Make", &ModalMessages::Make);
    method("switchTab", &ModalMessages::switchTab);
    state<StateLoading>("StateLoading");
    state<StateLoaded>("StateLoaded");
}

Ref<ModalMessages> ModalMessages::Make() {
    const auto inbox = open<ModalMessages>("modal/modalMessages");
    if (!inbox)
        return nullptr;
    inbox->toState<StateLoading>();
    inbox->_tray->setFilling(true);
    inbox->showPaper();
    // After a refusal the letters that the game already has are still worth showing.
    ServerBase::MessagesSync({inbox.handle(), [inbox](const auto &) { inbox->gotMessages(); }});
    return inbox;
}

void ModalMessages::showPaper() {
    const bool hasLetters = !messages().empty();
    _dimbox->setEnabled(!hasLetters);
    _texture->setEnabled(hasLetters);
    _containerImage->setEnabled(hasLetters);
}

void ModalMessages::gotMessages() {
    toState<StateLoaded>();
    showPaper();
    noteUnread();
    switchTab(_folder);
    if (const auto rows = Game::Me()->getRowSet("messages"))
        listen(rows->OnFrameAfterChange, [this] {
            if (!noteUnread())
                return;
            showPaper();
            switchTab(_folder);
        });
}

// Says whether there are new ones, which count as read from now on.
bool ModalMessages::noteUnread() {
    const std::size_t known = _new.size();
    for (const auto &letter : messages())
        if (letter->getInt("read_time") == 0)
            _new.insert(letter->getInt("id"));
    if (_new.size() == known)
        return false;
    ServerBase::MessagesRead(LetterFolder::All, nullptr);
    return true;
}

void ModalMessages::switchTab(int id) {
    _folder = id;
    const auto folder = TypeSelect::Select("message_folders", id);
    if (folder)
        _text->setText(folder->getString("name"));
    else
        _text->setKey("Source.INBOX_TITLE");
    if (!isIn<StateLoaded>())
        return;
    auto letters = messages();
    std::erase_if(letters, [&](const auto &letter) {
        return _deleted.contains(letter->getInt("id")) || (folder && letter->getInt("folder") != id);
    });
    std::ranges::sort(letters, std::greater(),
                      [](const auto &letter) { return std::pair(letter->getInt("send_time"), letter->getInt("id")); });
    MonoTray::LazyFiller filler(_tray);
    for (const auto &letter : letters) {
        TieInDataSource data(letter);
        data.set("new", _new.contains(letter->getInt("id")));
        filler.addDataSource(data);
    }
    filler.clear().perFrame(cellsOfFrame).fill();
}

void ModalMessages::deleteLetter(int messageId) {
    _deleted.insert(messageId);
    const auto answered = [this, messageId](const ServerRequest::Ref &request) {
        if (request->succeeded())
            return;
        _deleted.erase(messageId);
        switchTab(_folder);
    };
    ServerBase::MessageDelete(messageId, Asking::orMessage({this, answered}));
}
