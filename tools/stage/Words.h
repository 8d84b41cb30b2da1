#pragma once

#include <glm/vec2.hpp>
#include <stdexcept>
#include <string>
#include <string_view>

namespace stage {

// Ends the run; says why.
class Failure : public std::runtime_error {
public:
    using std::runtime_error::runtime_error;
};

// The words of a line or of the options, taken one after the other. Double quotes hold a word with spaces together.
// Whatever is missing or can't be read throws a Failure.
class Words {
public:
    explicit Words(std::string_view text);

    bool atEnd() const { return _rest.empty(); }
    std::string peek() const { return atEnd() ? std::string() : Words(*this).word(); }
    bool hasNumber() const; // as the next word; a percentage too
    // Takes the next word if it is this one.
    bool take(std::string_view expected);
    // Fails if something is left.
    void finish() const;

    std::string word();
    std::string rest(); // all that is left, as it stands
    double number();    // never negative
    double number(double otherwise) { return atEnd() ? otherwise : number(); }
    glm::vec2 point(glm::vec2 screen); // in pixels, or in percent of the screen
    glm::ivec2 size();                 // 1920x1080
    double duration();                 // 3d, 5h, 90m or 20s, in seconds
    double moment();                   // 2027-03-01T12:00 in UTC, in seconds since 1970

private:
    void drop(std::size_t count);

    std::string _rest;
};

} // namespace stage
