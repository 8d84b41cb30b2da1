#include "game/powerups/Powerup.h"

#include "core/config/SettingId.h"
#include "core/config/Settings.h"
#include "data/tables/TypeRow.h"
#include "game/powerups/PowerupCatalogue.h"
#include "game/powerups/PowerupManager.h"

#include <map>

Powerup::Powerup(std::shared_ptr<TypeRow> row)
    : _row(std::move(row)),
      _maxRoundUses(_row->getInt("max_per_round")),
      _maxGameUses(_row->getInt("max_per_game")),
      _weight(_row->getInt("draw_weight")) {
    checkAvailable();
}

Powerup::Effect Powerup::effectOf(int id) {
    static const std::map<int, Effect> effects{
        {PowerupId::Reveal, [](PowerupManager &game) { game.playReveal(); }},
        {PowerupId::DoublePoints, [](PowerupManager &game) { game.playDoubleXp(); }},
        {PowerupId::Shot, [](PowerupManager &game) { game.playGunShot(1); }},
        {PowerupId::DoubleShot, [](PowerupManager &game) { game.playGunShot(2); }},
        {PowerupId::HandfulOfCards,
         [](PowerupManager &game) { game.playExtraCards(Helpers::settingInt("extra_cards_powerup_payout")); }},
        {PowerupId::RewardHerd, [](PowerupManager &game) { game.playRewardPowerup(SettingId::RewardHerdPayout); }},
        {PowerupId::EventHerd, [](PowerupManager &game) { game.playRewardPowerup(SettingId::EventRewardHerdPayout); }},
    };
    const auto effect = effects.find(id);
    return effect == effects.end() ? nullptr : effect->second;
}

int Powerup::id() const {
    return _row->id();
}

std::string Powerup::powerupName() const {
    return _row->getString("name");
}

bool Powerup::powerupAvailable() {
    checkAvailable();
    return _powerupAvailable;
}

void Powerup::checkAvailable() {
    _powerupAvailable = PowerupCatalogue::owned(id()) > 0 && checkUseable();
}

bool Powerup::checkUseable() const {
    const auto under = [](int uses, int limit) { return limit == -1 || uses < limit; };
    return under(_usePerRound, _maxRoundUses) && under(_usePerGame, _maxGameUses);
}

void Powerup::powerUpUsed() {
    ++_usePerRound;
    ++_usePerGame;
    checkAvailable();
}

void Powerup::roundOver() {
    _usePerRound = 0;
    checkAvailable();
}
