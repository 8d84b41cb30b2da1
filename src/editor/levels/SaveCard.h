#pragma once

#include "engine/value/ValueMap.h"

class Card;

// The record of a card of the editor's table, as a layout holds it.
struct SaveCard {
    explicit SaveCard(const Card &source);

    engine::ValueMap card;
};
