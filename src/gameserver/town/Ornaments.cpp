/*
 * Keeps one row for each run, with a bit mask of the days and, for each stage, how many ornaments
 * were paid. What can be hung and which stage is in hand are worked out from these on each call.
 */
#include "gameserver/town/Ornaments.h"

#include "gameserver/commands/Command.h"

#include <algorithm>

namespace gameserver {

static std::string paidColumn(std::int64_t stage) {
    return "paid_" + std::to_string(stage);
}

// The column "days" has a bit for each.
Ornaments::Ornaments(const Command &command, const Run &run)
    : _row(command.secret("ornaments", std::to_string(run.id))) {}

bool Ornaments::exist() const {
    return _row.exists();
}

void Ornaments::take(std::int64_t day) {
    const std::int64_t days = _row.number("days"), bit = std::int64_t(1) << day;
    if (!(days & bit))
        _row.set("days", days | bit);
}

void Ornaments::pay(std::int64_t stage) {
    // Keeps the number and not a mere flag: if one more is found in that stage later, found
    // exceeds paid again.
    _row.set(paidColumn(stage), found(stage));
}

std::int64_t Ornaments::found(std::int64_t stage, std::int64_t lastDay) const {
    // Stage 1 has the days 8 to 15. A last day of 10 counts only 8 to 10, and one of 7 counts
    // none.
    const std::int64_t first = stage * SeasonStages::days, last = std::min(first + SeasonStages::days - 1, lastDay);
    std::int64_t count = 0;
    for (std::int64_t day = first; day <= last; ++day)
        count += _row.number("days") >> day & 1;
    return count;
}

std::int64_t Ornaments::paid(std::int64_t stage) const {
    return _row.number(paidColumn(stage));
}

std::optional<std::int64_t> Ornaments::stageInHand(std::int64_t day) const {
    for (std::int64_t stage = 0; stage < SeasonStages::count && stage * SeasonStages::days <= day; ++stage)
        if (canBeHung(stage, day) || (found(stage) > 0 && day + 1 < (stage + 1) * SeasonStages::days))
            return stage;
    return {};
}

bool Ornaments::canBeHung(std::int64_t stage, std::int64_t day) const {
    // The last day of a stage is enough: stage 0 can be hung from day 7 on.
    return found(stage) > paid(stage) && day + 1 >= (stage + 1) * SeasonStages::days;
}

std::int64_t Ornaments::stagesBefore(std::int64_t stage) const {
    std::int64_t count = 0;
    while (--stage >= 0)
        count += found(stage) > 0;
    return count;
}

} // namespace gameserver
