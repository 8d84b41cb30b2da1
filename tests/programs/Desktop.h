#pragma once

#include "tests/programs/Process.h"

#include <cstdint>
#include <glm/vec2.hpp>
#include <optional>
#include <vector>

// A display that nobody sees, with a mouse: what its windows show is read from the screen, pixel by pixel. Points count
// from its upper left corner.
class Desktop {
public:
    static constexpr glm::ivec2 size{1700, 1000};

    explicit Desktop(const std::string &folder); // an empty one, where the screen is kept
    ~Desktop();

    const std::string &name() const { return _name; } // for the variable DISPLAY
    void click(glm::ivec2 point) const;
    // As the cross on a window's frame does.
    void closeWindow() const;

    // Something of one colour: where it lies, and how large it is.
    struct Shape {
        glm::ivec2 low, high;
        glm::ivec2 centre() const { return (low + high) / 2; }
        glm::ivec2 size() const { return high - low; }
    };
    struct Colour {
        int red, green, blue;
    };
    using Palette = bool (*)(Colour colour);
    // The shapes whose colours are of that kind, from left to right.
    std::vector<Shape> find(Palette palette) const;

private:
    Colour colourAt(glm::ivec2 point) const;
    void use(std::vector<std::string> words) const;

    Process _server;
    std::string _name;
    const std::uint8_t *_screen = nullptr; // as the server keeps it: a header, and then four bytes a pixel
    std::size_t _length = 0;
};
