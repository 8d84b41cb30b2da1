#pragma once

#include "engine/value/ValueMap.h"

class CardStack;

// The record of a stack, as a layout holds it: how its cards are fanned out. Only the editor reads it.
struct SaveStack {
    explicit SaveStack(const CardStack &save) { updateStack(save); }
    explicit SaveStack(const engine::ValueMap &record);

    // Keys that the editor doesn't know stay.
    void updateStack(const CardStack &save);

    int id = 0;
    engine::ValueMap stack;
};
