#pragma once

#include "game/table/CardGame.h"

#include <deque>

// The table: the cards of the round, which of them lie open, and what happens when one is tapped. It lasts the whole
// game and is given each round's cards:
//
//     table->init(layout.createLayout(round));
//     table->deal();                            // `onDealCompleted`, then taps, then `onRoundCompleted`
class PlayArea : public std::enable_shared_from_this<PlayArea> {
public:
    using Card = std::shared_ptr<PlayCard>;
    using Cards = std::vector<Card>;

    explicit PlayArea(CardGame &game = CardGame::InPlayContext()) : _game(game) {}

    // Follows the power-ups and the history.
    void addListeners();
    void removeListeners() { _listeners.clear(); }

    void init(Cards playCards);
    void deal();
    // The cards that are left fall off, after a loss. The callback, which may be empty, comes when all have.
    void clearLevel(std::function<void()> callback);

    // --- What lies on it ---

    const Cards &playCards() const { return _playCards; }
    int playCardCount() const { return int(_playCards.size()); }
    bool holds(const PlayCard &card) const;
    // Whether nothing covers the card.
    bool checkPlayable(const PlayCard &card) const;
    // The first card that could be played onto that rank; null when there is none.
    Card checkPlayable(int rank) const;
    // The rank that some open card, no lock, will have after the next draw; `Rank::None` when there is none.
    int getPlayableCard() const;
    // Marks every card as open or covered, and turns the open ones face up.
    void checkAllCards();

    // --- Playing ---

    // Plays an open card onto the pile, or shoots it while a shot is pending. False when it doesn't fit.
    bool playCard(PlayCard &card);
    // The round, a key, the stampede and the pocket power share this one pause: the first to end it ends it for all.
    void setPause(bool pause);
    bool pausePlays() const { return _pausePlays; }
    bool takesTaps() const { return !_pausePlays && !_dealing; }

    engine::Event<> onDealCompleted;
    engine::Event<Card> onCardPlayed; // it is on the pile, and still on the table; never for a shot
    engine::Event<> onCardMissed;     // a draw has covered a rank on which a card would have fitted
    engine::Event<> onRoundCompleted;
    engine::Event<> onPause;
    engine::Event<> onUnpause;

    // --- Keys and locks ---

    void registerKey(int id);
    // Pauses the table until `playKey` tells that the key has reached the locks.
    void awaitKey(int id);
    void playKey(int id);
    bool isKeyInFlight() const { return !_keysInFlight.empty(); }
    bool areLocksOpening() const; // the last key has reached them, but they are still closed
    Cards getLockCards() const;

    engine::Event<> onLockEvent;
    engine::Event<> onUnlockEvent;

    // --- Power-ups ---

    void revealAllCards();
    bool cardsRevealed() const { return _cardsRevealed; }
    // The next taps on open cards take them off the table, whatever their rank.
    void shootOffCards(int count);
    int pendingShots() const { return _pendingShots; }

    engine::Event<> onShootingStarted;
    engine::Event<> onShootingEnded;

    // --- Rewards (PlayAreaRewards.cpp) ---

    // Spreads them over the cards that lie at the very bottom.
    void addCoins(int coins);
    void addChest();
    // The cards in a random order.
    Cards getRandomPlayCards(bool cleanOnly) const;

    // Begins the fire mode: lays its gifts on this round's cards and the next ones', and pauses the table until
    // `stampedeAnimationOver`.
    void distributeFireRewards();
    // The fire sweeps across the screen in that many seconds.
    void animateBullCards(float delayMultipler);
    void stampedeAnimationOver() { setPause(false); }

    // Deals four cards that make a run with a pocket card of that rank.
    void startPocketReward(int cardNum);

private:
    void afterDeal();
    void uncoverBelow(PlayCard &card);
    void open(PlayCard &card);
    void checkRoundOver();
    void undoPlayedCard(const Card &card);
    void spendShots(int count);
    bool isLockedForGood() const;
    void sweep(float seconds, const std::function<void(PlayCard &)> &touch);
    void putGiftsOnCards();
    void dealPocketReward(int cardNum);
    void pocketPowerOver();

    CardGame &_game;
    Cards _playCards;
    bool _dealing = false;
    bool _pausePlays = false;
    bool _cardsRevealed = false; // undo no longer turns cards face down
    std::vector<int> _keyIds;    // that haven't reached the locks
    std::vector<int> _keysInFlight;
    bool _roundHasKeys = false;
    int _pendingShots = 0;

    bool _stampedeMode = false;
    std::deque<CardGame::Reward> _cardGifts; // that wait for the next round's cards
    Cards _pocketCards;                      // no layout keeps these alive
    int _extraIds = 10000;

    std::vector<engine::Subscription> _listeners;
};
