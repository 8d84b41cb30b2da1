/*
 * Turns 64-bit draws into whole numbers or decimals within bounds; without a given seed, two
 * system draws are joined into one.
 */
#include "engine/value/Random.h"

#include "engine/base/Static.h"

namespace engine {

namespace {
Static<Random> shared;
}

Random::Random() : Random((std::uint64_t(std::random_device()()) << 32) | std::random_device()()) {}

Random &Random::global() {
    return *shared;
}

std::int64_t Random::whole(std::int64_t first, std::int64_t end) {
    if (first >= end)
        return first;
    const std::uint64_t count = std::uint64_t(end) - std::uint64_t(first);
    // Draws beyond the last full round would favour the first numbers.
    const std::uint64_t surplus = (0 - count) % count;
    // For 10 numbers the surplus is 6, so draws 0 to 5 are repeated and each remainder stays
    // equally likely.
    std::uint64_t drawn = bits();
    while (drawn < surplus)
        drawn = bits();
    return std::int64_t(std::uint64_t(first) + drawn % count);
}

double Random::decimal(double first, double last) {
    constexpr std::uint64_t most = (std::uint64_t(1) << 53) - 1;
    const double part = double(bits() >> 11) / double(most);
    // Weighing both ends avoids their difference, which could overflow.
    return first * (1 - part) + last * part;
}

} // namespace engine
