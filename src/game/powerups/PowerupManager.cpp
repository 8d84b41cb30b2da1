#include "game/powerups/PowerupManager.h"

#include "core/config/Settings.h"
#include "core/contexts/Game.h"
#include "data/markup/Amounts.h"
#include "data/markup/Expressions.h"
#include "data/markup/ResolveML.h"
#include "data/markup/tokens/MarrowenMLLeafCell.h"
#include "data/player/PWConstants.h"
#include "data/player/User.h"
#include "data/tables/LocalizationLoader.h"
#include "engine/object/Register.h"
#include "engine/ui/Button.h"
#include "game/cards/NumSuit.h"
#include "game/cards/PlayCard.h"
#include "game/cards/PlayPile.h"
#include "game/cards/RuleSet.h"
#include "game/pocket/Pockets.h"
#include "game/powerups/PowerupCatalogue.h"
#include "game/powerups/SharedPowerupRewards.h"
#include "game/powerups/SharedPowerupUI.h"
#include "game/round/ModalWinStreakEnding.h"
#include "game/round/PlayState.h"
#include "game/round/SharedObjectManager.h"
#include "game/table/MoveHistory.h"
#include "game/table/PlayArea.h"
#include "game/views/SharedDeckArea.h"
#include "server/commands/catalogue/GameCommands.h"
#include "ui/input/TapPause.h"
#include "ui/popups/SharedPopupText.h"
#include "ui/sound/SoundPlayer.h"

using namespace engine;

REGISTER(PowerupManager, Component) {
    method("useWild", &PowerupManager::useWild);
    method("usePocket", &PowerupManager::usePocket);
    method("useUndo", &PowerupManager::useUndo);
    method("playGunShot", &PowerupManager::playGunShot);
    method("shakePocket", &PowerupManager::shakePocket);
    method("shakeWild", &PowerupManager::shakeWild);
    method("forcePowerupGunshot", &PowerupManager::forcePowerupGunshot);
    method("updatePowerup", &PowerupManager::updatePowerup);
    method("isPowerupReady", &PowerupManager::isPowerupReady);
    method("listenForGunshot", &PowerupManager::listenForGunshot);
    method("isGunShotUsed", &PowerupManager::isGunShotUsed);
}

namespace {

// The token as an amount of that currency; null when it is something else.
std::shared_ptr<MarrowenMLLeafCell> amountOf(int currency, const PowerupManager::ML &token) {
    return token && Helpers::IsCurrency(*token, currency) ? std::dynamic_pointer_cast<MarrowenMLLeafCell>(token)
                                                          : nullptr;
}

// Only the first token of a price is booked as spent.
int booked(int currency, const PowerupManager::ML &price) {
    const auto cell = amountOf(currency, Helpers::FirstToken(price));
    return cell ? convert::toInt32(cell->target()) : 0;
}

PlayPile::Card wildCard() {
    return std::make_shared<NumSuit>(Rank::Wild, Suit::Wild);
}

PlayPile::Card pocketCard(int rank) {
    return std::make_shared<NumSuit>(rank, Suit::Pocket);
}

} // namespace

// --- The game's course ---

void PowerupManager::started() {
    _wildCardML = PowerupCatalogue::price(PowerupId::WildCard, _wildCardsPurchasedThisLevel);
    _undoML = PowerupCatalogue::price(PowerupId::Undo, _undoPurchasedThisLevel);
    _extraCardML = PowerupCatalogue::price(PowerupId::ExtraCards, _extraCardsPurchasedThisLevel);
    _playState = object().component<PlayState>();
    listen((*Game::Me())["power_ups"]->onUpdate, [this](const auto &row) { powerupsUpdated(row); });
    _powerupReady = Helpers::settingFloat("powerup_ready_count");
    _quickdrawUnlockCount = Helpers::settingInt("quickdraw_unlock_count");
    const auto events = object().component<EventSync>();
    setPowerupsForEvent(events ? events->findCurrentEvent(PWConstants::PUZZLE_EVENT_ID) : nullptr);
}

void PowerupManager::addListeners() {
    _playPile = _playState->playPile();
    _sharedObjectManager = object().component<SharedObjectManager>();
    _powerupUI = _sharedObjectManager->sharedPowerupUI();

    const auto follow = [this](auto &event, auto handler) { _listeners.push_back(event.add(this, handler)); };
    follow(_powerupUI->onWildCard, [this] { useWild(); });
    follow(_powerupUI->onPocketCard, [this](int card) { usePocket(card); });
    follow(_powerupUI->onAvailablePowerupUse, [this] { useAvailablePowerup(); });
    follow(_powerupUI->onUndo, [this] { useUndo(); });
    follow(_sharedObjectManager->sharedDeckArea()->onExtraCards, [this] { useExtraCard(); });
    follow(_playState->playArea()->onPause, [this] { pauseQuickDraw(); });
    follow(_playState->onStateChanged, [this](const auto &now, const auto &before) { playStateUpdated(now, before); });
    follow(_playState->playArea()->onCardPlayed, [this](const auto &card) { cardPlayed(*card); });
    follow(_playState->onRoundEnd, [this] { disablePowerups(); });
    follow(_playState->onRoundBegin, [this] { resetPowerups(); });
}

