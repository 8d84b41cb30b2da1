#pragma once

#include "engine/object/Object.h"
#include "engine/object/Ref.h"

#include <string>
#include <string_view>
#include <unordered_map>

namespace engine {

class FontFace;

// What a text is written in: a typeface, and the faces that stand in for characters that it lacks or draws too thin.
class Font : public Object {
    REGISTERED;

public:
    // "display", "body", "light", or a font file's name without ending. None when there is no such font.
    static Ref<Font> named(std::string_view name);
    // What texts without a font are written in. Always there.
    static Ref<Font> standard();

    const FontFace &face(bool bold) const { return bold ? *_bold : *_regular; }
    // Bold text of a font without a bold face gets heavier strokes instead.
    bool hasBold() const { return _bold != _regular; }
    // As a picture, where the character is both a sign and an emoji.
    const FontFace &faceFor(char32_t character, bool bold, bool asPicture) const;

private:
    const FontFace *_regular = nullptr;
    const FontFace *_bold = nullptr;
    std::u32string_view _thinSigns;
    mutable std::unordered_map<char32_t, const FontFace *> _standIns;
};

} // namespace engine
