#pragma once

#include "engine/base/Event.h"
#include "engine/value/Value.h"

#include <optional>
#include <string>
#include <vector>

// The player's language.
class LocalizationLoader {
public:
    // Constructing one loads what that language needs beside the game tables.
    explicit LocalizationLoader(std::function<void()> callback);

    // The text of that key in the player's language, with the values put in; empty when there is none.
    static std::string GetLocalized(std::string_view key, const std::vector<engine::Value> &values = {});

    // Such as "de"; "en" as long as the game knows no languages.
    static std::string MyLanguageCode();
    // The player chose another one, a row of "languages", and its texts are on their way.
    static engine::Event<int> &OnLanguageChanged();
    // The code of a system language by its English name, such as "German"; empty for one that the game doesn't know.
    static std::string_view LanguageMap(std::string_view language);

    // The right entry of a localised cell, {"en": "Play", "de": "Spielen"}: in the player's language or in that of the
    // device, else in English. Nothing when the cell isn't localised or the tables don't use such cells.
    enum class Reader { Player, Device };
    static std::optional<std::string> translate(const engine::Value &cell, Reader reader = Reader::Player);
};
