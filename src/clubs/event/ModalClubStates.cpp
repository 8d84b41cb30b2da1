// The states of `ModalClub`, and what reaches into them: the stacks and the items.
#include "clubs/event/ModalClub.h"

#include "clubs/draws/ClubDraws.h"
#include "clubs/draws/ClubStacks.h"
#include "clubs/draws/DrawAreaMachine.h"
#include "clubs/draws/DrawCallLeader.h"
#include "clubs/event/ClubCollection.h"
#include "clubs/event/CollectionTurnInMachine.h"
#include "clubs/membership/Alliance.h"
#include "clubs/rules/ModalClubExpired.h"
#include "contract/EventType.h"
#include "core/contexts/Game.h"
#include "core/creation/Content.h"
#include "core/states/WhileIn.h"
#include "core/values/Conversion.h"
#include "core/values/Formatting.h"
#include "data/player/User.h"
#include "data/rows/MarrowenRowSet.h"
#include "data/tables/LocalizationLoader.h"
#include "data/tables/TypeRow.h"
#include "data/tables/TypeSelect.h"
#include "engine/draw/Image.h"
#include "engine/object/Register.h"
#include "engine/object/Scene.h"
#include "engine/text/Text.h"
#include "engine/ui/Button.h"
#include "engine/ui/DropDown.h"
#include "game/cards/NumSuit.h"
#include "game/views/SharedCard.h"
#include "server/commands/catalogue/ClubCommands.h"
#include "ui/dialogs/ModalMessage.h"
#include "ui/lists/MonoTray.h"
#include "ui/text/RichTextExtensions.h"

#include <algorithm>

using namespace engine;

namespace {

// A missing row and a value of 0 both give 1, the lowest card. The constructor of `ClubStack`
// relies on this when it clamps.
int rankOnStack(int stackId) {
    const auto row = (*Game::Me())["club_stacks"]->get({stackId});
    return std::max(1, row ? row->getInt("value") : 0);
}

// More completions first; of equals, whoever was done first.
bool sortMembers(const MarrowenRowSet::Row &x, const MarrowenRowSet::Row &y) {
    // Negating the count turns the ascending order round. Members with 3 completions at 400, 3 at
    // 500 and 1 at 100 become (-3, 400), (-3, 500) and (-1, 100), and stay in that order.
    const auto order = [](const MarrowenRow &member) {
        return std::pair(-member.getInt("collection_completions"), member.getInt("event_first_completion"));
    };
    return order(*x) < order(*y);
}

} // namespace

// The top card of one suit. What it shows may lag behind the player's row while a card is on its way to it.
class ModalClub::ClubStack {
public:
    // `_value` is worked out from `_stack`, so the fields must stay declared in this order.
    ClubStack(Suit suit, const Object &container) : _suit(suit), _stack(int(suit) + 1), _value(rankOnStack(_stack)) {
        // Friendly draws are on the stack already, and are still to be replayed.
        for (const auto &draw : ClubDraws::friendly())
            if (draw.stack == _stack)
                _value = std::clamp(draw.value - 1, 1, _value);
        _art = SharedCard::Make(suit, _value, true);
        _art->setContainer(container);
    }

    // Takes the new value without showing it, so that the art can follow when a card has landed.
    void refreshValue() { _value = rankOnStack(_stack); }
    void refeshArt() const { _art->updateCardValue(NumSuit(_value, _suit)); }
    void forceValue(int value) {
        _value = value;
        refeshArt();
    }
    // Called by hand and not from a destructor: the vector copies its elements as it grows, and
    // the copies share one `_art`, which would be destroyed with the first of them.
    void dispose() const {
        if (_art)
            _art->object().destroy();
    }

private:
    Suit _suit;
    int _stack;
    int _value;
    Ref<SharedCard> _art;
};

// --- The states ---

