#pragma once

#include "engine/value/Value.h"

#include <string>
#include <string_view>
#include <vector>

namespace engine {

class Registered;

// An authored JSON file, such as a clip, that logs its mistakes with file and line.
class JsonFile {
public:
    // The keys that lead to a part of the file. The last one may also be a text among the values there.
    using Path = std::vector<std::string_view>;

    // Complains when the text is no JSON map.
    JsonFile(std::string_view name, std::string_view text);
    static JsonFile read(const std::string &file);

    // Null when the text is no JSON map.
    const Value &content() const { return _content; }

    // "file:line".
    std::string placeOf(const Path &path) const;
    void complain(const Path &path, const std::string &problem) const;
    // Complains of each other key in the map at that path.
    void allowKeys(const Path &path, const Value &map, const std::vector<std::string_view> &known) const;
    // Writes each entry of the file into the field of that name, and complains of those that don't fit.
    void setFieldsOf(Registered &asset) const;

private:
    std::size_t find(std::string_view word, std::size_t from, bool keysOnly) const;

    std::string _name;
    std::string _text;
    Value _content;
};

} // namespace engine
