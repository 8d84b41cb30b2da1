#pragma once

#include <cstdint>

class TieInDataSource;

// A place in a ranking, for all cells that show one. Whoever has scored and is among the first three gets a medal.
namespace Place {

// From 1 for gold to 3; 0 without one.
int medalOf(int rank, std::int64_t score);
// Sets what the template "ui/place" shows: "place", or "hasMedal" and "medal".
void fill(TieInDataSource &cell, int rank, std::int64_t score);

} // namespace Place
