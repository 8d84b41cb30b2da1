/*
 * Splits lines at spaces and keeps the name=value words in a map. A value leaves the map when it
 * is taken, so finish must wait until every reader has had its turn; what is left then is a name
 * that none of them asked for.
 */
#include "tools/sounds/Settings.h"

#include <cstdlib>
#include <stdexcept>

namespace sounds {

std::string takeWord(std::string &line) {
    line.erase(0, line.find_first_not_of(' '));
    std::string word = line.substr(0, line.find(' '));
    line.erase(0, word.size());
    return word;
}

float readNumber(const std::string &text) {
    char *end = nullptr;
    const float number = std::strtof(text.c_str(), &end);
    // The conversion stops at the first character that it can't use, so 4x leaves end at the x and
    // is refused.
    if (text.empty() || *end)
        throw std::runtime_error("expected a number instead of " + text);
    return number;
}

Settings::Settings(const std::string &words) {
    for (std::string rest = words, word; !(word = takeWord(rest)).empty();) {
        const std::size_t equals = word.find('=');
        if (equals == std::string::npos)
            throw std::runtime_error("expected name=value instead of " + word);
        // The first equals sign divides, and a repeated name keeps its last value.
        _values[word.substr(0, equals)] = word.substr(equals + 1);
    }
}

std::string Settings::text(const std::string &name, const std::string &otherwise) {
    const auto taken = _values.extract(name);
    return taken ? taken.mapped() : otherwise;
}

float Settings::number(const std::string &name, float otherwise) {
    return _values.contains(name) ? readNumber(text(name, "")) : otherwise;
}

void Settings::finish() const {
    if (!_values.empty())
        throw std::runtime_error("unknown setting " + _values.begin()->first);
}

} // namespace sounds
