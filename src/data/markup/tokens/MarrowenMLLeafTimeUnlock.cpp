/*
 * Adds the data's "time" to the start: 1000 and 60 leave 10 seconds at 1050. Without a start
 * canAfford says no, though progress is 0 as well, so 0 alone doesn't mean open.
 */
#include "data/markup/tokens/MarrowenMLLeafTimeUnlock.h"

#include "core/time/ServerTime.h"
#include "data/rows/Reading.h"

using namespace engine;

std::optional<double> MarrowenMLLeafTimeUnlock::secondsLeft() {
    const auto start = reading::wholeNumber(vars()[0]);
    if (!start)
        return {};
    return double(*start) + double(reading::wholeNumber(data()["time"]).value_or(0)) - ServerTime::get();
}

bool MarrowenMLLeafTimeUnlock::canAfford() {
    const auto left = secondsLeft();
    return left && *left <= 0;
}

double MarrowenMLLeafTimeUnlock::progress() {
    return std::max(secondsLeft().value_or(0), 0.0);
}
