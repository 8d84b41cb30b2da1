// The power-up bar and the quick draw of `PowerupManager`.
#include "core/config/Settings.h"
#include "core/contexts/Game.h"
#include "core/values/Chance.h"
#include "data/player/User.h"
#include "data/tables/TypeSelect.h"
#include "engine/base/Time.h"
#include "game/powerups/Powerup.h"
#include "game/powerups/PowerupCatalogue.h"
#include "game/powerups/PowerupManager.h"
#include "game/powerups/SharedPowerupUI.h"
#include "game/powerups/info/ModalPowerUpDetails.h"
#include "game/round/PlayState.h"
#include "game/scoring/ScoreManager.h"
#include "game/table/PlayArea.h"
#include "platform/analytics/AnalyticsWrapper.h"
#include "server/commands/catalogue/GameCommands.h"
#include "ui/modals/ModalStack.h"

#include <algorithm>

using namespace engine;

static constexpr float quickDrawSeconds = 3;

// An event counts as completed when the player's row for its collection names this very event as
// the last one completed. Without a collection or a row the answer is false.
static bool isCompleted(const EventSync::Event &puzzleEvent) {
    const auto collection = TypeSelect::Select("collections", puzzleEvent.subType());
    const auto row = collection ? (*Game::Me())["collections"]->get({collection->id()}) : nullptr;
    return row && row->getInt("last_completion_event") == puzzleEvent.id();
}

// The event herd is offered only during an event whose collection is still incomplete. Each call
// makes new `Powerup` objects, so nothing that the old ones kept is carried over.
void PowerupManager::setPowerupsForEvent(const std::shared_ptr<EventSync::Event> &puzzleEvent) {
    const bool collectsPieces = puzzleEvent && !isCompleted(*puzzleEvent);
    _powerups.clear();
    for (const auto &row : PowerupCatalogue::barRows())
        if (row->getInt("active") == 1 && (row->id() != PowerupId::EventHerd || collectsPieces))
            _powerups.push_back(std::make_shared<Powerup>(row));
}

void PowerupManager::resetPowerups() {
    _active = true;
    // A round begins unpaused, also when the one before ended in a pause.
    unpauseQuickDraw();
    for (const PowerupRef &powerup : _powerups)
        powerup->roundOver();
    // The card count isn't touched, so a partly filled bar carries over into the next round. A
    // power-up in hand is kept too, and is looked at again only if it waits for stock.
    if (!_availablePowerup)
        updateProgress();
    else if (_outOfInventory)
        checkPowerupStatus();
}

// --- Filling and granting ---

void PowerupManager::cardPlayed(const PlayCard &) {
    if (_powerupCardCount >= _powerupReady)
        return;
    // The last card of the last round doesn't count, since a power-up gained with it would find no
    // card to work on. With three rounds, `currentRound` is 2 in the last one.
    const bool endsGame =
        _playState->playArea()->playCardCount() <= 1 && _playState->currentRound() >= _playState->rounds() - 1;
    if (!endsGame)
        ++_powerupCardCount;
    updateProgress();
}

void PowerupManager::updateProgress() {
    _powerupProgress = _powerupReady > 0 ? std::min(_powerupCardCount / _powerupReady, 1.f) : 0;
    onPowerupProgressUpdated.raise(_powerupProgress);
    // A full bar draws anew on each call and replaces the power-up in hand. So `cardPlayed` stops
    // at a full bar, and `resetPowerups` comes here only with an empty hand.
    if (isPowerupReady())
        updatePowerup();
}

bool PowerupManager::isPowerupReady() const {
    return _powerupReady > 0 && _powerupCardCount >= _powerupReady;
}

PowerupManager::PowerupRef PowerupManager::chooseRandomPowerup() const {
    std::vector<PowerupRef> candidates;
    std::ranges::copy_if(_powerups, std::back_inserter(candidates), &Powerup::powerupAvailable);
    // With nothing available, a power-up that is merely useable is returned so that the bar has
    // something to show. `updatedChosenPowerup` then marks it as out of stock.
    if (candidates.empty()) {
        const auto useable = std::ranges::find_if(_powerups, &Powerup::powerupUseable);
        return useable == _powerups.end() ? nullptr : *useable;
    }
    if (const PowerupRef forced = getPowerupById(_forced))
        return forced;

    float total = 0;
    for (const PowerupRef &candidate : candidates)
        total += float(candidate->weight());
    // Each candidate covers a part of the range as wide as its weight. With weights 1 and 3 and a
    // draw of 2.5, the first leaves 1.5 and the second -1.5, so the second is chosen. A draw equal
    // to the total leaves 0 and falls through to the last candidate.
    float drawn = Helpers::RandomFloat(0, total);
    for (const PowerupRef &candidate : candidates)
        if ((drawn -= float(candidate->weight())) < 0)
            return candidate;
    return candidates.back();
}

