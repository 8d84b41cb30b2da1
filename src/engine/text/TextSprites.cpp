/*
 * Loads sprites from one folder and converts between a character and the hexadecimal digits in its
 * sprite's name. emoji() writes the digits, and characterOf() reads them back into UTF-8, by which
 * allEmoji() leaves out other sprites.
 */
#include "engine/text/TextSprites.h"

#include "engine/object/Resources.h"

#include <charconv>
#include <unicode/uchar.h>
#include <unicode/unistr.h>

namespace engine {

Ref<Sprite> TextSprites::named(std::string_view name) {
    return Resources::load<Sprite>(std::string(sheet) + "/" + std::string(name));
}

Ref<Sprite> TextSprites::emoji(char32_t character) {
    if (!u_hasBinaryProperty(UChar32(character), UCHAR_EMOJI))
        return nullptr;
    // Eight digits hold any 32-bit value; to_chars writes no closing zero, so the length is passed
    // along.
    char digits[8];
    const auto end = std::to_chars(std::begin(digits), std::end(digits), std::uint32_t(character), 16).ptr;
    return named({digits, std::size_t(end - digits)});
}

std::vector<Ref<Sprite>> TextSprites::allEmoji() {
    std::vector<Ref<Sprite>> all;
    for (const Ref<Object> &asset : Resources::loadAll(ClassInfo::of<Sprite>(), sheet))
        if (const Ref<Sprite> sprite = asset.as<Sprite>(); !characterOf(*sprite).empty())
            all.push_back(sprite);
    return all;
}

std::string TextSprites::characterOf(const Sprite &sprite) {
    std::string_view digits = sprite.name;
    // Without a slash, rfind gives npos, and npos + 1 is 0, so nothing is removed.
    digits.remove_prefix(digits.rfind('/') + 1);
    UChar32 codePoint = 0;
    std::string character;
    if (std::from_chars(digits.begin(), digits.end(), codePoint, 16).ptr == digits.end())
        icu::UnicodeString(codePoint).toUTF8String(character);
    return character;
}

} // namespace engine
