/*
 * Shows one player's row and carries out what its buttons ask for. `process` takes the row's data,
 * looks up the user and lets `detectState` pick the state with the fitting buttons. The tap
 * methods open other screens or send a friend command, whose callback is built by `waitForYes`; at
 * a yes it moves the row to its next state, mostly through `changeTo`, which also tells the
 * listeners.
 */
#include "social/friends/ChickletFriends.h"

#include "core/config/Config.h"
#include "data/player/Friendship.h"
#include "data/player/User.h"
#include "data/rows/MarrowenAuthorityServer.h"
#include "data/tables/LocalizationLoader.h"
#include "engine/draw/Image.h"
#include "engine/object/Register.h"
#include "engine/text/Text.h"
#include "server/chat/SocketManager.h"
#include "server/commands/catalogue/SocialCommands.h"
#include "social/friends/ModalFriends.h"
#include "social/gifts/ModalGiftQuickPick.h"
#include "social/inbox/ModalMessageCompose.h"
#include "social/profile/ModalPlayerCard.h"
#include "social/profile/OnlineMarker.h"
#include "social/profile/PlayerFields.h"
#include "ui/animation/AnimButton.h"
#include "ui/dialogs/Asking.h"
#include "ui/dialogs/ModalConfirm.h"
#include "ui/modals/ModalStack.h"
#include "ui/text/Localization.h"

using namespace engine;

REGISTER(ChickletFriends, MonoChicklet) {
    field("_appFriend", &ChickletFriends::_appFriend).required();
    field("_unfriendButton", &ChickletFriends::_unfriendButton).required();
    field("_onlineStatusDisplay", &ChickletFriends::_onlineStatusDisplay).required();
    field("_onlineStatus", &ChickletFriends::_onlineStatus).required();
    method("tapMe", &ChickletFriends::tapMe);
    method("tapMessage", &ChickletFriends::tapMessage);
    method("tapGift", &ChickletFriends::tapGift);
    method("tapSelect", &ChickletFriends::tapSelect);
    method("tapAddFriend", &ChickletFriends::tapAddFriend);
    method("tapCancelRequest", &ChickletFriends::tapCancelRequest);
    method("tapReplyFriend", &ChickletFriends::tapReplyFriend);
    method("tapRemoveFriend", &ChickletFriends::tapRemoveFriend);
    method("tapUnblock", &ChickletFriends::tapUnblock);
    state<StateSelectable>("StateSelectable");
    state<StatePending>("StatePending");
    state<StateAsked>("StateAsked");
    state<StateFriends>("StateFriends");
    state<StateBlocked>("StateBlocked");
    state<StateNotFriends>("StateNotFriends");
}

// Keeps the id, name and user for later taps, then adds to the data what the row displays. The
// state is picked last, when all of the fields it depends on are set.
TieInDataSource ChickletFriends::process(TieInDataSource data) {
    _friendState = data.getString("state");
    _mode = data.getString("mode");
    _friendId = data.getString("userId");
    _who = MarrowenAuthorityServer::Singleton().get<User>(_friendId);
    _name = _who->name();
    object().setName("player" + _friendId);

    // Exactly one of these three flags is true. "Asked", for example, gives false, false, true,
    // because whatever is neither "Alliance" nor "Facebook" counts as an app friend here.
    data.set("allianceMember", _friendState == "Alliance");
    data.set("facebookFriend", _friendState == "Facebook");
    data.set("appFriend", _friendState != "Alliance" && _friendState != "Facebook");
    PlayerFields::fill(data, *_who);
    _appFriend->setText(LocalizationLoader::GetLocalized(Localization::APP_FRIEND, {Config::AppName}));
    // Stricter than the flag `appFriend`: the label shows for a settled friendship, but not for
    // "Pending", "Asked" or "Blocked".
    _appFriend->object().setActive(_friendState == "Friend");
    OnlineMarker::show(*_onlineStatus, *_onlineStatusDisplay, _who->getInt("last_request"));
    detectState();
    return data;
}

// The mode is tested first, so in a list for choosing a player each row is selectable whatever the
// relation. The last branch takes "Friend", but also an empty or unknown state.
void ChickletFriends::detectState() {
    if (_mode == "Select")
        toState<StateSelectable>();
    else if (_friendState == "Pending")
        toState<StatePending>();
    else if (_friendState == "Asked")
        toState<StateAsked>();
    else if (_friendState == "Blocked")
        toState<StateBlocked>();
    else if (_friendState == "Facebook" || _friendState == "Alliance")
        toState<StateNotFriends>();
    else
        toState<StateFriends>();
}

