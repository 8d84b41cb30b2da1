#pragma once

#include <cstdint>

// How often the program has asked for memory so far.
std::uint64_t allocations();
