#pragma once

#include "engine/value/Value.h"

// Lookup cells: a map, or the text of one, whose "lookup_type" names the rule by which its value is found whenever it
// is read: in the player's language, in other tables, or by what the player has.
class ValueLookup {
public:
    // Anything else comes back unchanged.
    static engine::Value Lookup(const engine::Value &value);
};