struct ModalClub::StateActive : ParentState<ModalClub> {
    // Relies on what `gotInfo` has checked: there is an event, the player has a club, and `rank`
    // is a map.
    void enter(const ValueMap &) override {
        // Only a developer with a positive `force_club` sees another collection. With 0, the
        // event's own one is shown.
        const int collection = _m->_devFlag && _m->_forceCollection > 0 ? _m->_forceCollection : _m->_event->subType();
        const Value standing = _m->_info->parsed()["rank"];
        _m->_clubRank->setText(Helpers::Grouped(Helpers::ToInt32(standing["rank"])));
        _m->_clubScore->setText(Helpers::Grouped(Helpers::ToInt32(standing["score"])));
        setupDrawStacks();
        showCollection(collection);
        fillLeaders();
        _m->showClock(true);
        // Also reaches the turn-in machine after a reload, and so moves it on to the new week.
        _m->_turnInMachine->setStartState(_m->_event);
        _m->_drawMachine->object().setActive(true);
        // Started after the stacks are filled, because draws are replayed onto them. Whenever the
        // draw area comes to rest, lifted cards and news get their turn.
        _m->_drawMachine->init(whileIn(*this, [this] { _m->movePendingCC(); }));
        _m->_unlockTopBar();
    }

    void exit() override {
        // A reload enters this state again and makes new cards in the same containers, so the old
        // ones have to go.
        for (const ClubStack &stack : _clubStacks)
            stack.dispose();
    }

    // The clock's text is written only when the number changes, and -1 makes sure of the first
    // frame. For the end of the week, `_toldOfEnd` is tested last: it is set only when nothing
    // else holds the message back, so a locked or covered screen still gets it later.
    void onFrame() override {
        if (const int left = _m->_event->timeLeft(); std::exchange(_timeShown, left) != left)
            _m->_eventTimeLeft->setText(Helpers::TimeToHuman(left, 2, true));
        // A draw or a turn-in comes to its end first, and so does a visit to another screen.
        if (!_m->_event->running() && _m->_locks <= 0 && _m->_inFront && !std::exchange(_toldOfEnd, true))
            ModalMessage::Make(LocalizationLoader::GetLocalized("Source.CLUB_WEEK_OVER"))->then(this, [this] {
                // Goes back to loading, which looks up the event that runs by then.
                _m->reset();
            });
    }

    void setupDrawStacks() {
        for (int suit = 0; suit < clubStacks; ++suit)
            _clubStacks.emplace_back(Suit(suit), _m->_drawStacks[std::size_t(suit)]);
    }

    void showCollection(int id) {
        // The amounts belong to the running week even when a developer looks at another
        // collection.
        _collection = ClubCollection(id, _m->_event->schedulerId());
        const auto type = TypeSelect::Select("club_collections", id);
        _m->_collectionName->setText(type ? type->getString("name") : "");
        fillCollectionItems();
    }

    void fillCollectionItems() {
        // Goes only as far as both lists reach; slots beyond the items stay as they are.
        for (std::size_t i = 0; i < std::min(_collection.items().size(), _m->_collectionItems.size()); ++i) {
            const TypeRow &item = *_collection.items()[i];
            const Object &slot = _m->_collectionItems[i];
            const int amount = _collection.amount(item);
            slot->setActive(true);
            const auto image = slot->component<Image>();
            Helpers::SetContent(image, item.getString("sprite"));
            // An item not yet owned is shown at half strength with "x0", one owned three times at
            // full strength with "x3".
            image->setAlpha(amount > 0 ? 1 : 0.5f);
            slot->componentBelow<Text>()->setText("x" + std::to_string(amount));
        }
    }

    // Lists only members who completed a collection in this week; a row left from an earlier week
    // drops out by its `schedule_id`.
    void fillLeaders() {
        auto leaders = (*Game::Me()->alliance())["members"]
                           ->where("schedule_id", "=", _m->_event->schedulerId())
                           ->where("collection_completions", ">", 0)
                           ->sort("event_score", true);
        // Stable, so members equal in completions and in time keep the order by `event_score` from
        // above.
        std::ranges::stable_sort(leaders, sortMembers);
        _m->_gridLeaders->clear();
        _m->_gridLeaders->fillWith(leaders);
        _m->_gridLeaders->setFilling(false);
    }

    ClubCollection _collection;
    std::vector<ClubStack> _clubStacks; // by suit
    int _timeShown = -1;
    bool _toldOfEnd = false;
};

