#include "social/friends/P2PListener.h"

#include "core/contexts/Game.h"
#include "core/time/ServerTime.h"
#include "data/player/Friendship.h"
#include "data/player/User.h"
#include "data/tables/LocalizationLoader.h"
#include "engine/base/Static.h"
#include "engine/base/Time.h"
#include "engine/object/Register.h"
#include "engine/object/Scene.h"
#include "engine/object/Waiting.h"
#include "engine/value/Unicode.h"
#include "server/chat/P2PMessage.h"
#include "server/commands/catalogue/SocialCommands.h"
#include "social/friends/ChickletFriends.h"
#include "social/friends/FriendsList.h"
#include "social/friends/SharedToast.h"
#include "social/inbox/ModalMessages.h"
#include "ui/bars/SharedTopBar.h"
#include "ui/dialogs/Asking.h"
#include "ui/modals/ModalStack.h"

#include <algorithm>
#include <deque>
#include <set>

using namespace engine;

namespace {

using Message = std::shared_ptr<SocketManager::P2PMessage>;

struct Listener {
    bool started = false;
    Subscription untilConnected;
    std::deque<Message> ToastQueue;
    bool _Toasting = false;
    int _PauseCount = 0;
    std::deque<std::pair<double, std::string>> shown; // when the toasts of the last minutes came, and whose
    std::set<std::string_view> quiet;                 // words for which the server is about to be asked
};
Static<Listener> listener;

// One player has so many toasts in so many seconds; letters and requests go on to arrive, without a word.
constexpr int toastsOfPlayer = 4;
constexpr double memory = 180;
constexpr float quietSeconds = 2; // nor does anybody keep the game asking the server

// --- The kinds of message ---

Ref<ModalMessages> inboxInFront() {
    const auto inboxes = Scene::all<ModalMessages>();
    const auto found = std::ranges::find_if(inboxes, [](const auto &inbox) { return inbox->isInFront(); });
    return found == inboxes.end() ? nullptr : *found;
}
void showLetter(const std::string &senderId) {
    if (const auto bar = Scene::first<SharedTopBar>(); bar && !inboxInFront())
        bar->tapMessages(); // does nothing while an inbox lies below other screens
    if (!inboxInFront())
        ModalStack::Show(ModalMessages::Make());
    if (const auto inbox = inboxInFront())
        inbox->showLetterFrom(senderId);
}
void openInbox(User &sender) {
    ModalStack::WhenFree([id = sender.id()] { showLetter(id); });
}
void syncLetters(User &) {
    ServerBase::MessagesSync(nullptr);
}
void syncFriends(User &) {
    ServerBase::FriendListSync(nullptr);
}
// The sender may have withdrawn the request while its toast waited or was shown.
void accept(User &sender) {
    ServerBase::FriendListReply(sender.id(), FriendReply::Accept, Asking::orMessage());
}
void markOnline(User &sender) {
    sender["users"]->getOrCreate({""})->set("last_request", ServerTime::Now());
}
void wave(User &sender) {
    SocketManager::P2PSendMessage(sender.id(), "HI", {}, true);
}
void waveBack(User &sender) {
    SocketManager::P2PSendMessage(sender.id(), "HIB", {}, true);
}

struct Kind {
    using Deed = void (*)(User &sender);

