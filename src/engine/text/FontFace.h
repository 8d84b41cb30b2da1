#pragma once

#include <cstdint>
#include <string>
#include <string_view>

struct hb_face_t;
struct hb_font_t;

namespace engine {

// One face of a font file, for shaping and for drawing. The process keeps every face that it has opened. Lengths are
// parts of the font size, with y up from the base line.
class FontFace {
public:
    // By its file's name without ending, whatever its letter case, from the game's own folder "fonts" or those of the
    // system. None when there is no such file. A collection holds several faces.
    static const FontFace *find(std::string_view file, unsigned index = 0);

    FontFace(const std::string &path, unsigned index);
    FontFace(const FontFace &) = delete;
    FontFace &operator=(const FontFace &) = delete;
    ~FontFace();

    std::uint32_t glyph(char32_t character) const; // 0 when the face lacks it
    hb_font_t *shaper() const { return _shaper; }  // in font units
    float unit() const { return _unit; }           // the length of a font unit
    // The b of this script reads as a 6. It is drawn as an h with a closed foot.
    bool isOddB(std::uint32_t glyph) const { return _isScript && glyph == this->glyph(U'b'); }
    bool hasColour() const { return _hasColour; } // its glyphs are pictures

    float ascent() const { return _ascent; }
    float descent() const { return _descent; } // below the base line, as a positive length
    float capHeight() const { return _capHeight; }
    float underline() const { return _underline; } // the middle of the line, below the base line
    float underlineThickness() const { return _underlineThickness; }

private:
    hb_face_t *_face;
    hb_font_t *_shaper;
    float _unit;
    bool _hasColour;
    bool _isScript;
    float _ascent;
    float _descent;
    float _capHeight;
    float _underline;
    float _underlineThickness;
};

} // namespace engine
