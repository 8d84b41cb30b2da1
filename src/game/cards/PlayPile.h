#pragma once

#include "game/cards/NumSuit.h"
#include "game/table/CardGame.h"

// The face-up pile, and the judge of what may go onto it: table cards, wild cards and pocket cards are asked, drawn
// cards always go on. It lasts the whole game, so a round begins on the top card of the one before.
class PlayPile : public std::enable_shared_from_this<PlayPile> {
public:
    using Card = std::shared_ptr<NumSuit>;

    explicit PlayPile(CardGame &game = CardGame::InPlayContext());

    // Follows the draw pile and the history.
    void addListeners();
    void removeListeners() { _listeners.clear(); }

    const std::vector<Card> &cardStack() const { return _cardStack; } // bottom first
    // The top card: null until the first has come, and of `Rank::None` when all were undone.
    const Card &activeCard() const { return _activeCard; }
    int topRank() const { return _activeCard ? _activeCard->cardNum() : Rank::None; }

    // Whether the card may go on. `pocket` is for a pocket card from the panel, not for one that lies on the table.
    bool accepts(const NumSuit &card, bool pocket) const;
    // The same, and tells the player when a pocket card is refused for not being next in rank.
    bool checkCard(const Card &card, bool pocket);
    // Checks the card, and puts it on if it may go.
    bool playCard(const Card &card, bool pocket);
    // The first table card that may go on; null when there is none.
    std::shared_ptr<PlayCard> checkPlayable() const;

    void drawCard(const Card &card);
    void undoPlayedCard() { undoCard(); }
    void undoDrawnCard();

    engine::Event<int> onCardCovered;         // by a drawn card, with the rank that it covers
    engine::Event<Card> onUndoDrawCard;       // while the card is still on top
    engine::Event<Card> onUpdateActiveCardUI; // the top card after an undo

private:
    void cardCovered(int rank) { onCardCovered.raise(rank); }
    void push(const Card &card);
    void undoCard();

    CardGame &_game;
    std::vector<Card> _cardStack;
    Card _activeCard;
    bool _pocketBridge; // pocket cards go only on the ranks next to theirs
    std::vector<engine::Subscription> _listeners;
};
