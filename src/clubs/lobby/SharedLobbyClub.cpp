/*
 * Two things drive the tile: the amount in the club draws row, which picks the state and so
 * whether a copy of the card lies there, and a tap, which lifts the cards and then opens the
 * club's screen. Every movement of a tap is counted in _threads, and the last to end opens the
 * screen. Lifted cards are registered by name for that screen and also kept in _lifted, so that
 * leftovers can be destroyed when it is through or the tile goes.
 */
#include "clubs/lobby/SharedLobbyClub.h"

#include "clubs/draws/LiftedCards.h"
#include "clubs/event/ModalClub.h"
#include "clubs/joining/ModalAllianceSearch.h"
#include "clubs/lobby/SharedJoinClubRollout.h"
#include "contract/Currency.h"
#include "core/contexts/Game.h"
#include "core/creation/Creation.h"
#include "core/effects/SequenceSteps.h"
#include "core/values/Formatting.h"
#include "data/player/User.h"
#include "data/rows/MarrowenRow.h"
#include "data/rows/MarrowenRowSet.h"
#include "engine/object/Register.h"
#include "engine/object/Scene.h"
#include "engine/object/Waiting.h"
#include "engine/text/Text.h"
#include "events/schedule/EventSync.h"
#include "social/lobby/ModalLobby.h"
#include "ui/animation/ABAnimation.h"
#include "ui/modals/ModalStack.h"

using namespace engine;

struct SharedLobbyClub::StateCooldown : ParentState<SharedLobbyClub> {
    void enter(const ValueMap &) override {
        // Nothing else moves the tile out of this state by the amount, so it has to look again
        // itself.
        after(3, this, [this] { _m->detectState(); });
    }
};

struct SharedLobbyClub::StatePendingCard : ParentState<SharedLobbyClub> {
    void enter(const ValueMap &) override {
        _art = SceneObject::copy(_m->_pendingClubCard, _m->_pendingClubCard->parent());
        _art->setName("drawCard");
        _art->setActive(true);
        // The copy has just joined the same board and could otherwise cover the counter.
        _m->_clubActionCounter->toFront();
    }
    void exit() override {
        // Null once lift has given the card away; it then belongs to the flight and must outlive
        // this state.
        if (_art)
            _art->destroy();
    }
    void lift(const std::function<void()> &callback) {
        // Emptied before the state changes below, as exit would otherwise destroy the card in
        // flight.
        const Object card = std::exchange(_art, nullptr);
        _m->handOver(LiftedCards::own, card);
        Sequence lifting = Sequence::make();
        Helpers::AppendLayer(lifting, card, CanvasManager::Layer::TopMost);
        // Tied to the tile and not to this state, which is left long before the card has arrived.
        lifting.append(scale(card, 1.5f, 0.5f)).call(_m.get(), callback);
        // At once: a change of the amount in mid-air must not bring a second card.
        toState<StateCooldown>();
    }

    Object _art;
};

REGISTER(SharedLobbyClub, MonoStateMachine) {
    field("_pendingDraws", &SharedLobbyClub::_pendingDraws);
    field("_pendingClubCard", &SharedLobbyClub::_pendingClubCard).required();
    field("_clubActionCounter", &SharedLobbyClub::_clubActionCounter).required();
    field("_clubActionsText", &SharedLobbyClub::_clubActionsText).required();
    field("_clubTimeLeft", &SharedLobbyClub::_clubTimeLeft).required();
    field("_joinClubRolloutArea", &SharedLobbyClub::_joinClubRolloutArea).required();
    method("tapClub", &SharedLobbyClub::tapClub);
    state<StateNoCard>("StateNoCard");
    state<StatePendingCard>("StatePendingCard");
    state<StateCooldown>("StateCooldown");
}

Ref<SharedLobbyClub> SharedLobbyClub::Make() {
    const auto tile = Helpers::create<SharedLobbyClub>("shared/sharedLobbyClub");
    if (tile)
        tile->make();
    return tile;
}

void SharedLobbyClub::make() {
    const auto me = Game::Me();
    keepPendingCards(me->personal()->getInt("pending_draw_count"));
    inviteIfClubless();
    listen(me->getRowSet("users")->onUpdate, [this](const auto &) { inviteIfClubless(); });

    _pendingClubCard->setActive(false);
    // Created when the player has none yet, so that _draws can be listened to and read without a
    // null check.
    _draws = me->getRowSet("currencies")->getOrCreate({Currency::ClubDraws});
    listen(_draws->onUpdate, [this](const auto &) { updateCounter(); });
    updateCounter();
}