void PowerupManager::removeListeners() {
    _listeners.clear();
    _playable = false;
}

void PowerupManager::playStateUpdated(const MonoStateMachine::StateRef &, const MonoStateMachine::StateRef &) {
    _playable = _playState->isRoundActive();
}

void PowerupManager::setUnlimitedPowerups() {
    if (Game::Me()->isDev())
        _unlimitedPowerups = true;
}

// --- The player's taps ---

void PowerupManager::useWild() {
    if (mustPlayTableCard() || !hasCardsToPlay())
        return;
    const bool owned = has(PowerupId::WildCard);
    ML price;
    if (!owned) {
        _wildCardML = PowerupCatalogue::price(PowerupId::WildCard, _wildCardsPurchasedThisLevel);
        price = localCoinsML(_wildCardML);
        if (!price->canAfford())
            return resolve(price, price, &PowerupManager::useWild);
    }
    if (!_playPile->checkCard(wildCard(), false))
        return;
    if (owned)
        usedPowerup(PowerupId::WildCard);
    else
        price->charge();
    playWild();
    if (_unlimitedPowerups)
        return;
    report(PowerupId::WildCard, _wildCardsPurchasedThisLevel++, price);
    onWildPurchased.raise();
    _playState->addGemsSpent(booked(Currency::Gems, price));
}

void PowerupManager::usePocket(int card) {
    if (!hasCardsToPlay() || mustPlayTableCard() || !has(card) || !_playPile->checkCard(pocketCard(card), true))
        return;
    usedPowerup(card);
    playPocket(card);
    ++_pocketThisLevel;
    report(card, 1);
}

void PowerupManager::useUndo() {
    if (!_playable || !_playState->moveHistory()->canUndo())
        return;
    if (has(PowerupId::Undo)) {
        usedPowerup(PowerupId::Undo);
        onUndoUsed.raise();
        report(PowerupId::Undo, _undoPurchasedThisLevel);
        if (!has(PowerupId::Undo)) // the next one has a price: whoever taps on in a row hasn't seen it
            TapPause::UntilRest(_powerupUI->undoButton()->object());
        return;
    }
    _undoML = PowerupCatalogue::price(PowerupId::Undo, _undoPurchasedThisLevel);
    const ML price = localCoinsML(_undoML);
    if (!price->canAfford())
        return resolve(_undoML, price, &PowerupManager::useUndo);
    price->charge();
    onUndoUsed.raise();
    ++_undoThisLevel;
    ++_undoPurchasedThisLevel;
    onUndoPurchased.raise();
    _playState->addGemsSpent(booked(Currency::Gems, price));
    _playState->addCoinsSpent(booked(Currency::Coins, price));
    report(PowerupId::Undo, _undoPurchasedThisLevel, price);
}

void PowerupManager::useExtraCard() {
    if (!hasCardsToPlay())
        return;
    const int cards = Helpers::settingInt(PWConstants::EXTRA_CARD_PAYOUT);
    _extraCardML = PowerupCatalogue::price(PowerupId::ExtraCards, _extraCardsPurchasedThisLevel);
    if (has(PowerupId::ExtraCards)) {
        usedPowerup(PowerupId::ExtraCards);
        playExtraCards(cards);
        report(PowerupId::ExtraCards, 1);
        return;
    }
    const ML price = localCoinsML(_extraCardML);
    if (!price->canAfford())
        return resolve(_extraCardML, price, &PowerupManager::useExtraCard, &PowerupManager::afterUseExtra);
    price->charge();
    playExtraCards(cards);
    report(PowerupId::ExtraCards, _extraCardsPurchasedThisLevel++, price);
    onExtraCardPurchased.raise();
    _playState->addGemsSpent(booked(Currency::Gems, price));
}

void PowerupManager::afterUseExtra() {
    if (_playable)
        ModalWinStreakEnding::Make();
}

bool PowerupManager::has(int powerup) const {
    return _unlimitedPowerups || PowerupCatalogue::owned(powerup) > 0;
}

// A round outlasts its last card when the fire-mode card follows. Nothing is spent on that empty table.
bool PowerupManager::hasCardsToPlay() const {
    return _playable && !_playState->playArea()->playCards().empty();
}

// Shakes the card that the level's rule wants played first.
bool PowerupManager::mustPlayTableCard() const {
    const auto card = _playPile && _playState->ruleSet() == RuleSet::ForcePlay ? _playPile->checkPlayable() : nullptr;
    if (card)
        card->playShakeAnimation();
    return card != nullptr;
}

// The player's own coins may cover `asked` while those of this game, from which it is `charged`, don't: trying again
// would then never end.
void PowerupManager::resolve(const ML &asked, const ML &charged, Step retry, Step fail) {
    const auto end = [self = Ref(this), charged, retry, fail](bool resolved) {
        if (const Step next = resolved && charged->canAfford() ? retry : fail; self && next)
            (*self.*next)();
    };
    ResolveML(
        asked, [end] { end(true); }, [end] { end(false); });
}

