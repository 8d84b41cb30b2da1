#include "progression/missions/GoalText.h"

#include "data/markup/MarrowenML.h"
#include "engine/value/Convert.h"

std::string goalText(MarrowenML &goal) {
    return engine::convert::toText(goal.progressHuman()) + "/" + engine::convert::toText(goal.targetHuman());
}
