#pragma once

#include <cstdint>
#include <string_view>

namespace engine {

// SipHash-2-4, for tables whose keys strangers may choose. Without its secret nobody can tell which texts fall into one
// slot, where they would make each other's search long.
class SipHash {
public:
    SipHash(); // with a secret from the system
    SipHash(std::uint64_t first, std::uint64_t second) : _first(first), _second(second) {}

    std::uint64_t operator()(std::string_view text) const;

private:
    std::uint64_t _first, _second;
};

} // namespace engine
