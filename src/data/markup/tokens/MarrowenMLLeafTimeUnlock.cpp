#include "data/markup/tokens/MarrowenMLLeafTimeUnlock.h"

#include "core/time/ServerTime.h"
#include "data/rows/Reading.h"

using namespace engine;

std::optional<std::int64_t> MarrowenMLLeafTimeUnlock::secondsLeft() {
    const auto start = reading::wholeNumber(vars()[0]);
    if (!start)
        return {};
    return *start + reading::wholeNumber(data()["time"]).value_or(0) - ServerTime::get();
}

bool MarrowenMLLeafTimeUnlock::canAfford() {
    const auto left = secondsLeft();
    return left && *left <= 0;
}

double MarrowenMLLeafTimeUnlock::progress() {
    return double(std::max<std::int64_t>(secondsLeft().value_or(0), 0));
}
