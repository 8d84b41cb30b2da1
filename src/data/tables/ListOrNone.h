#pragma once

#include "engine/value/Value.h"

// A value that was asked for as a list: a list, or none when it was anything else. It has a type of its own so that
// `MarrowenML::Make` takes a missing list for an empty one, where a missing cell is a condition that is never met.
class ListOrNone : public engine::Value {
public:
    explicit ListOrNone(const engine::Value &value) : Value(value.isList() ? value : Value()) {}
};
