#pragma once

#include "engine/object/Component.h"
#include "game/table/CardGame.h"
#include "game/table/screen/TableOnScreen.h"

class PlayState;

// The game of the play context: answers the cards' questions from the context's managers, and shows the cards with the
// context's views. `CardGame::InPlayContext` adds it to the context when it is first needed.
class GameOnScreen : public engine::Component, public CardGame {
    REGISTERED;

public:
    PlayArea &playArea() override;
    PlayPile &playPile() override;
    DrawPile &drawPile() override;
    MoveHistory &moveHistory() override;
    RandomizedDeckManager &deck() override;
    Signals signals() override;

    RuleSet ruleSet() const override;
    int highestZindex() const override;
    int remainingCardCount() const override;
    bool endsWithFireModeCard() const override;
    void countDraw() override;

    int pointsOfLastPlay() const override;
    int playablePocket() const override;
    bool ownsWildCard() const override;

    Reward fireModeGifts() const override;
    void collectCoins(int coins) override;
    void collectChest() override;
    void collectGift(const Reward &gift) override;
    void collectPowerupReward(const Reward &reward) override;
    void startDoubleXp() override;

    void after(float seconds, engine::Owner owner, Callback callback) override;
    TableShow &show() override { return _show; }
    std::unique_ptr<CardShow> makeShow(PlayCard &card) override;

private:
    template <class Manager> Manager &the() const;

    TableOnScreen _show{*this};
};
