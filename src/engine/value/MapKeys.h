#pragma once

#include "engine/value/Value.h"

#include <vector>

namespace engine {

// The different keys of a map, in order. All rows of a table share one, so that a row costs no more than its values.
class MapKeys {
public:
    static constexpr std::size_t none = std::size_t(-1);

    std::size_t size() const { return _names.size(); }
    std::string_view operator[](std::size_t position) const { return _names[position].text(); }
    std::size_t find(std::string_view key) const;

    // The key must be new.
    void add(std::string_view key);
    void remove(std::size_t position);

private:
    // Up to this many names are searched one by one.
    static constexpr std::size_t few = 12;

    std::size_t home(std::string_view key) const;
    void index(std::size_t position) const;
    void unindex(std::size_t position);

    std::vector<Value> _names;
    // Open addressing: each slot holds a position plus one, or 0. Made by the first search.
    mutable std::vector<std::uint32_t> _slots;
};

} // namespace engine
