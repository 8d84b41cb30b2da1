/*
 * Cuts a text into words from the front and turns them into numbers, sizes and times. `_rest`
 * holds what is left and starts with a word or is empty, since the constructor trims both ends and
 * `drop` removes the spaces before the next word. The readers take their text through `word`, so
 * each uses up what it reads, even when it then refuses it; `peek` works on a copy and uses up
 * nothing.
 */
#include "tools/stage/Words.h"

#include "engine/value/Convert.h"

#include <chrono>
#include <cstdio>
#include <map>
#include <utility>

namespace stage {

namespace {

constexpr const char *spaces = " \t\r";

[[noreturn]] void refuse(const std::string &word, const std::string &wanted) {
    throw Failure("\"" + word + "\" is no " + wanted);
}

double toNumber(const std::string &word) {
    const auto number = engine::convert::parseNumber(word);
    // Written as a negated range so that a NaN, for which both comparisons are false, is refused
    // too.
    if (!number || !(*number >= 0 && *number <= 1e10))
        refuse(word, "number from 0 to ten billion");
    return *number;
}

std::string withoutPercent(const std::string &word) {
    // The bool counts as 1 or 0: "50%" keeps 2 of its 3 characters, "50" keeps both.
    return word.substr(0, word.size() - word.ends_with('%'));
}

// Whether the whole word has that form, which ends with "%n".
template <class... Numbers> bool scan(const std::string &word, const char *form, Numbers &...numbers) {
    // Stays -1 when the scan stops before "%n". With "1920x1080px" it becomes 9, which isn't the
    // word's 11, so trailing letters are refused as well.
    int length = -1;
    std::sscanf(word.c_str(), form, &numbers..., &length);
    return length == int(word.size());
}

} // namespace

// For a text of spaces alone the search gives npos, and npos + 1 is 0, so nothing is kept.
Words::Words(std::string_view text) : _rest(text.substr(0, text.find_last_not_of(spaces) + 1)) {
    drop(0);
}

void Words::drop(std::size_t count) {
    // If no further word follows, the search gives npos and the whole rest is erased. That also
    // covers a `count` beyond the end, as after the last word.
    _rest.erase(0, _rest.find_first_not_of(spaces, count));
}

bool Words::hasNumber() const {
    return engine::convert::parseNumber(withoutPercent(peek())).has_value();
}

bool Words::take(std::string_view expected) {
    if (peek() != expected)
        return false;
    word();
    return true;
}

void Words::finish() const {
    if (!atEnd())
        throw Failure("\"" + _rest + "\" is too much");
}

std::string Words::word() {
    if (atEnd())
        throw Failure("something is missing at the end");
    const bool isQuoted = _rest.starts_with('"');
    // Only a quoted word can end up with npos here; an unquoted one ends at the latest with the
    // text.
    const std::size_t end = isQuoted ? _rest.find('"', 1) : std::min(_rest.find_first_of(spaces), _rest.size());
    if (end == std::string::npos)
        throw Failure("a quotation mark is missing");
    // `isQuoted` skips the opening quote: for "a b" in quotes `end` is 4, and 3 characters are
    // taken from index 1.
    const std::string next = _rest.substr(isQuoted, end - isQuoted);
    drop(end + 1);
    return next;
}

std::string Words::rest() {
    if (atEnd())
        throw Failure("a text is missing at the end");
    return std::exchange(_rest, {});
}

double Words::number() {
    return toNumber(word());
}

glm::vec2 Words::point(glm::vec2 screen) {
    const auto coordinate = [this](float whole) {
        const std::string text = word();
        // 50% of a width of 1920 gives 960; a plain 50 stays 50 pixels.
        return toNumber(withoutPercent(text)) * (text.ends_with('%') ? whole / 100.0 : 1);
    };
    const double x = coordinate(screen.x);
    return {x, coordinate(screen.y)};
}

glm::ivec2 Words::size() {
    const std::string text = word();
    glm::ivec2 size{0};
    if (!scan(text, "%4dx%4d%n", size.x, size.y) || size.x < 1 || size.y < 1)
        refuse(text, "size such as 1920x1080");
    return size;
}

double Words::duration() {
    static const std::map<char, double> units{{'s', 1}, {'m', 60}, {'h', 60 * 60}, {'d', 24 * 60 * 60}};
    const std::string text = word();
    if (text.empty() || !units.contains(text.back()))
        refuse(text, "time such as 3d, 5h, 90m or 20s");
    // 90m gives 90 * 60 = 5400 seconds.
    return toNumber(text.substr(0, text.size() - 1)) * units.at(text.back());
}

double Words::moment() {
    using namespace std::chrono;
    const std::string text = word();
    unsigned years = 0, months = 0, days = 0, hours = 0, minutes = 0;
    const bool hasForm = scan(text, "%4u-%2u-%2uT%2u:%2u%n", years, months, days, hours, minutes);
    // `ok` refuses days that the month doesn't have, such as February 30.
    const year_month_day date{year(int(years)), month(months), day(days)};
    if (!hasForm || !date.ok() || years < 1970 || hours > 23 || minutes > 59)
        refuse(text, "moment such as 2027-03-01T12:00");
    // 1970-01-02T01:30 gives 86400 + 3600 + 1800 = 91800.
    return double(sys_seconds(sys_days(date)).time_since_epoch().count() + hours * 3600 + minutes * 60);
}

} // namespace stage
