/*
 * Loads one player's data from the server and lays them out as a card. `Make` opens the card and
 * `make` enters `StateLoading`, whose request ends in `receive`; this either closes the card or
 * keeps the answer in `_req` and enters `StateLoaded`, which fills every part. `_friendMachine` is
 * a second state machine that holds only the relation between the two players and is set by
 * `determineButtons`. Whether the card lies on the `ModalStack` also decides what its buttons may
 * open.
 */
#include "social/profile/ModalPlayerCard.h"

#include "clubs/joining/ModalAllianceCard.h"
#include "clubs/membership/Alliance.h"
#include "core/config/SettingId.h"
#include "core/config/Settings.h"
#include "core/contexts/Game.h"
#include "core/creation/Creation.h"
#include "core/creation/PlayerPicture.h"
#include "core/states/WhileIn.h"
#include "core/values/Formatting.h"
#include "data/player/Friendship.h"
#include "data/player/User.h"
#include "data/rows/MarrowenAuthorityServer.h"
#include "engine/object/Register.h"
#include "engine/text/Text.h"
#include "engine/text/Translations.h"
#include "engine/ui/Button.h"
#include "progression/tournaments/TierStanding.h"
#include "server/commands/catalogue/SocialCommands.h"
#include "server/downloads/RemoteImageLoader.h"
#include "shop/cardbacks/ModalCardBacks.h"
#include "social/gifts/ModalGiftQuickPick.h"
#include "social/inbox/ModalMessageCompose.h"
#include "social/profile/OnlineMarker.h"
#include "social/profile/PlayerFields.h"
#include "social/profile/SharedAvatar.h"
#include "ui/binding/TieInDispatcher.h"
#include "ui/dialogs/Asking.h"
#include "ui/dialogs/ModalMessage.h"
#include "ui/lists/MonoTray.h"
#include "ui/modals/ModalStack.h"

using namespace engine;

namespace {

// Each title with its key in the players' "stats".
constexpr std::pair<const char *, const char *> statistics[] = {
    {"Source.STAT_LOGIN_STREAK_DAYS", "streak_best"},   {"Source.STAT_GAMES_WON", "wins"},
    {"Source.LONGEST_HOT_STREAK", "win_streak_best"},   {"Source.CLUB_CARDS_DRAWN", "cards_drawn"},
    {"Source.CLUB_ITEMS_COLLECTED", "items_collected"}, {"Source.CLUB_COLLECTION_COMPLETIONS", "collections"},
};

// A player without a row for this key counts as 0.
std::string statisticOf(const User &player, const char *key) {
    const auto row = player["stats"]->find(key);
    return Helpers::Grouped(row ? convert::toInt64((*row)["c"]) : 0);
}

bool offersCardBackButton() {
    return Helpers::settingInt(SettingId::SecondTopBar) == 1;
}

} // namespace

// Uses `_who` and `_isFacebook`, so both must be set before this state is entered.
struct ModalPlayerCard::StateLoading : ParentState<ModalPlayerCard> {
    void enter(const ValueMap &) override {
        ServerBase::GetPlayerCard(_m->_who->id(), _m->_isFacebook,
                                  whileIn(*this, [this](const ServerRequest::Ref &request) { _m->receive(request); }));
    }
};

// `dispatch` reads `_req`, so this state may be entered only after `receive` has stored a
// successful answer.
struct ModalPlayerCard::StateLoaded : ParentState<ModalPlayerCard> {
    void enter(const ValueMap &) override {
        _m->dispatch();
        _m->fillStats();
        _m->determineButtons();
        // Trophies of other catalogs, and those not earned yet, are left out.
        _m->_gridTrohpies->fillWith(
            (*_m->_who)["trophies"]->where("catalog", "=", "User")->where("amount", ">", 0)->sort("priority", true));
        _m->fillCardBacks();
        // Only one's own card follows later changes of the player's row; another player's card
        // stays as it was loaded.
        if (_m->isMe())
            (*_m->_who)["users"]->onUpdate.listen(_m.get(), [card = _m](const auto &) { card->updateSelf(); });
    }
};

