/*
 * Looks up the group's row and puts the question to its "cost" expression. The answer stays 0 when
 * the group is unknown.
 */
#include "data/markup/tokens/MarrowenMLLeafChanceDrop.h"

#include "data/markup/CircleGuard.h"
#include "data/rows/Reading.h"
#include "data/tables/TypeSelect.h"

using namespace engine;

double MarrowenMLLeafChanceDrop::ofCost(const std::function<double(MarrowenML &)> &question) const {
    const auto group = TypeSelect::Select("chance_drop_groups", reading::wholeNumber(data()["group"]).value_or(0));
    double answer = 0;
    if (group) // what it costs may be another group
        CircleGuard::run(data(), [&] { answer = question(*group->getMML("cost")); });
    return answer;
}

bool MarrowenMLLeafChanceDrop::canAfford() {
    // ofCost carries numbers only, so a yes travels as 1 and a no as 0.
    return ofCost([](MarrowenML &cost) { return cost.canAfford(); }) != 0;
}

double MarrowenMLLeafChanceDrop::progress() {
    return ofCost([](MarrowenML &cost) { return cost.progress(); });
}
