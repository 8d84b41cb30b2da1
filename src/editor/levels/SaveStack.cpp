/*
 * Carries a stack's fanning into its layout record.
 */
#include "editor/levels/SaveStack.h"

#include "editor/cards/CardStack.h"

SaveStack::SaveStack(const engine::ValueMap &record) : id(int(record["id"].integer())), stack(record) {}

// Overwrites the known keys one by one in the existing record, and keeps `id` equal to its "id".
void SaveStack::updateStack(const CardStack &save) {
    id = save.id();
    stack.set("id", id);
    stack.set("offsetX", save.offset().x);
    stack.set("offsetY", save.offset().y);
    stack.set("accelerationX", save.acceleration().x);
    stack.set("accelerationY", save.acceleration().y);
    stack.set("rotOffset", save.rotationOffset());
    stack.set("rotAcceleration", save.rotationAcceleration());
}
