/*
 * Lines up the selected stacks along one axis, either on the coordinate of the first reference
 * position or evenly spaced between the two outermost stacks. Both ways start with
 * checkAlignmentReady(), which takes the present multiple selection into _toAlign; without one, or
 * with too few reference positions, nothing moves.
 */
#include "editor/tools/Alignment.h"

#include "core/contexts/Game.h"
#include "editor/cards/CardStack.h"

#include <algorithm>

namespace {

void moveAlong(int axis, CardStack &stack, float place) {
    glm::vec2 position = stack.stackPosition();
    position[axis] = place;
    stack.setStackPosition(position);
}

} // namespace

bool Alignment::checkAlignmentReady() {
    _toAlign = Game::Context<SelectionManager>()->getSelectedCards();
    return _toAlign && _alignmentPositions.size() >= _alignmentPositionsReq;
}

void Alignment::takeFromReference(Axis axis) {
    if (checkAlignmentReady())
        for (const auto &stack : *_toAlign)
            moveAlong(axis, *stack, _alignmentPositions.front()[axis]);
}

void Alignment::spreadAlong(Axis axis) {
    if (!checkAlignmentReady())
        return;
    const auto placeOf = [axis](const std::shared_ptr<CardStack> &stack) { return stack->stackPosition()[axis]; };
    std::ranges::stable_sort(*_toAlign, {}, placeOf);
    // A stack that was selected twice takes one place.
    SelectionManager::Stacks stacks;
    for (const auto &stack : *_toAlign)
        if (std::ranges::find(stacks, stack) == stacks.end())
            stacks.push_back(stack);
    if (stacks.size() < 2)
        return;
    // Stacks at 0, 10 and 60 get a step of 60 / 2 = 30 and go to 0, 30 and 60. A single stack
    // would divide by zero, hence the return above.
    const float step = (placeOf(stacks.back()) - placeOf(stacks.front())) / float(stacks.size() - 1);
    // Snapping may move the first one, and the others then count from there.
    for (std::size_t i = 0; i < stacks.size(); ++i)
        moveAlong(axis, *stacks[i], placeOf(stacks.front()) + step * float(i));
}
