#pragma once

#include <memory>
#include <string>

class PowerupManager;
class TypeRow;

// One power-up that the bar may grant, and how often it was used. `PowerupManager` holds one of each for one game.
class Powerup {
public:
    explicit Powerup(std::shared_ptr<TypeRow> row); // of "power_ups"

    // What the bar does with the power-up of that id; null for one that it can't carry out.
    using Effect = void (*)(PowerupManager &);
    static Effect effectOf(int id);

    int id() const;
    int weight() const { return _weight; }
    std::string powerupName() const;

    // Owned, and under both limits of use.
    bool powerupAvailable();
    void checkAvailable();
    // Under both limits, whatever the stock.
    bool powerupUseable() const { return checkUseable(); }
    bool checkUseable() const;

    void powerUpUsed();
    void roundOver();

private:
    std::shared_ptr<TypeRow> _row;
    int _maxRoundUses; // -1 for no limit, like the next
    int _maxGameUses;
    int _weight;
    int _usePerRound = 0;
    int _usePerGame = 0;
    bool _powerupAvailable = false;
};
