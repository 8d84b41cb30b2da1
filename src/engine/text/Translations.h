#pragma once

#include "engine/object/Ref.h"
#include "engine/value/Value.h"

#include <optional>
#include <set>
#include <string>
#include <vector>

namespace engine {

class Text;

// Where texts that name a key get their words (see `Text::setKey`). The game is the source; the engine only knows
// which texts to write anew when the words change.
class Translations {
public:
    // The words with the values put in; nothing for an unknown key.
    using Source = std::optional<std::string> (*)(std::string_view key, const std::vector<Value> &values);
    static void setSource(Source source); // for the life of the process

    // An unknown key is logged once, and reads as itself with "@" in front.
    static std::string words(std::string_view key, const std::vector<Value> &values = {});
    static const std::set<std::string> &missingKeys(); // those that were asked for so far
    // The words for "@KEY"; any other text as it is. For authored fields that end up in a text.
    static std::string authored(std::string_view text);

    // Another language, or new tables: every text that names a key shows its new words.
    static void changed();

private:
    friend class Text;
    static void follow(const Ref<Text> &text);
};

} // namespace engine
