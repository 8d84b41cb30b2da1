#pragma once

#include <map>
#include <string>

namespace sounds {

// The words "name=value" of a line of a recipe. Each is taken once; mistakes are thrown as std::runtime_error.
class Settings {
public:
    explicit Settings(const std::string &words);

    std::string text(const std::string &name, const std::string &otherwise);
    float number(const std::string &name, float otherwise);
    // Complains of a setting that nobody has taken.
    void finish() const;

private:
    std::map<std::string, std::string> _values;
};

// Takes the first word off a line; empty at its end.
std::string takeWord(std::string &line);
float readNumber(const std::string &text);

} // namespace sounds
