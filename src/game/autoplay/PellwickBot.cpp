/*
 * Passes an automatic player's moves on to the draw pile, the play area and the power-up manager,
 * and keeps the settings for what it may use. The setters return the bot, so calls chain. The move
 * methods don't look at the settings: the caller asks first, as with canUsePocketCard.
 */
#include "game/autoplay/PellwickBot.h"

#include "contract/PowerupId.h"
#include "engine/object/Waiting.h"
#include "game/cards/DrawPile.h"
#include "game/cards/PlayPile.h"
#include "game/powerups/PowerupManager.h"
#include "game/table/PlayArea.h"

#include <algorithm>

using namespace engine;

// Needs a game in play, since the play pile comes from its context.
PellwickBot::PellwickBot(std::shared_ptr<PlayArea> playArea, std::shared_ptr<DrawPile> drawPile,
                         Ref<PowerupManager> powerUpManager)
    : _playArea(std::move(playArea)),
      _drawPile(std::move(drawPile)),
      _powerUpManager(powerUpManager),
      _playPile(CardGame::InPlayContext().playPile().shared_from_this()) {
    for (int rank = PowerupId::FirstPocketCard; rank <= PowerupId::LastPocketCard; ++rank)
        _pocketCards[rank] = true;
}

PellwickBot &PellwickBot::useWildCards(bool use) {
    _useWildCards = use;
    return *this;
}

PellwickBot &PellwickBot::wildCardsCount(int count) {
    _wildCards = std::clamp(count, 0, 999);
    return *this;
}

PellwickBot &PellwickBot::usePocket(bool use) {
    _usePocket = use;
    return *this;
}

PellwickBot &PellwickBot::setPocket(const std::vector<int> &cards) {
    // The keys stay as the constructor set them, so other ranks in cards are ignored and an empty
    // list forbids them all.
    for (auto &[rank, allowed] : _pocketCards)
        allowed = std::ranges::count(cards, rank) > 0;
    return *this;
}

PellwickBot &PellwickBot::useRevealAll(bool use) {
    _useRevealAll = use;
    return *this;
}

void PellwickBot::makeMove() {
    // Each call books one more, so a second play would start a second chain beside the first.
    after(_playSpeed, this, [this] { makeMove(); });
}

void PellwickBot::drawCard() {
    _drawPile->drawCard();
}

void PellwickBot::playCard(const std::shared_ptr<PlayCard> &card) {
    _playArea->playCard(*card);
}

void PellwickBot::usePocketCard(int number) {
    _powerUpManager->usePocket(number);
}

void PellwickBot::useWildCard() {
    _powerUpManager->useWild();
}

bool PellwickBot::canUsePocketCard(int number) const {
    const auto found = _pocketCards.find(number);
    return found != _pocketCards.end() && found->second;
}