void SharedLobbyClub::keepPendingCards(int count) {
    // Destroys the cards from place count on: of four, a count of 1 leaves place 0 and removes 1
    // to 3. A negative count acts as 0, and one beyond the size removes nothing.
    for (auto place = std::size_t(std::max(0, count)); place < _pendingDraws.size(); ++place)
        if (_pendingDraws[place])
            _pendingDraws[place]->destroy();
}

void SharedLobbyClub::inviteIfClubless() {
    // Runs at every update of the "users" rows, so an invitation that already hangs there must not
    // get a second one on top.
    if (Game::Me()->alliance() || _invitation)
        return;
    destoryPendingCards();
    _invitation = SharedJoinClubRollout::Make();
    _invitation->object().setParent(_joinClubRolloutArea, false);
}

void SharedLobbyClub::updateCounter() {
    const int draws = _draws->getInt("amount");
    _clubActionCounter->setActive(draws > 0);
    _clubActionsText->setText(std::to_string(draws));
    // During the cooldown just the number follows the amount; a new card has to wait until the
    // state's own timer looks.
    if (!isIn<StateCooldown>())
        detectState();
}

void SharedLobbyClub::detectState() {
    if (_draws->getInt("amount") <= 0)
        toState<StateNoCard>();
    else if (!isIn<StatePendingCard>())
        toState<StatePendingCard>();
}

void SharedLobbyClub::onFrame() {
    MonoStateMachine::onFrame();
    _clubTimeLeft->object().setActive(!_invitation); // which lies over it
    const auto week = EventSync::Current(EventType::ClubCollection);
    // The exchange stores the new value and hands back the one last shown, so the text is built
    // only when the seconds have changed. The initial -1 makes the first frame write it.
    if (week && std::exchange(_shownSeconds, week->timeLeft()) != week->timeLeft())
        _clubTimeLeft->setText(Helpers::TimeToHuman(_shownSeconds, 2, true));
}

void SharedLobbyClub::onDestruction() {
    MonoStateMachine::onDestruction();
    discardLifted();
}

// --- Into the club ---

void SharedLobbyClub::tapClub() {
    if (!Game::Me()->alliance())
        return ModalStack::Show(ModalAllianceSearch::Make());
    // Cards of an earlier tap are still moving, and their end will open the screen.
    if (_threads > 0)
        return;
    // The tap itself holds one count, so that no lift can open the screen before all have been
    // counted. With two pending draws and the own card the count reaches 4, endThread below makes
    // it 3, and the three flights bring it to 0. Without cards the screen opens at once.
    _threads = 1;
    const auto lobby = Scene::first<ModalLobby>();
    _unlockLobby = lobby ? lobby->interactabilityPause() : nullptr;
    // Bounded by the names too, since each lifted card is handed over under the name for its
    // place.
    for (std::size_t place = 0; place < std::min(_pendingDraws.size(), std::size(LiftedCards::friendly)); ++place)
        if (_pendingDraws[place])
            liftPendingDraw(place);
    if (const auto withCard = std::dynamic_pointer_cast<StatePendingCard>(state())) {
        ++_threads;
        withCard->lift([this] { endThread(); });
    }
    endThread();
}

void SharedLobbyClub::handOver(const std::string &name, const Object &card) {
    ABAnimation::PRegister(name, card);
    _lifted[name] = card;
}

void SharedLobbyClub::liftPendingDraw(std::size_t place) {
    ++_threads;
    const Object &card = _pendingDraws[place];
    card->transform().setAngle(0);
    handOver(LiftedCards::friendly[place], card);
    Sequence lifting = Sequence::make();
    // Staggers the cards: place 0 leaves at once, place 2 after 0.2.
    lifting.wait(0.1f * float(place));
    Helpers::AppendLayer(lifting, card, CanvasManager::Layer::TopMost);
    lifting.append(Helpers::DOSizeDeltaFixed(card, {100, 150}, 0.25f)).call(this, [this] { endThread(); });
}

void SharedLobbyClub::endThread() {
    if (--_threads > 0)
        return;
    if (_unlockLobby)
        after(1, this, std::exchange(_unlockLobby, nullptr));
    const auto screen = ModalClub::Make();
    if (!screen)
        return discardLifted();
    screen->then(this, [this] { discardLifted(); });
    ModalStack::Show(screen);
}

// What the club's screen hasn't used up would hang in front of everything for good.
void SharedLobbyClub::discardLifted() {
    // The map is emptied before the loop, so a later call, as from onDestruction, finds nothing
    // left to destroy twice.
    for (const auto &[name, card] : std::exchange(_lifted, {})) {
        ABAnimation::PDeregister(name);
        if (card)
            card->destroy();
    }
}
