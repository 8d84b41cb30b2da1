#pragma once

#include "engine/value/Value.h"

namespace engine {

// An ordered list of values. Copies share one list.
class ValueList {
public:
    ValueList();
    ValueList(std::initializer_list<Value> values);

    std::size_t size() const;
    bool empty() const { return size() == 0; }
    // None beyond the end.
    Value operator[](std::size_t index) const;
    void set(std::size_t index, Value value);
    void add(Value value);
    void insert(std::size_t index, Value value);
    void remove(std::size_t index);
    void clear();
    void reserve(std::size_t count);

    const Value *begin() const;
    const Value *end() const;

    // Whether both are the same list, not merely equal ones.
    friend bool operator==(const ValueList &left, const ValueList &right);
};

} // namespace engine
