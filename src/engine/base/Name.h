#pragma once

#include <cstdint>
#include <functional>
#include <string_view>

namespace engine {

// A text that occurs again and again, such as a screen object's name. Two names are equal when they are the same
// number; the text lives for the whole process.
class Name {
public:
    Name() = default;
    Name(std::string_view text);
    Name(const char *text) : Name(std::string_view(text)) {}

    std::string_view text() const;
    std::uint32_t number() const { return _number; }
    bool empty() const { return _number == 0; }

    friend bool operator==(Name, Name) = default;

private:
    std::uint32_t _number = 0;
};

} // namespace engine

template <> struct std::hash<engine::Name> {
    std::size_t operator()(engine::Name name) const { return name.number(); }
};
