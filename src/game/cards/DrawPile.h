#pragma once

#include "game/cards/NumSuit.h"
#include "game/table/CardGame.h"

#include <deque>

// The face-down stock from which the player draws. It keeps the level's `RuleSet`, and is kinder than chance: it avoids
// the same rank twice in a row, and the longer the player draws in vain, the likelier it gives a card that fits.
class DrawPile : public std::enable_shared_from_this<DrawPile> {
public:
    using Card = std::shared_ptr<NumSuit>;

    explicit DrawPile(CardGame &game = CardGame::InPlayContext()) : _game(game) {}

    // Fills it from the deck up to `pileCount` cards. The forced ranks come first, after those that are still waiting.
    // With `trackingCardCount`, for a level under approval, it never runs out and the game counts the draws.
    void init(int pileCount, const std::vector<int> &forcedCards = {}, bool trackingCardCount = false);
    // Follows taps on the deck, plays, undone draws and extra cards: for as long as a round is played.
    void addListeners();
    void removeListeners() { _listeners.clear(); }

    int pileSize() const { return int(_forcedCards.size() + _facedownCards.size()); }
    int cardsInFlight() const { return _cardsInFlight; } // extra cards that will land on it

    // Does nothing on an empty pile. When the level's rule refuses the draw, the reason shakes.
    void drawCard();
    // They fly in from `origin`, one after another, and each counts once it has landed.
    void addCards(int numCards, const engine::Ref<engine::SceneObject> &origin);
    // Takes a drawn card back: it is the next one to come.
    void insertTopCard(const Card &card);
    // Throws one card away, after the game.
    void burnCard();
    void playShakeAnimation();

    engine::Event<Card> onDrawCard;
    engine::Event<> onPileSizeUpdated; // by anything but a draw

private:
    using Cards = std::deque<Card>;

    bool refusesDraw();
    Card takeNext();
    bool helpIsDue() const;
    Cards::iterator findHelpfulCard();
    Cards::iterator findOtherRank();
    void addFromDeck();

    CardGame &_game;
    Cards _forcedCards;
    Cards _facedownCards;
    int _lastDraw = Rank::None;
    int _drawCounter = 0; // draws since the last play from the table, or since the last help
    int _cardsInFlight = 0;
    bool _trackingCardCount = false;
    std::vector<engine::Subscription> _listeners;
};
