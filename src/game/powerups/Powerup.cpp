#include "game/powerups/Powerup.h"

#include "data/tables/TypeRow.h"
#include "game/powerups/PowerupCatalogue.h"

Powerup::Powerup(std::shared_ptr<TypeRow> row)
    : _row(std::move(row)),
      _maxRoundUses(_row->getInt("max_per_round")),
      _maxGameUses(_row->getInt("max_per_game")),
      _weight(_row->getInt("draw_weight")) {
    checkAvailable();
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
