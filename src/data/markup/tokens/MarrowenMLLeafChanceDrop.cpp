#include "data/markup/tokens/MarrowenMLLeafChanceDrop.h"

#include "data/rows/Reading.h"
#include "data/tables/TypeSelect.h"
#include "engine/base/Log.h"

using namespace engine;

namespace {

// What a group costs may be another group; so many in a row lead round in a circle.
constexpr int deepest = 20;
int depth = 0;

} // namespace

double MarrowenMLLeafChanceDrop::ofCost(const std::function<double(MarrowenML &)> &question) const {
    const auto group = TypeSelect::Select("chance_drop_groups", reading::wholeNumber(data()["group"]).value_or(0));
    if (!group)
        return 0;
    if (depth == deepest) {
        log::error("The chance drop group " + std::to_string(group->id()) + " costs itself");
        return 0;
    }
    struct Step {
        Step() { ++depth; }
        ~Step() { --depth; }
    } const step;
    return question(*group->getMML("cost"));
}

bool MarrowenMLLeafChanceDrop::canAfford() {
    return ofCost([](MarrowenML &cost) { return cost.canAfford(); }) != 0;
}

double MarrowenMLLeafChanceDrop::progress() {
    return ofCost([](MarrowenML &cost) { return cost.progress(); });
}