REGISTER(ModalPlayerCard, StackableModal) {
    field("_themAvatar", &ModalPlayerCard::_themAvatar).required();
    field("_gridCardBacks", &ModalPlayerCard::_gridCardBacks).required();
    field("_gridTrohpies", &ModalPlayerCard::_gridTrohpies).required();
    field("_statsTray", &ModalPlayerCard::_statsTray).required();
    field("_onlineBall", &ModalPlayerCard::_onlineBall).required();
    field("_offlineBall", &ModalPlayerCard::_offlineBall).required();
    field("_allianceButton", &ModalPlayerCard::_allianceButton).required();
    field("_allianceButtonLabel", &ModalPlayerCard::_allianceButtonLabel).required();
    field("_friendMachine", &ModalPlayerCard::_friendMachine).required();
    field("_closeButton", &ModalPlayerCard::_closeButton).required();
    field("_changeCardBackButton", &ModalPlayerCard::_changeCardBackButton).required();
    field("_statThemAvatar", &ModalPlayerCard::_statThemAvatar).required();
    field("_statYouAvatar", &ModalPlayerCard::_statYouAvatar).required();
    field("_cardBack", &ModalPlayerCard::_cardBack).required();
    field("_thisIsYouLabel", &ModalPlayerCard::_thisIsYouLabel).required();
    // The cast picks the overload that takes an id from the two named `Make`.
    method("Make", static_cast<Ref<ModalPlayerCard> (*)(const std::string &, bool, bool)>(&ModalPlayerCard::Make));
    method("tapFriendRequest", &ModalPlayerCard::tapFriendRequest);
    method("tapMessage", &ModalPlayerCard::tapMessage);
    method("tapSendMessage", &ModalPlayerCard::tapSendMessage);
    method("tapGift", &ModalPlayerCard::tapGift);
    method("tapViewAlliance", &ModalPlayerCard::tapViewAlliance);
    method("tapBlock", &ModalPlayerCard::tapBlock);
    method("tapCardBack", &ModalPlayerCard::tapCardBack);
    state<StateLoading>("StateLoading");
    state<StateLoaded>("StateLoaded");
    state<StateMe>("StateMe");
    state<StateFriends>("StateFriends");
    state<StatePending>("StatePending");
    state<StateBlocked>("StateBlocked");
    state<StateNotFriends>("StateNotFriends");
}

Ref<ModalPlayerCard> ModalPlayerCard::Make(const std::string &userId, bool isFacebook, bool closeButton) {
    // With `isFacebook` this user is looked up by the network's id and serves only until `receive`
    // puts the real one in its place.
    return Make(MarrowenAuthorityServer::Singleton().get<User>(userId), isFacebook, closeButton);
}

Ref<ModalPlayerCard> ModalPlayerCard::Make(const std::shared_ptr<User> &who, bool isFacebook, bool closeButton) {
    const auto card = open<ModalPlayerCard>("modal/modalPlayerCard");
    // `open` may give no card, and the caller then gets the empty reference.
    if (card)
        card->make(who, isFacebook, closeButton);
    return card;
}

void ModalPlayerCard::make(const std::shared_ptr<User> &who, bool isFacebook, bool closeButton) {
    _who = who;
    _isFacebook = isFacebook;
    _closeButton->setActive(closeButton);
    toState<StateLoading>();
}

// Without the player's rows the card would show a nameless beginner.
void ModalPlayerCard::receive(const ServerRequest::Ref &request) {
    if (!request->succeeded()) {
        ModalMessage::Make(Translations::words("Source.SOMETHING_WENT_WRONG"));
        return leave();
    }
    // The request was made with the network's id, so the player's own id is taken from the answer.
    // This must come before `StateLoaded`, which reads the rows of `_who`.
    if (_isFacebook)
        _who = MarrowenAuthorityServer::Singleton().get<User>(convert::toText(request->parsed()["userid"]));
    _req = request;
    toState<StateLoaded>();
}

// Who closes it in passing leaves no gap in the stack.
void ModalPlayerCard::close() {
    if (isOnStack())
        leave();
    else
        StackableModal::close();
}

bool ModalPlayerCard::isOnStack() {
    // With no current stack the card counts as lying outside it.
    const auto stack = ModalStack::Current();
    return stack && stack->holds(this);
}

bool ModalPlayerCard::isMe() const {
    return _who->id() == Game::Me()->id();
}

void ModalPlayerCard::dispatch() {
    // One's own card shows "online" whatever the last request says.
    const bool online = isMe() || OnlineMarker::isOnline(_who->getInt("last_request"));
    const Value standing = _req->parsed()["event"];
    // A value missing from the standing counts as 0, so a player without one gets tier 0 and
    // "hasScored" is false.
    const auto number = [&](const char *key) { return standing[key].isNone() ? 0 : convert::toInt64(standing[key]); };
    const TierStanding::Tier tier{.id = int(number("tier"))};
    TieInDataSource data(ValueMap{{"pic", Helpers::imageURL(_who)},
                                  {"last_seen", Translations::words(online ? "Source.ONLINE" : "Source.OFFLINE")},
                                  {"is_me", isMe()},
                                  {"offersUpload", isMe() && SharedAvatar::canUpload()},
                                  {"hasNoClub", !_who->alliance()},
                                  {"hasScored", number("points") > 0},
                                  {"tierSprite", tier.sprite()},
                                  {"tierName", tier.name()},
                                  {"tierRank", Helpers::Grouped(number("rank"))},
                                  {"tierPoints", Helpers::Grouped(number("points"))}});
    PlayerFields::fill(data, *_who);
    processAndDispatch(data);

    // One's own picture stands in the "you" column on every card. The other one is loaded only for
    // another player, as `_themAvatar` is hidden on one's own card.
    RemoteImageLoader::LoadImage(_statYouAvatar, Helpers::imageURL(Game::Me()));
    if (!isMe())
        RemoteImageLoader::LoadImage(_statThemAvatar, Helpers::imageURL(_who));
    _themAvatar->setActive(!isMe());
    // Without a card image the sprite that is already there stays.
    if (const std::string cardBack = PlayerFields::cardImage(*_who); !cardBack.empty())
        _cardBack->setSprite(Helpers::SharedSprite(cardBack));
    _onlineBall->setActive(online);
    _offlineBall->setActive(!online);
    const auto club = _who->alliance();
    _allianceButton->object().setActive(club != nullptr);
    // Whether the card is on the stack is looked up here, when the data have arrived, so a caller
    // that wants the button to work must have pushed the card by then.
    _allianceButton->setInteractable(isOnStack());
    _allianceButtonLabel->setText(club ? club->name() : "");
}

