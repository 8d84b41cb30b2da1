#pragma once

#include "game/cards/PlayCard.h"

// The base of a table card's states, one for each kind of trap: how the card answers being played and being shot.
class PlayCard::PlayableState : public StateMachine::ParentState<PlayCard> {
public:
    virtual void play() { playWrapper(); }
    virtual void playShot() { shotWrapper(); }

protected:
    // The card leaves the table.
    void playWrapper();
    void shotWrapper();

    CardGame &game() const { return *_m->_game; }
    CardShow &show() const { return *_m->_show; }

    std::vector<engine::Subscription> _listeners; // end with the state
};

class PlayCard::StateDefault : public PlayableState {};

// A balloon: its rank drifts with every other table card played and every draw, also while it is covered.
class PlayCard::StateIncrement : public PlayableState {
public:
    void enter() override;
    void play() override;
    void playShot() override;

private:
    void driftBy(int increment);
    void pop();
};

// A key: the table waits while it flies to the locks.
class PlayCard::StateKey : public PlayableState {
public:
    void enter() override;
    void play() override;
    void playShot() override;

private:
    void turn(Callback leave);
};

// A lock: opens a moment after the last key has reached it, and closes again when a key comes back.
class PlayCard::StateLock : public PlayableState {
public:
    void enter() override;
    void play() override;
    void playShot() override;

private:
    void unlockCard();
    void lockCard();

    std::shared_ptr<bool> _opening; // owns the steps of an opening: letting it go calls them off
};

// A horse: the first play or shot only chases it off, and the card stays.
class PlayCard::StateDoublePlay : public PlayableState {
public:
    void enter() override;
    void play() override;
    void playShot() override;

private:
    void chaseHorse();
};
