#pragma once

#include "core/states/Hook.h"
#include "engine/object/Component.h"

// Before a game, asks the player who has at most "low_star_count" gems, or else at most "low_coin_count" coins, whether
// to buy some first; at most once in "low_currency_cooldown" seconds. Put it on the lobby. It only holds the game's
// start up while its dialogs are open, and never stops it.
class CurrencyChecker : public engine::Component {
    REGISTERED;

public:
    void started() override;
    void hookBeforePlay(const Hook::Ref &hook);

private:
    void ask(const char *questionKey, void (CurrencyChecker::*yes)());
    void doStars();
    void doCoins();
    void offer(int category, std::string_view target);
    void resume();

    Hook::Ref _hook; // the start that waits for the answer
};