// No club event is known, or the server didn't tell how the club stands in it.
struct ModalClub::StateNoEvent : ParentState<ModalClub> {
    void enter(const ValueMap &) override {
        _m->showClock(false);
        _m->_drawMachine->object().setActive(false);
        // Null sets the machine's week to 0, so items of the last week no longer count for it.
        _m->_turnInMachine->setStartState(nullptr);
        dropLiftedCards();
        _m->_unlockTopBar();
        // Asks for the schedule only when no event is known. If there is one and the answer lacked
        // the standing, a new schedule wouldn't help.
        if (const auto schedule = Game::Context<EventSync>(); schedule && !_m->_event)
            schedule->updateEvents();
    }

    // Loads again only for an event other than the one just tried. Without that comparison, an
    // event for which the server gives no standing would make the screen reload over and over.
    void onFrame() override {
        if (const auto event = EventSync::Current(EventType::ClubCollection); event && event != _m->_event)
            _m->reset();
    }
};

// Items of an earlier week are traded in before this one is shown. Those of a later one are there when the clock was
// put back, and stay.
struct ModalClub::StateClearExpired : ParentState<ModalClub> {
    void enter(const ValueMap &) override {
        // With week 12 running, items of week 11 are expired and those of 13 are not.
        const auto expired =
            (*Game::Me())["club_collection_items"]->where("schedule_id", "<", _m->_event->schedulerId());
        // Goes by the amounts and not by the rows: only when something is left to trade in does
        // the player get to see a dialog, and the screen opens after it.
        if (expired->sum("amount") > 0) {
            dropLiftedCards();
            ModalClubExpired::Make()->then(this, [this] { toState<StateActive>(); });
            return;
        }
        // Rows with nothing left in them are cleared without a word, and the screen doesn't wait
        // for the answer.
        if (expired->count() > 0)
            Server::ClubCollectionScrap(nullptr);
        toState<StateActive>();
    }
};

struct ModalClub::StateLoading : ParentState<ModalClub> {
    // The answer is only kept here. `onFrame` acts on it once the screen is in front, and as
    // `gotInfo` always changes the state, it does so once.
    void enter(const ValueMap &) override {
        Server::ClubInfo(whileIn(*this, [this](const ServerRequest::Ref &answer) { _answer = answer; }));
    }

    // Replayed draws and news would lie in front of a screen that the player has opened meanwhile.
    void onFrame() override {
        if (_answer && _m->_inFront)
            gotInfo(_answer);
    }

    void gotInfo(const ServerRequest::Ref &answer) {
        _m->_info = answer;
        // Read when the answer is used and not when it was asked for, since the week may have
        // changed in between.
        _m->_event = EventSync::Current(EventType::ClubCollection);
        const Value leader = answer->parsed()["leader"][0];
        // The later states use the event, the club and the standing without checking them again,
        // so each must be there before going on.
        if (!_m->_event || !Game::Me()->alliance() || !answer->parsed()["rank"].isMap() || !leader.isMap()) {
            toState<StateNoEvent>();
            return;
        }
        _m->_leaderArea->gotMembers();
        // A leader with a score of 0 hasn't earned the place, which is then shown as vacant.
        RichTextExtensions::SetPlainText(_m->_leadingClub, Helpers::ToInt32(leader["score"]) != 0
                                                               ? leader["name"]
                                                               : LocalizationLoader::GetLocalized("Source.VACANT"));
        toState<StateClearExpired>();
    }

    ServerRequest::Ref _answer;
};

// --- The screen ---

