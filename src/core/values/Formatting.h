#pragma once

#include "engine/value/Convert.h"
#include "engine/value/Value.h"

#include <string>
#include <string_view>
#include <vector>

// Numbers and times as players read them.
namespace Helpers {

// A duration in seconds: "1d 2h" with short names, "1 days 2 hours" with long ones. Only so many parts are shown, the
// largest first; parts that are 0 are left out and don't count.
std::string TimeToHuman(const engine::Value &seconds, int parts, bool shortNames);

// The time of day of a time that the server names, or "3d" when it is days ago. The format is a pattern such as "h:mm
// tt"; without one it is "HH:mm", alike on every device.
std::string getTimeStamp(double unixTime, std::string_view format = {});
// A Unix time on the player's calendar, by a pattern such as "EEEE, dd MMMM yyyy". Names are in the player's language.
std::string DateToHuman(double unixTime, std::string_view pattern);

// Any number that a player reads: "1,234,567". Levels and players have numbers without separators, like houses.
template <class Number> std::string Grouped(Number number) {
    return engine::convert::decimals(double(number), 0, true);
}
// "25%", or "25 %" in German.
std::string Percent(int number);
enum class NumberToHumanFormat { Standard, TwoLine, SmallWord, TwoLineSmallWord, Condensed };
// A whole number in digits, such as "12345", as "12.3 K": in full up to that many digits.
std::string NumberToHuman(const std::string &digits, NumberToHumanFormat format, int fontSize = 60,
                          int cutOffLength = 3);
// "1,234", "12K", "1,234M". The rest is cut off, not rounded.
std::string KiloFormat(std::int64_t number);

// A number as its three leading digits and a unit: "1.23K", "123M".
struct SigFigNumber {
    float significance;
    int power; // of ten, a multiple of 3

    std::string ToString() const;
    std::string ToStringPadded() const; // with as many decimals as make three digits
};
SigFigNumber SigFigs(float number);

std::string ToUpperFirstLetter(std::string_view text);
// The text of that name in the table "stringuistics", with the values put in; the name itself when it has none.
std::string Localize(std::string_view name, const std::vector<engine::Value> &values = {});

} // namespace Helpers
