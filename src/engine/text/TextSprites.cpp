#include "engine/text/TextSprites.h"

#include "engine/object/Resources.h"

#include <charconv>
#include <unicode/uchar.h>

namespace engine {

Ref<Sprite> TextSprites::named(std::string_view name) {
    return Resources::load<Sprite>(std::string(sheet) + "/" + std::string(name));
}

Ref<Sprite> TextSprites::emoji(char32_t character) {
    if (!u_hasBinaryProperty(UChar32(character), UCHAR_EMOJI))
        return nullptr;
    char digits[8];
    const auto end = std::to_chars(std::begin(digits), std::end(digits), std::uint32_t(character), 16).ptr;
    return named({digits, std::size_t(end - digits)});
}

} // namespace engine
