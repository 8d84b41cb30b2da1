/*
 * Keeps a map's keys in order and finds the position of a key. Up to 12 keys are compared one by
 * one; for more, the first search builds a hash index of slots. While that index exists, adding
 * and removing keep it in step with the names, or drop it for a later search to rebuild.
 */
#include "engine/value/MapKeys.h"

#include "engine/value/SipHash.h"

#include <bit>

namespace engine {

std::size_t MapKeys::find(std::string_view key) const {
    if (size() <= few) {
        for (std::size_t position = 0; position < size(); ++position)
            if ((*this)[position] == key)
                return position;
        return none;
    }
    if (_slots.empty()) {
        // At most half full at first: 13 keys get 32 slots. Some slot must stay 0, since that is
        // what ends a probe.
        _slots.resize(std::bit_ceil(size() * 2));
        for (std::size_t position = 0; position < size(); ++position)
            index(position);
    }
    for (std::size_t slot = home(key); _slots[slot]; slot = (slot + 1) & (_slots.size() - 1))
        if ((*this)[_slots[slot] - 1] == key)
            return _slots[slot] - 1;
    return none;
}

void MapKeys::add(std::string_view key) {
    _names.emplace_back(key);
    if (_slots.empty())
        return;
    // With 32 slots the 25th key drops the index, and a search right after makes one of 64.
    if (size() * 4 > _slots.size() * 3)
        _slots.clear();
    else
        index(size() - 1);
}

void MapKeys::remove(std::size_t position) {
    // This must come before the erase, because it hashes the names at their old positions.
    if (!_slots.empty())
        unindex(position);
    _names.erase(_names.begin() + std::ptrdiff_t(position));
}

// The keys may be a stranger's, who knows every ordinary hash.
std::size_t MapKeys::home(std::string_view key) const {
    static const SipHash hash;
    return hash(key) & (_slots.size() - 1);
}

void MapKeys::index(std::size_t position) const {
    std::size_t slot = home((*this)[position]);
    while (_slots[slot])
        slot = (slot + 1) & (_slots.size() - 1);
    _slots[slot] = std::uint32_t(position + 1);
}

// Closes the gap in the chain of slots, then counts the later positions down: removing must not cost a new index.
void MapKeys::unindex(std::size_t position) {
    const std::size_t mask = _slots.size() - 1;
    std::size_t gap = home((*this)[position]);
    while (_slots[gap] != position + 1)
        gap = (gap + 1) & mask;
    for (std::size_t slot = (gap + 1) & mask; _slots[slot]; slot = (slot + 1) & mask) {
        const std::size_t wanted = home((*this)[_slots[slot] - 1]);
        // A key may move back only if its home doesn't lie behind the gap. With 32 slots, gap 30,
        // slot 1 and home 31, 2 is less than 3, so it stays.
        if (((slot - wanted) & mask) >= ((slot - gap) & mask)) {
            _slots[gap] = _slots[slot];
            gap = slot;
        }
    }
    _slots[gap] = 0;
    if (position + 1 < size())
        for (std::uint32_t &slot : _slots)
            slot -= slot > position;
}

} // namespace engine