    std::string_view cmd;
    const char *textKey; // the words after the sender's name
    Deed onReceipt = nullptr;
    Deed onTap = nullptr;
    Deed onButton = nullptr;
    std::string_view icon = {};
    bool isAboutRequest = false; // only these come from a player with whom a friend request is open
};

constexpr std::string_view waveIcon = "sprites/icons/icon_wave";
constexpr Kind kinds[] = {
    {.cmd = "MSG", .textKey = "Source.SENT_YOU_A_MESSAGE", .onReceipt = syncLetters, .onTap = openInbox},
    {.cmd = "FREQ",
     .textKey = "Source.TOAST_FRIEND_REQUEST",
     .onReceipt = syncFriends,
     .onButton = accept,
     .icon = "sprites/icons/icon_addFriend",
     .isAboutRequest = true},
    {.cmd = "FACC", .textKey = "Source.TOAST_FRIEND_ACCEPTED", .onReceipt = syncFriends, .isAboutRequest = true},
    {.cmd = "ONLINE", .textKey = "Source.TOAST_ONLINE", .onReceipt = markOnline, .onButton = wave, .icon = waveIcon},
    {.cmd = "HI", .textKey = "Source.TOAST_HI", .onButton = waveBack, .icon = waveIcon},
    {.cmd = "HIB", .textKey = "Source.TOAST_HI_BACK"},
};

// --- The queue ---

bool wantsToHear() {
    return Game::Context() && Game::Context()->name() == "contextMain" &&
           Game::Me()->personal()->getInt("enabled_toast") == 0;
}

bool isWelcome(const Kind &kind, const std::string &senderId) {
    if (!wantsToHear())
        return false;
    const Friendship relation = Helpers::FriendshipWith(senderId);
    const bool isRequestOpen = relation == Friendship::Pending || relation == Friendship::Asked;
    return relation != Friendship::Blocked && (kind.isAboutRequest || !isRequestOpen);
}

bool hasSaidEnough(const std::string &senderId) {
    auto &shown = listener->shown;
    while (!shown.empty() && Time::sinceStart() - shown.front().first > memory)
        shown.pop_front();
    return std::ranges::count(shown, senderId, &std::pair<double, std::string>::second) >= toastsOfPlayer;
}

// The server is asked once for all who say the same in that time.
void followUpQuietly(const Kind &kind, const std::shared_ptr<User> &sender) {
    if (kind.onReceipt == markOnline) // asks nobody
        return markOnline(*sender);
    if (!kind.onReceipt || !listener->quiet.insert(kind.cmd).second)
        return;
    after(quietSeconds, nobody, [=, &kind] {
        if (listener->quiet.erase(kind.cmd) > 0 && wantsToHear())
            kind.onReceipt(*sender);
    });
}

void playNext();

void play(const SocketManager::P2PMessage &message) {
    const auto kind = std::ranges::find(kinds, message.cmd(), &Kind::cmd);
    const auto sender = message.from();
    if (kind == std::end(kinds) || !sender || !isWelcome(*kind, message.fromId()))
        return;
    if (hasSaidEnough(message.fromId()))
        return followUpQuietly(*kind, sender);
    const auto action = [&](Kind::Deed deed) {
        return deed ? SharedToast::Action([deed, sender] { deed(*sender); }) : nullptr;
    };
    const std::string name = sender->name().empty() ? LocalizationLoader::GetLocalized("Source.CHAT_NAMELESS")
                                                    : unicode::isolated(sender->name());
    const auto gone = [] {
        listener->_Toasting = false;
        playNext();
    };
    SharedToast::Make(message.fromId(), name + LocalizationLoader::GetLocalized(kind->textKey), action(kind->onTap),
                      action(kind->onButton), kind->icon, gone);
    listener->_Toasting = true;
    listener->shown.emplace_back(Time::sinceStart(), message.fromId());
    listener->quiet.erase(kind->cmd);
    if (kind->onReceipt)
        kind->onReceipt(*sender);
}

void playNext() {
    while (!listener->_Toasting && listener->_PauseCount == 0 && !listener->ToastQueue.empty()) {
        const Message next = listener->ToastQueue.front();
        listener->ToastQueue.pop_front();
        play(*next);
    }
}

// The same word from the same player waits only once: nobody can bury another's lobby in toasts. What it tells of comes
// without waiting for the toast.
void onP2PMessage(const Message &message) {
    const auto isSame = [&](const Message &waiting) {
        return waiting->fromId() == message->fromId() && waiting->cmd() == message->cmd();
    };
    const auto kind = std::ranges::find(kinds, message->cmd(), &Kind::cmd);
    if (kind == std::end(kinds))
        return;
    if (std::ranges::none_of(listener->ToastQueue, isSame))
        listener->ToastQueue.push_back(message);
    playNext();
    const auto sender = message->from();
    if (sender && std::ranges::any_of(listener->ToastQueue, isSame) && isWelcome(*kind, message->fromId()))
        followUpQuietly(*kind, sender);
}

void announceIfConnected(SocketManager::ConnectionStateType state) {
    if (state != SocketManager::ConnectionStateType::Connected)
        return;
    listener->untilConnected = {};
    const auto tell = [](const FriendsList::Relations &known) {
        std::vector<std::string> ids;
        for (const auto &[id, relation] : known)
            if (Helpers::FriendshipWith(id) != Friendship::Blocked)
                ids.push_back(id);
        if (!ids.empty())
            SocketManager::P2PSendMessage(ids, "ONLINE", {}, true);
    };
    FriendsList::Get(tell, true, true, true);
}

} // namespace

REGISTER(P2PListener, Component) {
    method("PauseToasts", &P2PListener::PauseToasts);
    method("UnpauseToasts", &P2PListener::UnpauseToasts);
}

void P2PListener::created() {
    if (std::exchange(listener->started, true))
        return;
    SocketManager::OnP2PMessage().listen(nobody, onP2PMessage);
    listener->untilConnected = SocketManager::OnConnectionStateChanged().add(nobody, announceIfConnected);
    announceIfConnected(SocketManager::ConnectionState());
}

void P2PListener::PauseToasts() {
    ++listener->_PauseCount;
}

void P2PListener::UnpauseToasts() {
    listener->_PauseCount = std::max(0, listener->_PauseCount - 1);
    playNext();
}
