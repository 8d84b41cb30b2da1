/*
 * Keeps the tabs in step with the socket's rooms and shows the lines of one room at a time.
 * Entering builds tabs from the rooms that exist and then listens for others to join or depart;
 * each tab feeds its new lines to `hear`, which alerts the tab and renders only what belongs to
 * the room on show. Lines are drawn from the room's own buffer, so a change of room, a new block
 * or a change of puzzle pieces simply redraws them. `_formerRoom` lives in the panel and so
 * outlasts the state: it decides which room is shown after a reconnection.
 */
#include "clubs/chat/SharedChatClientRooms.h"

#include "clubs/chat/ChatMarkup.h"
#include "clubs/chat/ChickletChatClientRoom.h"
#include "clubs/chat/ChickletChatMessage.h"
#include "contract/ChatRooms.h"
#include "core/config/Config.h"
#include "core/config/Settings.h"
#include "core/contexts/Game.h"
#include "core/states/WhileIn.h"
#include "core/time/ServerTime.h"
#include "data/player/Friendship.h"
#include "data/player/User.h"
#include "data/tables/TypeSelect.h"
#include "engine/device/Preferences.h"
#include "engine/object/Waiting.h"
#include "engine/text/InputField.h"
#include "engine/value/Unicode.h"
#include "events/puzzles/Puzzle.h"
#include "server/chat/ChatRoom.h"
#include "ui/lists/MonoPooler.h"
#include "ui/lists/MonoTray.h"

#include <algorithm>

using namespace engine;
using Quote = SocketManager::Quote;

namespace {

constexpr int usualChatMax = 100;
constexpr float nearNewest = 24; // a list that is scrolled up by less still follows new lines
constexpr float joinSeconds = 5; // by then all rooms have come, over a slow line too

// Of the device's note on when the player last saw that room.
std::string seenKey(const SocketManager::ChatRoom &room) {
    // The player's id is in the key, so accounts that share a device keep separate notes.
    return "chat_" + Game::Me()->id() + "_" + std::to_string(room.type()->id());
}

bool isFromBlocked(const Quote &line) {
    return Helpers::FriendshipWith(line.userId()) == Friendship::Blocked;
}

// Blocked players' lines don't count, since they aren't rendered either. A line from the very
// second of the note counts as seen: after a note of 500, a line of 500 is read and one of 501 is
// unread.
bool hasUnread(const SocketManager::ChatRoom &room) {
    const int seen = Preferences::integer(seenKey(room));
    return std::ranges::any_of(room.buffer(),
                               [&](const auto &line) { return line->time() > seen && !isFromBlocked(*line); });
}

} // namespace

void SharedChatClient::StateConnected::enter(const ValueMap &) {
    _m->_channels->clear();
    _m->_allianceIndicator->setActive(false); // a room may have gone while the panel was off
    _m->_globalIndicator->setActive(false);
    const int chatMax = Helpers::settingInt("chat_message_max");
    // The limit must be positive. Zero would make the loop in `render` take the front of an empty
    // list, and a negative number would become a huge size.
    _chatMax = std::size_t(chatMax > 0 ? chatMax : usualChatMax);
    // This and the next step precede the rooms: `add` may render one at once, which needs the
    // pieces, and it compares the room with `_formerRoom`.
    loadPieces();
    forgetFormerClub();
    for (const Room &room : SocketManager::ChatRooms())
        add(room);

    SocketManager::OnChatRoomJoined().listen(this, [this](const Room &room) { add(room); });
    SocketManager::OnChatRoomDeparted().listen(this, [this](const Room &room) {
        // Asked before `remove`, which puts another room or none into `_currentRoom`.
        if (room == _currentRoom)
            forgetDraft();
        remove(room);
    });
    Puzzle::PiecesOfPlayer()->onUpdate.listen(
        this, [this](const auto &) { onNextFrame(_puzzleUpdating, &StateConnected::loadPieces); });
    (*Game::Me())["friends"]->onUpdate.listen(this, [this](const auto &relation) {
        // A new block takes the player's lines out of the list at once, not just at the next
        // change of room.
        if (relation && Helpers::FriendshipWith(relation->getString("userid")) == Friendship::Blocked)
            renderRoom();
    });
    InputField &input = *_m->_textInput;
    (Config::HardwarePlatform() == HardwarePlatform::iOS ? input.endEdit : input.submit)
        .listen(this, [this](const std::string &) { send(); });
}

