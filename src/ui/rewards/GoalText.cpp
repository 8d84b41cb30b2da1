/*
 * Writes progress and target by the same rule, each judged on its own.
 */
#include "ui/rewards/GoalText.h"

#include "core/values/Formatting.h"
#include "data/markup/MarrowenML.h"
#include "engine/value/Convert.h"

#include <cmath>

using namespace engine;

std::string goalText(MarrowenML &goal) {
    const auto text = [](double number) {
        // Only whole numbers are shortened: 64000 becomes "64K", while 2.5 is written out.
        return number == std::floor(number) ? Helpers::KiloFormat(std::int64_t(number)) : convert::toText(number);
    };
    return text(goal.progressHuman()) + "/" + text(goal.targetHuman());
}
