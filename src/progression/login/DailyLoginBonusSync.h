#pragma once

#include "engine/object/Component.h"

// Tells how the player stands with the daily bonus, a row of "daily_login_bonus" for each day of a streak. Claiming it
// is the business of the dialog "ModalDailyLoginBonus", in a game that has one. On the lobby's context.
class DailyLoginBonusSync : public engine::Component {
    REGISTERED;

public:
    bool bonusReady() const;
    int streak() const;
    int timeToNext() const; // 0 while it is ready
    bool missedYesterday() const;
    bool resetOnMiss() const;
    bool resetOnEnd() const;
    int nextBonus() const; // the id of the next gift

    // As a step of a queue of pop-ups: opens the dialog if the bonus is ready, and calls back when that has gone.
    void mainQueue(std::function<void()> callback);
};