REGISTER(ModalClub, StackableModal) {
    field("_drawingCard", &ModalClub::_drawingCard).required();
    field("_drawRolloutArea", &ModalClub::_drawRolloutArea).required();
    field("_gridLeaders", &ModalClub::_gridLeaders).required();
    field("_eventTimeLeft", &ModalClub::_eventTimeLeft).required();
    field("_clubRank", &ModalClub::_clubRank).required();
    field("_clubScore", &ModalClub::_clubScore).required();
    field("_leadingClub", &ModalClub::_leadingClub).required();
    field("_collectionName", &ModalClub::_collectionName).required();
    field("_collectionItems", &ModalClub::_collectionItems);
    field("_drawStacks", &ModalClub::_drawStacks);
    field("_leaderArea", &ModalClub::_leaderArea).required();
    field("_drawMachine", &ModalClub::_drawMachine).required();
    field("_turnInMachine", &ModalClub::_turnInMachine).required();
    field("_buttonShop", &ModalClub::_buttonShop).required();
    field("_clubInfoButton", &ModalClub::_clubInfoButton).required();
    field("_currentTournamentButton", &ModalClub::_currentTournamentButton).required();
    // May be absent from the prefab; `make` removes it where it is present.
    field("_collectionSetDropDownChoice", &ModalClub::_collectionSetDropDownChoice);
    method("Make", &ModalClub::Make);
    method("isAtRest", &ModalClub::isAtRest);
    method("reset", &ModalClub::reset);
    method("sendDispatch", &ModalClub::sendDispatch);
    method("tapPlay", &ModalClub::tapPlay);
    method("tapClubShop", &ModalClub::tapClubShop);
    method("tapMembers", &ModalClub::tapMembers);
    method("tapViewTournament", &ModalClub::tapViewTournament);
    method("tapCollectionHelp", &ModalClub::tapCollectionHelp);
    method("tapStackHelp", &ModalClub::tapStackHelp);
    method("tapSendGift", &ModalClub::tapSendGift);
    method("tapCollectionSetChangeDropdown", &ModalClub::tapCollectionSetChangeDropdown);
    state<StateLoading>("StateLoading");
    state<StateClearExpired>("StateClearExpired");
    state<StateActive>("StateActive");
    state<StateNoEvent>("StateNoEvent");
}

// Can be called from any state. Coming from `StateActive`, its `exit` clears the cards away first.
void ModalClub::reset() {
    toState<StateLoading>();
}

// Each modal in the scene has to be a `StackableModal`; a single box of another kind means that
// the player is busy with it.
bool ModalClub::isAtRest() const {
    const auto isPage = [](const Ref<MonoModal> &modal) { return modal.as<StackableModal>().exists(); };
    // A message box isn't among the `OpenModals`.
    return isIn<StateActive>() && !isPaused() && !_takingOverCard && _inFront &&
           std::ranges::all_of(Scene::all<MonoModal>(), isPage);
}

// --- Stacks and items ---

std::shared_ptr<ModalClub::StateActive> ModalClub::active() const {
    // Null in the other states, which is what makes the methods below do nothing while the screen
    // loads. The shared pointer keeps the state alive while a caller works on it.
    return std::dynamic_pointer_cast<StateActive>(state());
}

// With false the stacks know their new values but still show the old ones, until
// `refreshClubStackArt` is called.
void ModalClub::refreshClubStackValues(bool andUpdateArt) {
    if (const auto state = active())
        std::ranges::for_each(state->_clubStacks, &ClubStack::refreshValue);
    if (andUpdateArt)
        refreshClubStackArt();
}

void ModalClub::refreshClubStackArt() {
    if (const auto state = active())
        std::ranges::for_each(state->_clubStacks, &ClubStack::refeshArt);
}

void ModalClub::forceStack(int stackId, int value) {
    // Id 3 is the stack at index 2. Ids of 0 or above `clubStacks` are ignored.
    if (const auto state = active(); state && stackId >= 1 && stackId <= clubStacks)
        state->_clubStacks[std::size_t(stackId - 1)].forceValue(value);
}

void ModalClub::forceUpdatedStacks() {
    refreshClubStackValues(true);
}

// Fills the slots even while updates are paused, so that a landing item can show its new amount.
// The listener on the rows goes through `doFillCollectionItems`, which respects the pause.
void ModalClub::fillCollectionItems() {
    if (const auto state = active())
        state->fillCollectionItems();
}

void ModalClub::doFillCollectionItems() {
    if (!_collectionItemUpdatePaused)
        fillCollectionItems();
}

void ModalClub::sendDispatch(int overriddenCollectionId) {
    // Replaces the collection of the state, so `tapSendGift` offers from the overriding one too,
    // until the next reload.
    if (const auto state = active(); state && Game::Me()->isDev() && overriddenCollectionId > 0)
        state->showCollection(overriddenCollectionId);
}

void ModalClub::tapSendGift(int index) {
    // The cast turns a negative index into a huge one, so this one comparison rejects both ends.
    if (const auto state = active(); state && std::size_t(index) < state->_collection.items().size())
        state->_collection.offer(state->_collection.items()[std::size_t(index)]);
}
