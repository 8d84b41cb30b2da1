/*
 * Writes numbers, durations, dates and named texts the way players read them, with words from
 * LocalizationLoader and the TypeSelect tables. TimeToHuman keeps its last answer in lastDuration
 * and calls inWords when the request or the language has changed. Dates go through the ICU library
 * in formatted, except for the plain time of day. Shortened numbers are either rounded, as in
 * NumberToHuman and SigFigs, or cut off, as in KiloFormat.
 */
#include "core/values/Formatting.h"

#include "core/time/Dates.h"
#include "core/time/ServerTime.h"
#include "core/values/Placeholders.h"
#include "data/tables/LocalizationLoader.h"
#include "data/tables/TypeSelect.h"
#include "engine/base/Static.h"
#include "engine/base/Time.h"
#include "engine/value/Convert.h"
#include "engine/value/Pattern.h"
#include "engine/value/Unicode.h"

#include <cmath>
#include <unicode/dtfmtsym.h>
#include <unicode/smpdtfmt.h>

using namespace engine;

namespace {

// What TimeToHuman was asked for. The defaulted comparison covers every field, so a field added
// here counts in the cache check by itself.
struct Duration {
    int seconds = 0;
    int parts = 0;
    bool shortNames = false;

    friend bool operator==(const Duration &, const Duration &) = default;
};

// The duration that was asked for last: countdowns ask for the same one in every frame.
struct LastDuration {
    Duration asked;
    // Part of the key, since the same duration reads differently once the player changes the
    // language.
    std::string language;
    std::string text;
};
Static<LastDuration> lastDuration;

constexpr int minute = 60, hour = 60 * minute, day = 24 * hour;

struct Unit {
    const char *key;
    const char *english; // before the tables have come
    int seconds;
};
// The order matters: inWords hands the remainder down from the largest unit to the smallest, and
// takes units[3] for a duration of nothing.
constexpr Unit units[] = {{"Source.DAYS", "days", day},
                          {"Source.HOURS", "hours", hour},
                          {"Source.MINUTES", "minutes", minute},
                          {"Source.SECONDS", "seconds", 1}};

std::string wordOf(const Unit &unit, bool shortName) {
    std::string word = LocalizationLoader::GetLocalized(unit.key);
    if (word.empty())
        word = unit.english;
    // The short name is the first character, not the first byte, and follows the number directly:
    // "d" against " days". The English fallback above makes sure that there is a first character.
    return shortName ? std::string(unicode::characters(word).front()) : " " + word;
}

std::string inWords(const Duration &duration) {
    // Times that have run out read as zero too, with the short name even where long ones were
    // asked for: "0s" in English.
    if (duration.seconds <= 0)
        return "0" + wordOf(units[3], true);
    std::string text;
    int shown = 0;
    int rest = duration.seconds;
    for (const Unit &unit : units) {
        // 93784 seconds are 1 day, 2 hours, 3 minutes and 4 seconds; with two parts the text ends
        // after the hours. What follows is cut off, not rounded.
        const int count = rest / unit.seconds;
        rest %= unit.seconds;
        if (count == 0 || shown == duration.parts)
            continue;
        text += (shown++ ? " " : "") + Helpers::Grouped(count) + wordOf(unit, duration.shortNames);
    }
    return text;
}

std::string formatted(double unixTime, const std::string &pattern, const icu::Locale &locale) {
    UErrorCode error = U_ZERO_ERROR;
    icu::UnicodeString text;
    // ICU counts in milliseconds, Unix time in seconds.
    icu::SimpleDateFormat(icu::UnicodeString::fromUTF8(pattern), locale, error).format(unixTime * 1000, text);
    std::string utf8;
    return text.toUTF8String(utf8);
}

// Without the library, which would hold up the frame that first needs it.
std::string inHoursAndMinutes(double unixTime) {
    const std::tm time = Helpers::unixTimeStampToDateTime(unixTime);
    // The placeholder text sets the size of the buffer: five characters and the closing null,
    // exactly what "%H:%M" writes.
    char text[] = "HH:mm";
    std::strftime(text, sizeof text, "%H:%M", &time);
    return text;
}

std::string inTimeFormat(double unixTime, std::string_view format) {
    if (format.empty())
        return inHoursAndMinutes(unixTime);
    // "tt" is the half of the day, which the library calls "a".
    const std::string pattern = Pattern("tt?").replaceAll(format, "a");
    return formatted(unixTime, pattern, "en_US_POSIX"); // alike on every device
}

// The name of the numbers with so many groups of three digits.
std::string groupName(std::size_t groups) {
    const auto row = TypeSelect::Select("number_groups", int(groups));
    return row ? row->getString("name") : "";
}

constexpr const char *Magnitutes[] = {"", "K", "M", "B", "T", "Q", "AA", "BB", "CC", "DD", "EE", "FF", "GG"};

const char *unitOf(int power) {
    // Power 6 is entry 2, "M". Powers beyond the table keep its last unit instead of reading past
    // the end.
    return Magnitutes[std::min(std::size_t(power / 3), std::size(Magnitutes) - 1)];
}

} // namespace

