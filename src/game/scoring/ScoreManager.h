#pragma once

#include "engine/object/Component.h"

// Keeps the score of one game.
// Stand-in: it only adds up what it is given.
class ScoreManager : public engine::Component {
    REGISTERED;

public:
    int score() const { return _score; }
    void givePoints(int points) { _score += points; }

private:
    int _score = 0;
};