void SharedChatClient::StateConnected::exit() {
    // Without a room on show, `_formerRoom` keeps what an earlier exit stored, so a second break
    // before that room has come still waits for it.
    if (!_m || !_currentRoom)
        return;
    // Read by `add` after the next `enter`. With 0 the first room to come is shown; with an id
    // only a room of that type is, and the others wait for `joinSeconds`.
    _m->_formerRoom = _currentRoom->type()->id();
    forgetFormerClub(); // at once: what a player writes after leaving it is for the town
}

// However often it is asked for until then, the work is done once.
void SharedChatClient::StateConnected::onNextFrame(bool &isPending, void (StateConnected::*work)()) {
    if (!std::exchange(isPending, true))
        Game::WaitOneFrame(whileIn(*this, [this, &isPending, work] {
            // Lowered before the work runs, so work that asks again gets another frame.
            isPending = false;
            (this->*work)();
        }));
}

// --- Rooms ---

void SharedChatClient::StateConnected::add(const Room &room) {
    // Sorting, indicators and keys all read the type, so a room without one gets no tab.
    if (!room->type())
        return;
    // One that is joined again takes the place of its former self.
    const auto former = std::ranges::find(_tabs, room->name(), [](const Tab &tab) { return tab.room->name(); });
    // Passes a copy, because `remove` goes on using its argument after it has erased the tab that
    // holds the original.
    if (former != _tabs.end())
        remove(Room(former->room));

    TieInDataSource data(room->type());
    data.set("chat_room", room);
    const auto cell = _m->_channels->addDefaultChicklet(data)->component<ChickletChatClientRoom>();
    const auto heard = [this](const std::shared_ptr<Quote> &line) { hear(line->chatRoom(), *line); };
    // The tab has to be listed before `alert`, which looks it up there.
    _tabs.push_back({room, cell, room->onQuote.add(this, heard)});
    if (hasUnread(*room))
        alert(room);
    // What is written for the club must not go to the town because the connection broke.
    if (const int awaited = _m->_formerRoom; !_currentRoom && (awaited == 0 || awaited == room->type()->id()))
        show(room);
    else if (!_currentRoom)
        after(joinSeconds, this, [this] { showAnotherRoom(); });
    // Several rooms may join within a frame; they are sorted together in the next one.
    if (_tabs.size() > 1)
        onNextFrame(_sorting, &StateConnected::sortTabs);
}

void SharedChatClient::StateConnected::remove(const Room &room) {
    const auto tab = std::ranges::find(_tabs, room, &Tab::room);
    if (tab == _tabs.end())
        return;
    tab->cell->object().destroy();
    _tabs.erase(tab);
    // Rooms other than the club's share one indicator. It goes dark only when the last tab that
    // uses it is gone.
    const Object indicator = indicatorOf(room);
    if (std::ranges::none_of(_tabs, [&](const Tab &other) { return indicatorOf(other.room) == indicator; }))
        indicator->setActive(false);
    if (room != _currentRoom)
        return;
    // If no tab is left, there is no current room, and `send` does nothing until `add` shows one.
    _currentRoom = nullptr;
    if (!_tabs.empty())
        show(_tabs.front().room);
}

// What was begun for the people of a room that is gone for good isn't for those of the next one.
void SharedChatClient::StateConnected::forgetDraft() {
    _m->_textInput->setText("");
    _m->_formerRoom = 0;
}

// Waiting for the club's room makes sense only while the player has a club. Once "alliance" is 0,
// the wait and the draft are dropped together.
void SharedChatClient::StateConnected::forgetFormerClub() {
    if (_m->_formerRoom == ChatRoomId::Club && Game::Me()->getInt("alliance") == 0)
        forgetDraft();
}

// The player was sent away from the former one, which the game hasn't learnt yet.
void SharedChatClient::StateConnected::showAnotherRoom() {
    // Each room added while none is on show starts its own timer. The first to run out shows a
    // room, and the later ones stop here.
    if (_currentRoom || _tabs.empty())
        return;
    forgetDraft();
    show(_tabs.front().room);
}

void SharedChatClient::StateConnected::sortTabs() {
    // Stable, so rooms of equal order stay in the order in which they were added.
    std::ranges::stable_sort(_tabs, {}, [](const Tab &tab) { return tab.room->type()->getInt("tab_sort_order"); });
    for (const Tab &tab : _tabs)
        tab.cell->object().toFront();
}

void SharedChatClient::StateConnected::show(const Room &room) {
    // Set first, as `renderRoom` reads it.
    _currentRoom = room;
    _m->_formerRoom = 0;
    renderRoom();
    for (const Tab &tab : _tabs)
        tab.cell->setActive(tab.room == room);
    if (_m->isOpen())
        markAsSeen();
}