std::string Helpers::TimeToHuman(const Value &seconds, int parts, bool shortNames) {
    const Duration asked{convert::toInt32(seconds), parts, shortNames};
    std::string language = LocalizationLoader::MyLanguageCode();
    // An empty text means that nothing has been kept yet. The language is moved from only after
    // the comparison.
    if (lastDuration->text.empty() || lastDuration->asked != asked || lastDuration->language != language)
        *lastDuration = {asked, std::move(language), inWords(asked)};
    return lastDuration->text;
}

std::string Helpers::getTimeStamp(double unixTime, std::string_view format) {
    // The cast cuts off the fraction: 47 hours ago is "1d". Anything less than 24 hours ago, or
    // still to come, shows its time of day.
    const auto days = std::int64_t((ServerTime::getAccurate() - unixTime) / day);
    return days <= 0 ? inTimeFormat(unixTime, format) : std::to_string(days) + "d";
}

std::string Helpers::DateToHuman(double unixTime, std::string_view pattern) {
    return formatted(unixTime, std::string(pattern), LocalizationLoader::MyLanguageCode().c_str());
}

std::string Helpers::Percent(int number) {
    return LocalizationLoader::GetLocalized("Source.PERCENT", {number});
}

std::string Helpers::NumberToHuman(const std::string &digits, NumberToHumanFormat format, int fontSize,
                                   int cutOffLength) {
    const auto length = int(digits.size());
    // With a cut-off of 5, "12345" stays whole as "12,345". Below four digits there is nothing to
    // group, so the text is returned without being parsed.
    if (cutOffLength >= length)
        return length < 4 ? digits : Grouped(convert::toInt64(digits));
    // The leading group and two digits more, of which one is shown.
    const int head = length % 3 == 0 ? 6 : length % 3 + 3;
    const float tenths = std::nearbyint(float(convert::toInt64(digits.substr(0, std::size_t(head)))) / 100);
    const std::string value = convert::decimals(tenths / 10, 1, true);
    const std::string word = groupName(std::size_t(std::max(0, length - head) / 3 + 1));
    const std::string small = "<size=" + std::to_string(fontSize) + ">" + word + "</size>";
    switch (format) {
    case NumberToHumanFormat::Standard:
        return value + " " + word;
    case NumberToHumanFormat::Condensed:
        return value + word;
    case NumberToHumanFormat::SmallWord:
        return value + " " + small;
    case NumberToHumanFormat::TwoLine:
    case NumberToHumanFormat::TwoLineSmallWord:
        return value + "\n" + small;
    }
    // Reached only by a value outside the enumeration. Without a default case, compilers can warn
    // when a new format is not handled above.
    return value;
}

std::string Helpers::KiloFormat(std::int64_t number) {
    // The limits are ten of each unit, so at least two digits are left: 9,999 stays whole, 10,000
    // is "10K" and 9,999,999 is still "9,999K". Negative numbers are never shortened.
    if (number >= 10'000'000)
        return Grouped(number / 1'000'000) + "M";
    if (number >= 10'000)
        return Grouped(number / 1000) + "K";
    return Grouped(number);
}

Helpers::SigFigNumber Helpers::SigFigs(float number) {
    const double rounded = std::nearbyint(double(number));
    const std::string digits = convert::decimals(std::abs(rounded), 0);
    // Up to three digits need no unit; the number is just rounded to a whole one.
    if (digits.size() < 4)
        return {float(rounded), 0};
    // The fourth digit decides the rounding. 1234567 gives 123 and power 4; the loop then divides
    // twice, up to 1.23 and power 6, which reads as "1.23M".
    double significance = convert::toInt32(digits.substr(0, 3)) + (digits[3] >= '5');
    int power = int(digits.size()) - 3;
    for (; power % 3 != 0; ++power)
        significance /= 10;
    // The digits were taken from the absolute value, so the sign has to be put back.
    return {float(std::copysign(significance, rounded)), power};
}

std::string Helpers::SigFigNumber::ToString() const {
    return convert::toText(significance) + unitOf(power);
}

std::string Helpers::SigFigNumber::ToStringPadded() const {
    // The sign must not count, or every negative number would be taken for one below 10.
    const float size = std::abs(significance);
    return size < 100 ? convert::decimals(significance, size < 10 ? 2 : 1) + unitOf(power) : ToString();
}

std::string Helpers::ToUpperFirstLetter(std::string_view text) {
    return unicode::upperFirst(text);
}

std::string Helpers::Localize(std::string_view name, const std::vector<Value> &values) {
    const auto table = TypeSelect::Select("stringuistics");
    const auto row = table ? table->where("name", "=", name)->first() : nullptr;
    // A missing table and a missing row end alike: the name itself is shown.
    if (!row)
        return std::string(name);
    const std::string text = row->getString("text");
    const auto filled = fillPlaceholders(text, values);
    // The tables write a line break as a backslash and an "n". It is replaced after filling, so it
    // also works inside a value. A text that can't be filled comes back untouched, placeholders
    // and all.
    return filled ? Pattern(R"(\\n)").replaceAll(*filled, "\n") : text;
}