// --- Ways to other screens ---

void ChickletFriends::tapMe() {
    ModalStack::Show(ModalPlayerCard::Make(_friendId, false, false));
}

void ChickletFriends::tapMessage() {
    ModalStack::Show(ModalMessageCompose::Make(_friendId));
}

void ChickletFriends::tapGift() {
    ModalGiftQuickPick::Make(_friendId);
}

void ChickletFriends::tapSelect() {
    // Needs a `ModalFriends` above this row in the object tree; the row has no callback of its own
    // for a choice.
    object().componentAbove<ModalFriends>()->wasSelected(_who);
}

// --- Changing the relation ---

namespace {

bool isFriend(const std::string &userId) {
    return Helpers::FriendshipWith(userId) == Friendship::Friend;
}

} // namespace

// Turns the buttons off right away and returns a callback that turns them on again at either
// outcome. After a failure a dialog opens, and both ways of answering it raise
// `onFriendStateError`. After a success `next` runs last, when the other player has been told.
ServerRequest::Callback ChickletFriends::waitForYes(std::function<void()> next, bool isNewsToBoth) {
    const auto buttons = stateObject()->component<CanvasGroup>();
    buttons->setInteractable(false);
    // The id is copied so that the message can still be sent when the row has gone. `next` may
    // hold a plain pointer to the row, so it must run only while `row` is still there.
    return [=, row = Ref(this), other = _friendId](const ServerRequest::Ref &answer) {
        if (row)
            buttons->setInteractable(true);
        if (!answer->succeeded()) {
            const auto seen = [row] {
                if (row)
                    row->onFriendStateError.raise(row);
            };
            ModalConfirm::Make(LocalizationLoader::GetLocalized("Source.SOMETHING_WENT_WRONG"), nullptr, seen, seen);
            return;
        }
        // The relation is looked up now, not at the tap, because the answer may have made the two
        // friends: "FACC" goes out if they are, "FREQ" if not.
        if (isNewsToBoth)
            SocketManager::P2PSendMessage(other, isFriend(other) ? "FACC" : "FREQ", {}, true);
        if (row)
            next();
    };
}

// Switches before raising the event, so that listeners find the row in its new state.
template <class State> void ChickletFriends::changeTo() {
    toState<State>();
    onFriendStateChange.raise(this);
}

void ChickletFriends::tapAddFriend() {
    const auto asked = [this] {
        if (isFriend(_friendId)) // who had asked, too
            changeTo<StateFriends>();
        else
            toState<StatePending>();
    };
    ServerBase::FriendListAsk(_friendId, waitForYes(asked, true));
}

void ChickletFriends::tapCancelRequest() {
    ServerBase::FriendListCancelRequest(_friendId, waitForYes([this] { changeTo<StateNotFriends>(); }));
}

void ChickletFriends::tapUnblock() {
    ServerBase::FriendListUnblock(_friendId, waitForYes([this] { changeTo<StateNotFriends>(); }));
}

// Blocking has to be confirmed first; the other replies go to the server at once.
void ChickletFriends::tapReplyFriend(int value) {
    if (value == FriendReply::Block)
        Asking::confirm(*this, LocalizationLoader::GetLocalized(Localization::BLOCK_CONFIRM, {_name}),
                        [this] { reply(FriendReply::Block); });
    else
        reply(value);
}

void ChickletFriends::reply(int value) {
    const auto replied = [this, value] {
        if (value == FriendReply::Accept)
            changeTo<StateFriends>();
        else if (value == FriendReply::Block)
            changeTo<StateBlocked>();
        else
            changeTo<StateNotFriends>();
    };
    // A reply other than accept or block ends in `StateNotFriends`. Only an acceptance is
    // announced to the other player.
    ServerBase::FriendListReply(_friendId, value, waitForYes(replied, value == FriendReply::Accept));
}

void ChickletFriends::tapRemoveFriend() {
    // Off while the question is open, so that a second tap can't open another one. Either answer
    // turns it on again.
    _unfriendButton->setInteractable(false);
    const auto answered = [row = Ref(this)](bool isYes) {
        if (!row)
            return;
        row->_unfriendButton->setInteractable(true);
        // From here on `waitForYes` holds the whole button group off until the server has
        // answered.
        if (isYes)
            ServerBase::FriendListUnfriend(row->_friendId,
                                           row->waitForYes([row] { row->changeTo<StateNotFriends>(); }));
    };
    ModalConfirm::Make(
        LocalizationLoader::GetLocalized(Localization::UNFRIEND_CONFIRM, {_name}), nullptr, [=] { answered(true); },
        [=] { answered(false); });
}
