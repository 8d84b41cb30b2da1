#pragma once

#include "core/states/MonoStateMachine.h"

// Turns what waits for the player in the lobby into progress that they see, one kind at a time and once the pop-ups
// are through: experience into bubbles, tournament points into a climb on the leaderboard, puzzle pieces into the
// puzzle. Play collects the bubbles before the game begins. What the server leaves unconverted is tried again only
// when its row changes, or on the next visit. It stands on the main context, beside the `MainQueue`.
class XPConverter : public MonoStateMachine {
    REGISTERED;

public:
    bool isDone() const; // with all that waited so far; for tutorials

    void started() override;

private:
    struct StateBooting;
    struct StateIdle;
    struct StatePlayerXP;
    struct StateTournamentXP;
    struct StatePuzzleConversion;

    void detectState();
    bool isBusyElsewhere() const;
    bool takeUp(int currency, int progress);

    std::map<int, int> _tried; // by currency: how far it was when its conversion last began
};
