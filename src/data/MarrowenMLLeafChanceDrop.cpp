/*
 * Answers affordability and progress from the cost of a chance drop group, looked up afresh for
 * each question.
 */
#include "data/MarrowenMLLeafChanceDrop.h"

#include "data/Reading.h"
#include "data/TypeSelect.h"

using namespace engine;

// A group cell that is no number is looked up as 0. An unknown group gives null.
MarrowenML::Node MarrowenMLLeafChanceDrop::cost() const {
    const auto group = TypeSelect::Select("chance_drop_groups", reading::wholeNumber(data()["group"]).value_or(0));
    return group ? group->getMML("cost") : nullptr;
}

bool MarrowenMLLeafChanceDrop::canAfford() {
    const Node price = cost();
    return price && price->canAfford();
}

double MarrowenMLLeafChanceDrop::progress() {
    const Node price = cost();
    return price ? price->progress() : 0;
}
