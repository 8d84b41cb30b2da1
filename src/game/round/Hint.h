#pragma once

#include "engine/base/Event.h"
#include "engine/object/Ref.h"

#include <vector>

class PlayState;

// Shakes the next move for a player who hesitates: a card of the table, failing that a pocket card, failing that the
// deck. Lives for one round; every move starts its time anew.
class Hint {
public:
    // Only beginners get hints.
    static bool IsWanted();

    explicit Hint(PlayState &game);
    void onFrame();

private:
    template <class... Arguments> void restartOn(engine::Event<Arguments...> &move);
    void show() const;

    engine::Ref<PlayState> _game;
    float _hintTime;
    float _hintTimer = 0;
    std::vector<engine::Subscription> _moves;
};