void PowerupManager::report(int powerup, int uses, const ML &price) {
    if (_unlimitedPowerups)
        return;
    std::vector<std::shared_ptr<MarrowenRow>> written;
    if (!price)
        written.push_back(PowerupCatalogue::stock(powerup));
    for (const ML &token : Helpers::TokensOf(price))
        if (const auto cell = std::dynamic_pointer_cast<MarrowenMLLeafCell>(token);
            cell && cell->row() && !amountOf(Currency::CoinsFound, cell))
            written.push_back(cell->row());

    for (const auto &row : written) {
        _unanswered[row].amount = (*row)["amount"];
        ++_unanswered[row].uses;
    }
    Server::GamePowerupUse(powerup, uses, {this, [this, written](const auto &) {
                                               for (const auto &row : written)
                                                   useAnswered(row);
                                           }});
}

void PowerupManager::useAnswered(const std::shared_ptr<MarrowenRow> &row) {
    --_unanswered[row].uses;
    _unanswered[row].isAnswered = true;
}

// An answer sets the row to what it was after that use, and would give back what was spent since. It may be to several
// uses, so all of them are counted first.
void PowerupManager::lateUpdate() {
    for (auto &[row, spending] : _unanswered)
        if (std::exchange(spending.isAnswered, false) && spending.uses > 0)
            row->set("amount", spending.amount);
}

// --- Effects ---

void PowerupManager::playWild() {
    ++_wildThisLevel;
    _playPile->playCard(wildCard(), false);
    onWildUsed.raise();
}

void PowerupManager::playPocket(int card) {
    _playPile->playCard(pocketCard(card), true);
    onPocketUsed.raise(card);
}

void PowerupManager::playExtraCards(int extraCards) {
    SoundPlayer::PlaySound("Core/powerUps/pocketCard");
    onExtraCardsUsed.raise(extraCards, _powerupUI->extraCardTransform());
}

void PowerupManager::playGunShot(int shots) {
    SoundPlayer::PlaySound("Core/gun_cock1");
    onGunShotUsed.raise(shots);
}

void PowerupManager::playPhaseOneGunshotReward() {
    playGunShot(Helpers::settingInt(PWConstants::PHASE_ONE_SHOT_REWARD_COUNT));
}

void PowerupManager::playDoubleXp() {
    if (!onDoubleXpUsed.hasHandlers())
        return;
    onDoubleXpUsed.raise();
    SoundPlayer::PlaySound("Core/doubleXP");
    SharedPopupText::Make(LocalizationLoader::GetLocalized("Source.DOUBLE_POINTS"), nullptr, -1, true);
}

void PowerupManager::playRewardPowerup(int rewardID) {
    SharedPowerupRewards::Make(rewardID);
}

// --- Stock and prices ---

int PowerupManager::checkPlayablePocket() {
    // No rule may wait for a card that can't be tapped.
    if (!_powerupUI || !_powerupUI->showsPocketCards())
        return -1;
    for (int rank = PowerupId::FirstPocketCard; rank <= PowerupId::LastPocketCard; ++rank)
        if (has(rank) && _playPile->accepts({rank, Suit::Pocket}, true) && _playState->playArea()->checkPlayable(rank))
            return rank;
    return -1;
}

PowerupManager::ML PowerupManager::getTotalPocketCost() {
    return Pockets::priceOf(Pockets::emptyRanks());
}

PowerupManager::ML PowerupManager::getPocketCost(int pocket) {
    return PowerupCatalogue::price(pocket);
}

PowerupManager::ML PowerupManager::localCoinsML(const ML &ml) const {
    const auto tokens = ml->tokens();
    const auto coins = tokens.size() == 1 ? amountOf(Currency::Coins, tokens[0]) : nullptr;
    if (!coins)
        return ml;
    return MarrowenML::Make(ValueList{ValueMap{{"type", "cell"},
                                               {"rowSet", "currencies"},
                                               {"rowKey", std::to_string(Currency::CoinsFound)},
                                               {"column", "amount"},
                                               {"operator", ">="},
                                               {"target", convert::toText(coins->target())}}});
}

void PowerupManager::usedPowerup(int powerup) {
    if (!_unlimitedPowerups)
        PowerupCatalogue::stock(powerup)->set("amount", PowerupCatalogue::owned(powerup) - 1);
}

bool PowerupManager::canPurchaseExtraCards() const {
    return _extraCardsPurchasedThisLevel < Helpers::settingInt(PWConstants::EXTRA_CARD_GAME_LIMIT);
}

void PowerupManager::listenForGunshot() {
    _gunShotWatch = _playState->playArea()->onShootingEnded.add(this, [this] { gunShotOver(); });
}

void PowerupManager::gunShotOver() {
    _gunShotUsed = true;
    _gunShotWatch.end();
}
