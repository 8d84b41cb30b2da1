#pragma once

#include "engine/draw/Colour.h"

#include <cstdint>
#include <optional>
#include <string>
#include <string_view>
#include <vector>

namespace engine {

// A text without its tags, and what the tags say of each part. Tags nest; an unknown one is text; an open one ends with
// the text:
//
//     <color=#RRGGBB> <color=#RRGGBBAA> <color=#RGB> <color=#RGBA> <color=yellow> <color=ink>
//     <size=40> <size=+4> <size=-4> <size=120%> <b> <i> <u> <link="id"> <sprite name="x"> <br>
//
// The basic colour names of the web mean what they mean there, also "red", "green" and "blue"; other names are those of
// the game's palette.
class Markup {
public:
    static constexpr char16_t spriteMark = 0xFFFC; // stands for an inline sprite

    // So many parts of the text's own size, and so many units on top.
    struct Size {
        float parts = 1;
        float units = 0;
    };
    struct Span {
        std::uint32_t start = 0; // the first 16-bit unit; it reaches to the next span
        std::optional<Colour> colour;
        Size size;
        bool bold = false;
        bool italic = false;
        bool underlined = false;
        int link = -1;   // of `names`
        int sprite = -1; // of `names`
    };

    // Without tags the text is taken as it is. Escapes are "\n", "\r", "\t" and "\\" written out.
    void read(std::string_view source, bool tags, bool escapes);

    // A text that players wrote, to stand inside a marked-up one: whatever looks like a tag is shown.
    static std::string literal(std::string_view text);

    std::u16string text;
    std::vector<Span> spans; // at least one; the first begins with the text
    std::vector<std::string> names;

private:
    bool readTag(std::string_view tag);
    void open(std::string_view name, const Span &style);
    bool close(std::string_view name);
    void begin(Span style);
    int keep(std::string_view name);

    struct Open {
        std::string_view name;
        Span before;
    };
    std::vector<Open> _open;
};

} // namespace engine