void ModalPlayerCard::fillStats() {
    ValueList lines;
    // The lines appear in the order of `statistics`. Both amounts are always filled in; "isMe"
    // lets `ChickletPlayerCardStat` blank the first one.
    for (const auto &[title, key] : statistics)
        lines.add(ValueMap{{"name", Translations::words(title)},
                           {"amount", statisticOf(*_who, key)},
                           {"amountYou", statisticOf(*Game::Me(), key)},
                           {"isMe", isMe()}});
    _statsTray->clear();
    _statsTray->fillWith(lines);
}

void ModalPlayerCard::fillCardBacks() {
    const auto owned = (*_who)["card_backs"]->where("owned", "=", 1)->rows();
    // Stores the new number and compares it with the former one, so the grid is built again only
    // when the number has changed: from 3 to 4 it is, from 4 to 4 it isn't. The count starts at 0,
    // so a player without card backs leaves the grid untouched.
    if (std::exchange(_cardbackCount, owned.size()) == owned.size())
        return;
    _gridCardBacks->clear();
    _gridCardBacks->fillWith(owned);
}

void ModalPlayerCard::determineButtons() {
    // The button and the label never show together. On one's own card outside the stack, with the
    // setting at 1, neither does.
    _changeCardBackButton->setActive(isMe() && offersCardBackButton() && isOnStack());
    _thisIsYouLabel->setActive(isMe() && !offersCardBackButton());
    const Friendship relation = Helpers::FriendshipWith(_who->id());
    // One's own card is told apart first, so the relation doesn't matter there. Both `Asked` and
    // `Pending` lead to the same state, whichever side the request came from.
    if (isMe())
        _friendMachine->toState<StateMe>();
    else if (relation == Friendship::Blocked)
        _friendMachine->toState<StateBlocked>();
    else if (relation == Friendship::Asked || relation == Friendship::Pending)
        _friendMachine->toState<StatePending>();
    else if (relation == Friendship::Friend)
        _friendMachine->toState<StateFriends>();
    else
        _friendMachine->toState<StateNotFriends>();
}

// The statistics, trophies and buttons stay as `StateLoaded` set them.
void ModalPlayerCard::updateSelf() {
    dispatch();
    fillCardBacks();
}

void ModalPlayerCard::tapFriendRequest() {
    if (!_friendMachine->isIn<StateNotFriends>())
        return;
    // Given for both outcomes, so that the buttons follow the actual relation again once the
    // server has answered, even if the request failed.
    const auto answered = [this](const auto &) { determineButtons(); };
    ServerBase::FriendListAsk(_who->id(), Asking::successOrMessage(*this, answered, answered));
    // Set without waiting for the answer, so a second tap meets the check above and sends nothing.
    _friendMachine->toState<StatePending>();
}

void ModalPlayerCard::tapMessage() {
    const auto composer = ModalMessageCompose::Make(_who->id());
    if (isOnStack())
        ModalStack::Show(composer);
}

void ModalPlayerCard::tapGift() {
    ModalGiftQuickPick::Make(_who->id(), ModalGiftQuickPick::NoPiece);
}

void ModalPlayerCard::tapViewAlliance() {
    // `dispatch` hides the button of a player without a club, but the club is asked for anew at
    // the tap and may be null by then.
    if (const auto club = _who->alliance())
        ModalStack::Show(ModalAllianceCard::Make(club->id()));
}

void ModalPlayerCard::tapBlock() {
    Asking::confirm(*this, Translations::words("Source.BLOCK_THIS_PLAYER"), [this] { doBlock(); });
}

void ModalPlayerCard::doBlock() {
    // Unlike the friend request, this passes a handler for success alone. The card closes because
    // its buttons no longer fit a blocked player.
    const auto blocked = [this](const auto &) {
        ModalMessage::Make(Translations::words("Source.PLAYER_BLOCKED"));
        leave();
    };
    ServerBase::FriendListBlock(_who->id(), Asking::successOrMessage(*this, blocked));
}

void ModalPlayerCard::tapCardBack() {
    if (isOnStack() && !SharedAvatar::isOnlyShown(object()))
        ModalStack::Show(ModalCardBacks::Make());
}
