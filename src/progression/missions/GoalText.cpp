/*
 * Joins progress and target into one text, dropping fractions first, so 3.9 of 10 gives "3/10".
 */
#include "progression/missions/GoalText.h"

#include "core/values/Formatting.h"
#include "data/markup/MarrowenML.h"

std::string goalText(MarrowenML &goal) {
    const auto text = [](double number) { return Helpers::KiloFormat(std::int64_t(number)); };
    return text(goal.progressHuman()) + "/" + text(goal.targetHuman());
}
