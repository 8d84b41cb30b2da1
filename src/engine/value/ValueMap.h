#pragma once

#include "engine/value/Value.h"

namespace engine {

// Values by text key, in the order of insertion; replacing a value keeps its place. Copies share one map.
class ValueMap {
public:
    struct Entry;

    ValueMap();
    ValueMap(std::initializer_list<std::pair<std::string_view, Value>> entries);

    std::size_t size() const;
    bool empty() const { return size() == 0; }
    bool has(std::string_view key) const;
    // None when there is no such key.
    Value operator[](std::string_view key) const;
    const Value *find(std::string_view key) const;
    void set(std::string_view key, Value value);
    bool remove(std::string_view key);
    void clear();

    // Entries offer `key` (a text view) and `value`.
    const Entry *begin() const;
    const Entry *end() const;

    // Whether both are the same map, not merely equal ones.
    friend bool operator==(const ValueMap &left, const ValueMap &right);
};

} // namespace engine
