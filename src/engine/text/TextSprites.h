#pragma once

#include "engine/draw/Sprite.h"

#include <string_view>

namespace engine {

// The sprites that texts hold between their letters: those that the markup names, and emoji, which are named by their
// code point in hexadecimal digits, such as "1f600".
class TextSprites {
public:
    // The folder of all of them.
    static constexpr std::string_view sheet = "EmojiSheet/emoji";

    static Ref<Sprite> named(std::string_view name);
    // None when the character is no emoji, or the sheet lacks it.
    static Ref<Sprite> emoji(char32_t character);
    static std::vector<Ref<Sprite>> allEmoji();
    // What that sprite of the sheet stands for; empty when it is no emoji.
    static std::string characterOf(const Sprite &sprite);
};

} // namespace engine
