#pragma once

#include <cstddef>
#include <cstdint>
#include <random>
#include <utility>

namespace engine {

// A source of chance. The same seed gives the same draws on every device.
class Random {
public:
    Random(); // seeded by the system
    explicit Random(std::uint64_t seed) : _source(seed) {}

    // What the whole game draws from. Assign another one to it to make the draws repeatable.
    static Random &global();

    std::uint64_t bits() { return _source(); }

    // From `first` up to `end` - 1; `first` when nothing lies between.
    std::int64_t whole(std::int64_t first, std::int64_t end);

    // Both ends included.
    double decimal(double first, double last);

    template <class List> void shuffle(List &list) {
        for (std::size_t rest = list.size(); rest > 1; --rest)
            std::swap(list[index(rest)], list[rest - 1]);
    }

    // The list must not be empty.
    template <class List> auto &pick(List &list) { return list[index(list.size())]; }

private:
    std::size_t index(std::size_t size) { return std::size_t(whole(0, std::int64_t(size))); }

    std::mt19937_64 _source;
};

} // namespace engine
