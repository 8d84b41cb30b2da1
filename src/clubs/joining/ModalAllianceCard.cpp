/*
 * Opens a club's card, asks the server for its standing and then fills the view. Make sets the id
 * and the club object before it enters StateLoading; a successful answer leads to StateActive,
 * which hands the standing to show, and a failed one closes the card. Joining from here ends in
 * ChickletAllianceSearch::AfterJoin, as it does from the search list.
 */
#include "clubs/joining/ModalAllianceCard.h"

#include "clubs/joining/ChickletAllianceSearch.h"
#include "clubs/joining/ClubCrest.h"
#include "clubs/membership/Alliance.h"
#include "contract/Clubs.h"
#include "core/config/Settings.h"
#include "core/contexts/Game.h"
#include "core/states/WhileIn.h"
#include "core/values/Conversion.h"
#include "core/values/Formatting.h"
#include "data/player/User.h"
#include "data/rows/MarrowenAuthorityServer.h"
#include "data/rows/MarrowenRow.h"
#include "data/rows/MarrowenRowSet.h"
#include "data/tables/LocalizationLoader.h"
#include "engine/object/Register.h"
#include "engine/text/Text.h"
#include "engine/ui/Button.h"
#include "server/commands/catalogue/ClubCommands.h"
#include "ui/dialogs/Asking.h"
#include "ui/lists/MonoTray.h"
#include "ui/text/RichTextExtensions.h"

using namespace engine;

struct ModalAllianceCard::StateActive : ParentState<ModalAllianceCard> {
    void enter(const ValueMap &parameters) override { _m->show(parameters["standing"]); }
};

struct ModalAllianceCard::StateLoading : ParentState<ModalAllianceCard> {
    void enter(const ValueMap &) override {
        const auto show = [this](const ServerRequest::Ref &answer) {
            // Only the standing travels to the next state as a parameter. Name, members and
            // trophies are read from the club object in show, so not before the answer is there.
            if (answer->succeeded())
                toState<StateActive>({{"standing", answer->parsed()["rank"]}});
            else
                _m->leave();
        };
        ServerBase::AllianceQuickView(_m->_clubId, whileIn(*this, Asking::orMessage(show)));
    }
};

REGISTER(ModalAllianceCard, StackableModal) {
    field("_clubDescriptionText", &ModalAllianceCard::_clubDescriptionText).required();
    field("_membersTray", &ModalAllianceCard::_membersTray).required();
    field("_gridTrophies", &ModalAllianceCard::_gridTrophies).required();
    field("_buttonJoinClub", &ModalAllianceCard::_buttonJoinClub).required();
    field("_joinClub", &ModalAllianceCard::_joinClub).required();
    method("Make", &ModalAllianceCard::Make);
    method("tapJoinClub", &ModalAllianceCard::tapJoinClub);
    state<StateLoading>("StateLoading");
    state<StateActive>("StateActive");
}

Ref<StackableModal> ModalAllianceCard::Make(const std::string &clubId) {
    const auto card = open<ModalAllianceCard>("modal/ModalAllianceCard");
    if (!card)
        return nullptr;
    // Both must be set before the state changes: StateLoading sends the id, and show reads the
    // club without checking it.
    card->_clubId = clubId;
    card->_club = MarrowenAuthorityServer::Singleton().get<Alliance>(clubId);
    card->toState<StateLoading>();
    return card;
}

void ModalAllianceCard::show(const Value &standing) {
    const auto members = _club->getRowSet("members");
    const std::string description = _club->description();
    const auto rank = reading::as<std::int64_t>(standing["rank"]);
    // The description is written by players, so it goes in as plain text and not through the
    // dispatched values below.
    RichTextExtensions::SetPlainText(
        _clubDescriptionText,
        description.empty() ? LocalizationLoader::GetLocalized("Source.NO_PUBLIC_DESCRIPTION") : description);
    // A club with 12 members where 50 are allowed shows 12/50. A rank of 0 or less means no place
    // in the standings and becomes a dash.
    processAndDispatch(
        ValueMap{{"title", _club->name()},
                 {"crest", crestOfClub(Helpers::ToInt32(_clubId))},
                 {"memberCount", std::to_string(members->count()) + "/" + Helpers::settingString("alliance_size")},
                 {"rank", rank > 0 ? Helpers::Grouped(rank) : "–"},
                 {"score", Helpers::Grouped(reading::as<std::int64_t>(standing["score"]))}});
    _membersTray->fillWith(members->rows());
    _gridTrophies->fillWith(_club->getRowSet("trophies")->sort("priority", true));
    _buttonJoinClub->setActive(takesThePlayer());
}

bool ModalAllianceCard::takesThePlayer() const {
    // Stricter than the button in the search list: here it is hidden altogether unless the player
    // has no club, the rule is Open and a seat is left. Passcode clubs therefore can't be joined
    // from the card.
    return !Game::Me()->alliance() && _club->joinRules() == JoinRule::Open &&
           int(_club->getRowSet("members")->count()) < Helpers::settingInt("alliance_size");
}

void ModalAllianceCard::tapJoinClub() {
    // Blocks a second request until the answer to the first one.
    _joinClub->setInteractable(false);
    ServerBase::AllianceJoin(Helpers::ToInt32(_clubId), "", [card = Ref(this)](const ServerRequest::Ref &request) {
        // The card may be gone when the answer comes, so it is checked before each use. AfterJoin
        // runs in either case, since the player has to learn the result even then.
        if (card)
            card->_joinClub->setInteractable(true);
        if (card && request->succeeded())
            card->leave();
        ChickletAllianceSearch::AfterJoin(request);
    });
}
