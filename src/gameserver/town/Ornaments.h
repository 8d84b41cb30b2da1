#pragma once

#include "contract/SeasonStages.h"
#include "gameserver/town/Schedule.h"

namespace gameserver {

class Command;
class Row;

// A player's ornaments in one run of the advent calendar: one for each day on which he came, in three stages of eight
// days. Those of a stage are paid together, when they are hung or when the calendar is over. Days and stages count from
// 0. All else that the game shows follows from these and the date, so a wrong clock changes nothing for good.
class Ornaments {
public:
    Ornaments(const Command &command, const Run &run);

    bool exist() const;
    void take(std::int64_t day); // once, however often he comes
    void pay(std::int64_t stage);

    // A clock that was ahead may have brought some whose day is still to come.
    std::int64_t found(std::int64_t stage, std::int64_t lastDay = SeasonStages::count * SeasonStages::days - 1) const;
    std::int64_t paid(std::int64_t stage) const;
    // The stage whose ornaments he holds on that day: later ones wait until they are hung. Empty when all are.
    std::optional<std::int64_t> stageInHand(std::int64_t day) const;
    bool canBeHung(std::int64_t stage, std::int64_t day) const;
    // Of the stages before that one, those for which he came. Rewards grow with their number.
    std::int64_t stagesBefore(std::int64_t stage) const;

private:
    Row &_row;
};

} // namespace gameserver