// The room on show stays if there is no tab of that type.
void SharedChatClient::StateConnected::showRoomOfType(int roomTypeId) {
    const auto tab = std::ranges::find(_tabs, roomTypeId, [](const Tab &each) { return each.room->type()->id(); });
    if (tab != _tabs.end())
        show(tab->room);
}

// Takes the server's time, not the device's, because `hasUnread` compares it with the times of the
// lines.
void SharedChatClient::StateConnected::markAsSeen() const {
    if (_currentRoom)
        Preferences::set(seenKey(*_currentRoom), int(ServerTime::Now()));
}

// --- Lines ---

void SharedChatClient::StateConnected::hear(const Room &room, const Quote &line) {
    if (isFromBlocked(line))
        return;
    alert(room);
    if (room != _currentRoom)
        return;
    // A reader who has scrolled up keeps the place. The list grows from its foot, so it sinks by the new line.
    Transform &lines = _m->_body->cellParent().transform();
    // Measured before `render` alters the list. At y = -30 another player's line keeps the place,
    // at -10 the list follows it; the player's own line is followed from anywhere.
    const bool keepsPlace =
        _m->isOpen() && lines.anchoredPosition().y < -nearNewest && line.userId() != Game::Me()->id();
    const Object cell = render(line);
    if (keepsPlace)
        lines.setAnchoredPosition(lines.anchoredPosition() - glm::vec2(0, cell->transform().rect().height));
    else
        scrollToNewest();
    if (_m->isOpen())
        markAsSeen();
}

// The room must have a tab. `add` lists it first, and `hear` is called through a tab's
// subscription.
void SharedChatClient::StateConnected::alert(const Room &room) const {
    std::ranges::find(_tabs, room, &Tab::room)->cell->turnOnAlert();
    if (!_m->isOpen())
        indicatorOf(room)->setActive(true);
}

SharedChatClient::Object SharedChatClient::StateConnected::indicatorOf(const Room &room) const {
    return room->type()->id() == ChatRoomId::Club ? _m->_allianceIndicator : _m->_globalIndicator;
}

void SharedChatClient::StateConnected::renderRoom() const {
    if (!_currentRoom)
        return;
    _m->_body->clear();
    scrollToNewest();
    // If the buffer holds more than fits, `render` drops from the top as it goes: of 120 lines and
    // a limit of 100, the last 100 remain.
    for (const auto &line : _currentRoom->buffer())
        if (!isFromBlocked(*line))
            render(*line);
}

void SharedChatClient::StateConnected::scrollToNewest() const {
    _m->_body->cellParent().transform().setAnchoredPosition({0, 0});
}

Ref<SceneObject> SharedChatClient::StateConnected::render(const Quote &line) const {
    const SceneObject &lines = _m->_body->cellParent();
    // Makes room before adding: with 100 cells and a limit of 100, the first goes back to the pool
    // and the new one makes it 100 again. The loop ends because a returned cell leaves the list.
    while (lines.childCount() >= _chatMax)
        MonoPooler::Return(lines.rawChildren().front());
    const Object cell = MonoPooler::Get("chicklet/ChickletChatMessage");
    cell->component<ChickletChatMessage>()->setMessage(
        ValueMap{{"message", ChatMarkup::Of(line, Game::Me()->id(), _pieces)}});
    return _m->_body->addChicklet(cell);
}

void SharedChatClient::StateConnected::loadPieces() {
    std::set<int> pieces;
    if (const auto event = Puzzle::RunningEvent(); event && event->subType() >= 1)
        for (const auto &piece : Puzzle(*event).piecesWithMoreThan(1))
            pieces.insert(piece->getInt("generic_index"));
    // `std::exchange` hands back the former set, so lines are drawn anew only if the pieces differ
    // from those they were marked up with.
    if (std::exchange(_pieces, pieces) != pieces)
        renderRoom();
}

void SharedChatClient::StateConnected::send() {
    InputField &input = *_m->_textInput;
    if (input.text().empty() || !_currentRoom)
        return;
    const bool showsLogo = Game::Me()->getInt("dev") == 1 && Game::Me()->getInt("display_dev") == 1;
    _currentRoom->send(unicode::trimmed(input.text()), {{"flags", showsLogo ? ChatLines::logoFlag : 0}});
    input.setText("");
    // Here the field takes the focus back, so that the next line can be typed without a tap.
    if (const auto platform = Config::HardwarePlatform();
        platform == HardwarePlatform::WebGL || platform == HardwarePlatform::Editor)
        input.focus();
}
