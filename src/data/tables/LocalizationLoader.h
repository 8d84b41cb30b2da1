#pragma once

#include "engine/base/Event.h"
#include "engine/value/Value.h"

#include <optional>
#include <string>
#include <vector>

namespace Localization {
struct FixedText;
}

// The player's language, and the game's texts in it (the table "localizations"):
//
//     GetLocalized("Source.KICK_CONFIRM", {member->name()})
//
// A label needs no code: a template writes `text="@KICK"` or `label="@KICK"`, and `Text::setKey` does the same at run
// time. Such texts follow a change of language by themselves, and have words before any table is loaded.
// There, a key in capitals is short for "Source." and that name.
class LocalizationLoader {
public:
    // Constructing one chooses the language, tells the server if that changes it, and loads its content bundles.
    explicit LocalizationLoader(std::function<void()> callback);

    // The text of that key with the values in place of "{0}", "{1}"…; empty when there is none, and unformatted when
    // the values don't fit. A value may be a player's name in any script: it turns no sentence round, and is never read
    // as mark-up unless it comes from `AsMarkup`.
    static std::string GetLocalized(std::string_view key, const std::vector<engine::Value> &values = {});
    static std::string GetLocalized(int id, const std::vector<engine::Value> &values = {});
    // For what may be shown before the tables are loaded: it then has the words that came with the program.
    static std::string GetLocalized(const Localization::FixedText &text, const std::vector<engine::Value> &values = {});
    static engine::Value AsMarkup(std::string text);

    // --- Languages, by their row in the table "languages" ---
    static int MyLanguage();
    static std::string MyLanguageCode(); // such as "de"; "en" as long as the game knows no languages
    static int AutoDetectLanguage();     // the device's, if the player may use it
    static bool ValidLanguage(int id);   // whether the player may use it
    // The callback runs once the language is there; at once for one that isn't valid.
    static void ChangeLanguage(int id, std::function<void()> callback);
    static engine::Event<int> &OnLanguageChanged();
    // The code of a system language by its English name, such as "German"; empty for one that the game doesn't know.
    static std::string_view LanguageMap(std::string_view language);

    // The right entry of a localised cell, {"en": "Play", "de": "Spielen"}: in the player's language or in that of the
    // device, else in English. Nothing when the cell isn't localised or the tables don't use such cells.
    enum class Reader { Player, Device };
    static std::optional<std::string> translate(const engine::Value &cell, Reader reader = Reader::Player);
};
