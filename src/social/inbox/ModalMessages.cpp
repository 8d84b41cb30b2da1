/*
 * Lists the rows of "messages" and keeps the list in step with them while the screen is open. Make
 * asks the server for the letters in the loading state; gotMessages then notes which are unread,
 * builds the list through switchTab and starts listening for changes. From there followLetters
 * takes in what arrives, and onFrame does the work that depends on what is visible: scrolling to
 * an awaited letter and reporting late ones as read. Three sets of ids carry what the rows can't
 * tell: the mark for new letters, those not yet seen and those being deleted.
 */
#include "social/inbox/ModalMessages.h"

#include "contract/Letters.h"
#include "core/contexts/Game.h"
#include "data/player/User.h"
#include "data/tables/TypeSelect.h"
#include "engine/draw/Image.h"
#include "engine/object/Register.h"
#include "engine/object/Waiting.h"
#include "engine/text/Text.h"
#include "server/commands/catalogue/SocialCommands.h"
#include "social/inbox/ChickletMessage.h"
#include "ui/controls/TabControl.h"
#include "ui/dialogs/Asking.h"
#include "ui/input/TapPause.h"

#include <algorithm>
#include <functional>

using namespace engine;

// The list is filled over several frames: 30 letters take 15 of them. Until then a letter may have
// no cell yet.
static constexpr int cellsOfFrame = 2;
static constexpr float secondsToLetter = 0.5f;
static constexpr float longestWait = 5;

static std::vector<MarrowenRowSet::Row> messages() {
    const auto rows = Game::Me()->getRowSet("messages");
    return rows ? rows->rows() : std::vector<MarrowenRowSet::Row>();
}

// Pairs compare by time first and by id second, so {100, 7} counts as newer than {100, 5} and
// letters of the same second keep a fixed order.
static std::pair<int, int> age(const MarrowenRowSet::Row &letter) {
    return {letter->getInt("send_time"), letter->getInt("id")};
}

REGISTER(ModalMessages, StackableModal) {
    field("_tray", &ModalMessages::_tray).required();
    field("_tabs", &ModalMessages::_tabs).required();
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
    // Until the answer comes, this state lets switchTab note the folder and the title without
    // building a list.
    inbox->toState<StateLoading>();
    inbox->_tray->setFilling(true);
    inbox->showPaper();
    // After a refusal the letters that the game already has are still worth showing.
    ServerBase::MessagesSync({inbox.handle(), [inbox](const auto &) { inbox->gotMessages(); }});
    return inbox;
}

void ModalMessages::showPaper() {
    // This looks at the letters of all folders, so an empty folder alone doesn't bring up the
    // dimbox.
    const bool hasLetters = !messages().empty();
    _dimbox->setEnabled(!hasLetters);
    _texture->setEnabled(hasLetters);
    _containerImage->setEnabled(hasLetters);
}

void ModalMessages::gotMessages() {
    // The state has to change before switchTab, which builds no list in any other. The unread ids
    // are gathered before MessagesRead is sent, because read_time no longer tells them apart
    // afterwards.
    toState<StateLoaded>();
    showPaper();
    for (const auto &letter : messages())
        if (letter->getInt("read_time") == 0)
            _new.insert(letter->getInt("id"));
    if (!_new.empty())
        ServerBase::MessagesRead(LetterFolder::All, nullptr);
    // The folder may have been changed while the letters were loading. This call also creates the
    // filler that followLetters needs, so listening starts after it.
    switchTab(_folder);
    if (const auto rows = Game::Me()->getRowSet("messages"))
        listen(rows->OnFrameAfterChange, [this] { followLetters(); });
}

void ModalMessages::followLetters() {
    // The insertion succeeds only for an id that is new to the set. A letter thus enters _unseen
    // once, and those noted at the opening never do.
    for (const auto &letter : messages())
        if (const int id = letter->getInt("id"); letter->getInt("read_time") == 0 && _new.insert(id).second)
            _unseen.insert(id);
    showPaper();
    _filler->follow(lettersOfFolder(), "id");
}

void ModalMessages::onFrame() {
    StackableModal::onFrame();
    // Under another dialog a letter may be in the visible part of the list and still not be seen,
    // so both tasks wait.
    if (!isIn<StateLoaded>() || !_isInFront)
        return;
    if (!_awaited.empty())
        lookForAwaited();
    if (!_unseen.empty())
        noteSeen();
}

