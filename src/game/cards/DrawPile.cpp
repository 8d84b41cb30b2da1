/*
 * Hands out cards from two queues: forced ones, which go first and in order, and face-down ones,
 * from which a rank is picked. A draw asks refusesDraw, then takeNext, and then tells the
 * listeners. _lastDraw and _drawCounter carry over from draw to draw and steer the pick.
 */
#include "game/cards/DrawPile.h"

#include "core/config/Settings.h"
#include "core/values/Chance.h"
#include "game/cards/PlayCard.h"
#include "game/cards/PlayPile.h"
#include "game/cards/RuleSet.h"
#include "game/levels/RandomizedDeckManager.h"
#include "game/table/PlayArea.h"
#include "game/table/TableShow.h"

namespace {
constexpr float secondsBetweenExtraCards = 0.1f;
}

void DrawPile::init(int pileCount, const std::vector<int> &forcedCards, bool trackingCardCount) {
    _trackingCardCount = trackingCardCount;
    for (const int rank : forcedCards)
        _forcedCards.push_back(std::make_shared<NumSuit>(rank));
    // Forced cards left over stay and count: with 2 waiting and a pileCount of 7, five come from
    // the deck.
    _facedownCards.clear();
    while (pileSize() < pileCount)
        addFromDeck();
    onPileSizeUpdated.raise();
}

void DrawPile::addListeners() {
    const CardGame::Signals signals = _game.signals();
    _listeners.push_back(_game.playArea().onCardPlayed.add(this, [this](const auto &) { _drawCounter = 0; }));
    _listeners.push_back(signals.onFlipEvent.add(this, [this] { drawCard(); }));
    _listeners.push_back(signals.onExtraCardsUsed.add(this, std::bind_front(&DrawPile::addCards, this)));
    _listeners.push_back(_game.playPile().onUndoDrawCard.add(this, std::bind_front(&DrawPile::insertTopCard, this)));
}

void DrawPile::drawCard() {
    const bool opensGame = _lastDraw == Rank::None;
    if (!opensGame && refusesDraw())
        return;
    if (_trackingCardCount) {
        _game.countDraw();
        addFromDeck();
    }
    if (pileSize() == 0)
        return;

    const Card card = takeNext();
    _lastDraw = card->cardNum();
    onDrawCard.raise(card);
    // Counted after the pick, so the first draw after a play sees 0 and gets no help.
    ++_drawCounter;
}

bool DrawPile::refusesDraw() {
    using enum RuleSet;
    // Table, pocket and wild card are asked in that order, and just the first reason shakes.
    // ForcePlay goes through all three, ForcePlayOrPocket through the first two.
    const RuleSet rule = _game.ruleSet();

    if (rule == ForcePlayable || rule == ForcePlayOrPocket || rule == ForcePlay)
        if (const auto card = _game.playPile().checkPlayable()) {
            card->playShakeAnimation();
            return true;
        }
    if (rule == ForcePocket || rule == ForcePlayOrPocket || rule == ForcePlay)
        if (const int rank = _game.playablePocket(); rank != Rank::None) {
            _game.show().shakePocket(rank);
            return true;
        }
    if ((rule == ForceWild || rule == ForcePlay) && _game.ownsWildCard()) {
        _game.show().shakeWild();
        return true;
    }
    return false;
}

// Needs a pile that isn't empty, which drawCard checks: the place that a finder returns is read at
// once.
DrawPile::Card DrawPile::takeNext() {
    const auto take = [](Cards &cards, const Cards::iterator &place) {
        Card card = *place;
        cards.erase(place);
        return card;
    };
    if (!_forcedCards.empty())
        return take(_forcedCards, _forcedCards.begin());
    if (!helpIsDue())
        return take(_facedownCards, findOtherRank());
    _drawCounter = 0;
    return take(_facedownCards, findHelpfulCard());
}

bool DrawPile::helpIsDue() const {
    if (_drawCounter == 0)
        return false;
    // With settings of 0.1 and 0.35, three draws give 0.3 and four or more 0.35. Zero draws are
    // settled above, as a random 0 would pass the test even at a chance of 0.
    const float chance = std::min(float(_drawCounter) * Helpers::settingFloat("force_playable_chance"),
                                  Helpers::settingFloat("force_playable_chance_max"));
    return Helpers::RandomFloat(0, 1) <= chance;
}

// A card on which some open table card fits. When the pile holds none, its first card becomes one.
DrawPile::Cards::iterator DrawPile::findHelpfulCard() {
    const int target = _game.playArea().getPlayableCard();
    if (target == Rank::None)
        return _facedownCards.begin();

    const int rank = Rank::step(target, Helpers::RandomFloat(0, 1) > 0.5f ? -1 : +1);
    const auto last = std::ranges::find(_facedownCards.rbegin(), _facedownCards.rend(), rank, &NumSuit::cardNum);
    // base() points one past the card found, hence the step back.
    if (last != _facedownCards.rend())
        return std::prev(last.base());
    // The other neighbour isn't tried: if a target of 7 led to 6 and the pile holds just an 8, the
    // first card turns into a 6. The pile keeps its size.
    _facedownCards.front()->update(rank);
    return _facedownCards.begin();
}

DrawPile::Cards::iterator DrawPile::findOtherRank() {
    const auto other =
        std::ranges::find_if(_facedownCards, [&](const Card &card) { return card->cardNum() != _lastDraw; });
    // With 5 drawn last and 5, 5, 9 waiting, the 9 goes; if all are fives, the first.
    return other != _facedownCards.end() ? other : _facedownCards.begin();
}

void DrawPile::addFromDeck() {
    _facedownCards.push_back(std::make_shared<NumSuit>(_game.deck().getNextCard()));
}

void DrawPile::addCards(int numCards, const engine::Ref<engine::SceneObject> &origin) {
    _game.show().announceExtraCards(pileSize() == 0);
    // Counted at once, though they land later, so cardsInFlight covers cards that haven't set off
    // yet.
    _cardsInFlight += numCards;
    for (int i = 0; i < numCards; ++i)
        _game.after(float(i) * secondsBetweenExtraCards, this, [this, origin] {
            _game.show().flyExtraCard(origin, [this] {
                --_cardsInFlight;
                addFromDeck();
                onPileSizeUpdated.raise();
            });
        });
}

void DrawPile::insertTopCard(const Card &card) {
    // Undoing B and then A puts A in front of B, so they come again in the old order.
    _forcedCards.push_front(card);
    _game.show().returnToDeck(*card, [this] { onPileSizeUpdated.raise(); });
}

void DrawPile::burnCard() {
    if (pileSize() == 0)
        return;
    (_facedownCards.empty() ? _forcedCards : _facedownCards).pop_front();
    onPileSizeUpdated.raise();
}

void DrawPile::playShakeAnimation() {
    _game.show().shakeDeck();
}
