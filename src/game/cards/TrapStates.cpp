#include "game/cards/TrapStates.h"

#include "game/cards/CardShow.h"
#include "game/cards/PlayPile.h"
#include "game/table/MoveHistory.h"
#include "game/table/PlayArea.h"

void PlayCard::PlayableState::playWrapper() {
    _m->leaveTable();
    show().flyToPile(_m->coinsLanding());
}

void PlayCard::PlayableState::shotWrapper() {
    _m->leaveTable();
    show().shootDown(_m->coinsLanding());
}

// --- Balloon ---

void PlayCard::StateIncrement::enter() {
    show().showTrap(_m->_trap);

    const int increment = _m->drift();
    const auto driftUnlessOwn = [this](int by) {
        return [this, by](const std::shared_ptr<PlayCard> &card) {
            if (card.get() != _m.get())
                driftBy(by);
        };
    };
    MoveHistory &history = game().moveHistory();
    _listeners.push_back(game().playArea().onCardPlayed.add(this, driftUnlessOwn(increment)));
    _listeners.push_back(history.onPlayUndo.add(this, driftUnlessOwn(-increment)));
    _listeners.push_back(game().playPile().onCardCovered.add(this, [this, increment](int) { driftBy(increment); }));
    _listeners.push_back(history.onDrawUndo.add(this, [this, increment] { driftBy(-increment); }));
}

void PlayCard::StateIncrement::play() {
    playWrapper();
    pop();
}

void PlayCard::StateIncrement::playShot() {
    shotWrapper();
    pop();
}

void PlayCard::StateIncrement::driftBy(int increment) {
    _m->updateCardNum(Rank::step(_m->rank(), increment));
    show().balloonDrifts();
}

void PlayCard::StateIncrement::pop() {
    show().balloonPops();
    _listeners.clear();
}

// --- Key ---

void PlayCard::StateKey::enter() {
    game().playArea().registerKey(_m->id());
    show().showTrap(Trap::Key);
}

void PlayCard::StateKey::play() {
    turn([this] { playWrapper(); });
}

void PlayCard::StateKey::playShot() {
    turn([this] { shotWrapper(); });
}

void PlayCard::StateKey::turn(Callback leave) {
    game().playArea().awaitKey(_m->id());
    show().turnKey(std::move(leave), [this] { game().playArea().playKey(_m->id()); });
}

// --- Lock ---

void PlayCard::StateLock::enter() {
    lockCard();
    PlayArea &table = game().playArea();
    _listeners.push_back(table.onUnlockEvent.add(this, [this] { unlockCard(); }));
    _listeners.push_back(table.onLockEvent.add(this, [this] { lockCard(); }));
}

void PlayCard::StateLock::play() {
    _listeners.clear();
    playWrapper();
}

void PlayCard::StateLock::playShot() {
    _listeners.clear();
    shotWrapper();
}

void PlayCard::StateLock::unlockCard() {
    _opening = std::make_shared<bool>();
    show().lockBurns();
    game().after(0.5f, _opening, [this] { show().lockBursts(); });
    game().after(1.5f, _opening, [this] {
        _m->_locked = false;
        show().showTrap(Trap::None);
    });
}

void PlayCard::StateLock::lockCard() {
    _opening.reset();
    _m->_locked = true;
    show().showTrap(Trap::Lock);
}

// --- Horse ---

void PlayCard::StateDoublePlay::enter() {
    _m->_carriesHorse = true;
    show().showTrap(Trap::Horse);
}

void PlayCard::StateDoublePlay::play() {
    if (_m->_carriesHorse) {
        show().copyFliesToPile();
        return chaseHorse();
    }
    playWrapper();
    toState<StateDefault>();
}

void PlayCard::StateDoublePlay::playShot() {
    if (_m->_carriesHorse)
        return chaseHorse();
    shotWrapper();
    toState<StateDefault>();
}

void PlayCard::StateDoublePlay::chaseHorse() {
    _m->_carriesHorse = false;
    show().horseJumps();
}
