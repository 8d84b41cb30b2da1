#pragma once

#include "engine/base/Event.h"
#include "engine/object/Ref.h"

#include <map>
#include <set>
#include <string>

class PlayState;

namespace stage {

// What a resident's days add up to, for designers: what his games were like, what he has met, since when and how often,
// and which missions he could do.
class Tally {
public:
    void beginDay(int day) { _day = day; }
    // Call it every moment: counts the dialogs, toasts and shows that have come on the screen since the last time.
    void look();
    void meet(const std::string &what);
    // Follows the points of a game from its deal on, and counts it once it is over.
    void beginGame(const PlayState &game);
    void endGame(const PlayState &game);
    void endDay();
    void print() const;

private:
    struct Meeting {
        int firstDay = 0, times = 0;
        std::set<int> days;
    };
    struct Games {
        int all = 0, won = 0, longestStreak = 0, sumOfStreaks = 0;
        double points = 0; // and of these:
        double ofStreaks = 0, afterTheTable = 0;
    };
    struct Mission {
        int offered = 0, done = 0;
    };

    int _day = 0;
    std::map<std::string, Meeting> _meetings;
    std::set<std::string> _present;
    Games _games;
    engine::Subscription _points;
    std::map<std::string, Mission> _missions;
};

} // namespace stage
