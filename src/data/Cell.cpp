#include "data/Cell.h"

#include "data/Reading.h"

#include <limits>

using namespace engine;

std::int64_t cell::whole(const Value &cell) {
    return reading::wholeNumber(cell).value_or(0);
}

int cell::whole32(const Value &cell) {
    using Limits = std::numeric_limits<int>;
    return int(std::clamp<std::int64_t>(whole(cell), Limits::min(), Limits::max()));
}

float cell::number(const Value &cell) {
    return float(reading::number(cell).value_or(0));
}