PowerupManager::PowerupRef PowerupManager::getPowerupById(int id) const {
    for (const PowerupRef &powerup : _powerups)
        if (powerup->id() == id && powerup->powerupAvailable())
            return powerup;
    return nullptr;
}

void PowerupManager::forcePowerupGunshot() {
    _forced = PowerupId::Shot;
}

void PowerupManager::updatedChosenPowerup(const PowerupRef &powerup) {
    _availablePowerup = powerup;
    _outOfInventory = !powerup || !powerup->powerupAvailable();
    // The callback can run much later than this call, when the manager may be gone; hence the
    // check of `self`.
    if (powerup)
        onPowerupChosen.raise(powerup, [self = Ref(this)] {
            if (self)
                self->afterPowerupAnimation();
        });
}

void PowerupManager::powerupsUpdated(const std::shared_ptr<MarrowenRow> &) {
    if (_outOfInventory)
        checkPowerupStatus();
}

void PowerupManager::checkPowerupStatus() {
    if (std::ranges::none_of(_powerups, &Powerup::powerupAvailable))
        return;
    const bool restocked = _availablePowerup && _availablePowerup->powerupAvailable();
    updatedChosenPowerup(restocked ? _availablePowerup : chooseRandomPowerup());
}

// --- Using ---

void PowerupManager::useAvailablePowerup() {
    if (!_availablePowerup || !isPlayRunning())
        return;
    // The stock can run out between the grant and the tap. The power-up stays in hand, and
    // `powerupsUpdated` looks at it again when the stock changes.
    if (!_availablePowerup->powerupAvailable()) {
        _outOfInventory = true;
        return promptBuyPopwerups();
    }
    if (_playState->playArea()->playCards().empty())
        return;
    AnalyticsWrapper::Custom("powerup_time", {{"time", _powerupTimer}});
    if (_listeningForQuickDraw)
        rewardQuickDrawBonus();

    // Hand and count are emptied before `updateProgress`, which would otherwise see a full bar and
    // grant the next power-up at once.
    const PowerupRef powerup = std::exchange(_availablePowerup, nullptr);
    _outOfInventory = false;
    powerup->powerUpUsed();
    ++_powerupsUsed;
    _powerupUI->clearPowerupIcon();
    _powerupCardCount = 0;
    updateProgress();
    usedPowerup(powerup->id());
    if (const auto effect = Powerup::effectOf(powerup->id()))
        effect(*this);
    Server::StatsLog("power_up_bar_used", 1, nullptr);
    report(powerup->id(), 1);
}

void PowerupManager::promptBuyPopwerups() {
    if (const auto details = ModalPowerUpDetails::Make())
        ModalStack::Show(details);
}

// --- Quick draw ---

bool PowerupManager::isPlayRunning() const {
    return _active && _playState->playArea() && !_playState->playArea()->pausePlays();
}

void PowerupManager::update() {
    if (isPlayRunning())
        _powerupTimer += Time::frame();
}

void PowerupManager::afterPowerupAnimation() {
    _listeningForQuickDraw = true;
    _powerupUI->setQuickDrawProgress(0, quickDrawSeconds, 1, [self = Ref(this)] {
        if (self)
            self->quickDrawOver();
    });
    _powerupTimer = 0;
}

void PowerupManager::rewardQuickDrawBonus() {
    ++_quickDrawsUsed;
    _powerupUI->setQuickDrawProgress(0, 0.2f, -1, nullptr);
    // The count was raised above, so the bonus grows with each quick draw: with a setting of 100,
    // the first gives 100 and the second 200.
    const int points = Helpers::settingInt("quickdraw_bonus") * _quickDrawsUsed;
    _powerupUI->createQuickDrawPopup(quickDrawBonus(), points);
    _listeningForQuickDraw = false;
    object().component<ScoreManager>()->givePoints(points);
}

void PowerupManager::pauseQuickDraw() {
    _powerupUI->pauseQuickDraw(true);
    _unpause = _playState->playArea()->onUnpause.add(this, [this] { unpauseQuickDraw(); });
}

void PowerupManager::unpauseQuickDraw() {
    _powerupUI->pauseQuickDraw(false);
    _unpause.end();
}
