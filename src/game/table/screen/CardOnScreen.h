#pragma once

#include "engine/motion/Sequence.h"
#include "engine/object/Waiting.h"
#include "game/cards/CardShow.h"

#include <glm/vec3.hpp>

class PlayArea;
class PlayCard;
class SharedObjectManager;
class SharedPlayCard;

// Shows one table card with a `SharedPlayCard`, and moves that between the deck, its place and the pile. A played view
// destroys itself on landing, so a card that comes back by undo gets a new one.
class CardOnScreen : public CardShow {
public:
    // The view waits below the screen until the card is dealt.
    CardOnScreen(PlayCard &card, const PlayArea &table, const SharedObjectManager &views);

    Object object() const override;

    void deal(Callback landed) override;
    void tossFromPocket(int slot, float delay, Callback landed) override;
    void pulse() override;
    void flip(bool faceFront) override;
    void shake(Shake reason) override;
    float placeAcrossScreen() const override;

    void flyToPile(Callback coinsLanded) override;
    void shootDown(Callback coinsLanded) override;
    void fallOff(Callback fallen) override;
    void returnFromPile() override;

    void showTrap(Trap trap) override;
    void balloonDrifts() override;
    void balloonPops() override;
    void turnKey(Callback turned, Callback locksReached) override;
    void lockBurns() override;
    void lockBursts() override;
    void copyFliesToPile() override;
    void copyReturnsFromPile() override;
    void horseJumps() override;

    void showCoins() override;
    void showChest() override;
    void showGift() override;
    void showFire() override;
    void catchPowerupReward(const Object &cell) override;
    void catchCollectionPiece(const Object &cell, float delay, Callback caught) override;
    void awaitDoubleXp(const engine::Ref<SharedXp> &token) override;
    void catchDoubleXp() override;

private:
    using View = engine::Ref<SharedPlayCard>;

    View makeView(bool faceDown) const;
    void createSharedCard(glm::vec3 worldPosition, bool faceDown);
    Object pile() const;
    void updatePile() const;
    engine::Sequence &beginMove();
    void attachReward(const Object &cell) const;
    Callback owned(Callback callback) const;

    PlayCard &_card;
    const PlayArea &_table;
    const SharedObjectManager &_views;
    View _sharedPlayCard;   // null once it has landed on the pile
    engine::Sequence _move; // to its place; a fast player may play it on the way
    engine::Delay _horseGone;
};