// The server marks all at once, also those that the game doesn't know yet. So it hears of them once the last one was
// seen and there is no other, even if the player has left the inbox by then.
void ModalMessages::noteSeen() {
    // A letter is done with when its cell is visible or its row has gone. One that belongs to
    // another folder has no cell here and stays in the set.
    std::erase_if(_unseen, [this](int id) {
        const Object cell = cellOf(id);
        return (cell && _tray->shows(*cell)) || !(*Game::Me())["messages"]->get({id});
    });
    if (!_unseen.empty())
        return;
    // The ids are copied because the inbox may be closed when the answer comes. With 4 and 5 seen,
    // an unread 6 brought by this sync stops the marking; if the inbox is still open, 6 enters
    // _unseen and gets its own round.
    ServerBase::MessagesSync([seen = _new](const auto &) {
        const auto wasSeen = [&](const auto &letter) {
            return letter->getInt("read_time") != 0 || seen.contains(letter->getInt("id"));
        };
        if (std::ranges::all_of(messages(), wasSeen))
            ServerBase::MessagesRead(LetterFolder::All, nullptr);
    });
}

void ModalMessages::showLetterFrom(const std::string &senderId) {
    // Only the wish is noted here; onFrame searches until the letter is found or the time is up.
    _awaited = senderId;
    after(longestWait, this, [this] { _awaited.clear(); });
}

void ModalMessages::lookForAwaited() {
    const auto isAwaited = [this](const auto &letter) {
        return letter->getString("sender") == _awaited && _new.contains(letter->getInt("id"));
    };
    auto letters = messages();
    std::erase_if(letters, std::not_fn(isAwaited));
    if (letters.empty())
        return;
    const int id = (*std::ranges::max_element(letters, {}, age))->getInt("id");
    const Object cell = cellOf(id);
    // The letter may be in another folder, or its cell not made yet. The wish is kept, so the next
    // frame looks again.
    if (!cell)
        return _tabs->selectById(LetterFolder::All);
    _awaited.clear();
    if (!_tray->shows(*cell))
        _tray->scrollToChicklet(cell, MonoTray::PlacementType::Top, nullptr, false, secondsToLetter);
}

ModalMessages::Object ModalMessages::cellOf(int messageId) const {
    for (const Object cell : _tray->cellParent().rawChildren())
        if (const auto letter = cell->component<ChickletMessage>(); letter && letter->id() == messageId)
            return cell;
    return nullptr;
}

MonoTray::DataSources ModalMessages::lettersOfFolder() const {
    auto letters = messages();
    // Without such a row, the folder filter is off and the letters of all folders pass.
    const bool isFolder = TypeSelect::Select("message_folders", _folder) != nullptr;
    std::erase_if(letters, [&](const auto &letter) {
        return _deleted.contains(letter->getInt("id")) || (isFolder && letter->getInt("folder") != _folder);
    });
    std::ranges::sort(letters, std::greater(), age);
    MonoTray::DataSources sources;
    // The mark comes from _new and not from read_time, which is set as soon as the server has
    // marked the letters.
    for (const auto &letter : letters)
        sources.emplace_back(letter).set("new", _new.contains(letter->getInt("id")));
    return sources;
}

void ModalMessages::switchTab(int id) {
    _folder = id;
    if (const auto folder = TypeSelect::Select("message_folders", id))
        _text->setText(folder->getString("name"));
    else
        _text->setKey("Source.INBOX_TITLE");
    if (!isIn<StateLoaded>())
        return;
    // Each list gets a filler of its own, so nothing left over from the previous folder is added
    // to this one.
    _filler.emplace(_tray);
    for (const TieInDataSource &letter : lettersOfFolder())
        _filler->addDataSource(letter);
    _filler->clear().perFrame(cellsOfFrame).fill();
    TapPause::On(_tray->cellParent()); // a second tap on what has opened it deletes no letter
}

void ModalMessages::deleteLetter(int messageId) {
    // After a success the id stays in the set, which keeps the letter hidden even while its row is
    // still there. A refusal takes it out and rebuilds the list.
    _deleted.insert(messageId);
    const auto answered = [this, messageId](const ServerRequest::Ref &request) {
        if (request->succeeded())
            return;
        _deleted.erase(messageId);
        switchTab(_folder);
    };
    ServerBase::MessageDelete(messageId, Asking::orMessage({this, answered}));
}
