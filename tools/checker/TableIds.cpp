/*
 * Compares the numbers that the C++ code gives to game rows with the rows themselves, by reading
 * the tokens of the source files. The namespace around an enum picks the table, and target::row
 * looks the enumerator's number up there; the numbers in SettingId.h are looked up in "settings"
 * in the same way. A problem is a text, empty when nothing is wrong, and goes to the error log
 * with the place of its token.
 */
#include "tools/checker/TableIds.h"

#include "engine/base/Log.h"
#include "tools/checker/SourceFile.h"
#include "tools/checker/TableTargets.h"

namespace {

// Keyed by the namespace that holds the enum. A new namespace with an `enum Id` needs an entry
// here, or its numbered ids are told as problems.
const std::map<std::string_view, std::string> tableOfIds{
    {"AdPlacementId", "ad_placements"},  {"ChatRoomId", "chat_rooms"},
    {"Currency", "currencies"},          {"EventType", "events"},
    {"LetterFolder", "message_folders"}, {"LetterText", "message_templates"},
    {"PowerupId", "power_ups"},          {"Rarity", "rarities"},
    {"TierId", "tiered_rewards"},
};

// Of an id such as `Gems = 1`. Without its number it would change with the one before it.
std::string problemOf(const SourceFile &file, SourceFile::Range id, std::string_view ids, const CheckedTables &tables) {
    const std::string_view name = file.tokens()[id.begin].text;
    if (id.end - id.begin == 1)
        return "give " + std::string(name) + " the number of its row";
    // In `None = -1` the minus is a token of its own, the last but one, so a negative number ends
    // the check before the table is looked up.
    if (file.tokens()[id.end - 2].is("-")) // none is -1
        return "";
    const auto table = tableOfIds.find(ids);
    return table == tableOfIds.end()
               ? "TableIds.cpp doesn't say which table has the ids of " + std::string(ids)
               : target::row(table->second)({std::string(file.tokens()[id.end - 1].text), {}, tables});
}

void complain(const SourceFile &file, const SourceFile::Token &token, const std::string &problem) {
    if (!problem.empty())
        engine::log::error(file.place(token) + ": " + problem);
}

} // namespace

void checkIds(const std::vector<SourceFile> &code, const CheckedTables &tables) {
    bool foundIds = false;
    for (const SourceFile &file : code) {
        const std::vector<SourceFile::Token> &tokens = file.tokens();
        // inline constexpr int PointsOfReveal = 80;
        for (std::size_t i = 1; i + 1 < tokens.size() && file.path().ends_with("/SettingId.h"); ++i)
            if (tokens[i].is("="))
                complain(file, tokens[i + 1], target::row("settings")({std::string(tokens[i + 1].text), {}, tables}));
        // namespace Currency { enum Id : int { Gems = 1, … }; }
        for (std::size_t i = 4; i < tokens.size() && file.isIn("contract"); ++i) {
            if (!tokens[i].is("Id") || !tokens[i - 1].is("enum"))
                continue;
            foundIds = true;
            // Positions count from `Id`: three back is the namespace's name, three on is the
            // opening brace, after the colon and a type of one token.
            for (const SourceFile::Range id : file.items(i + 3))
                if (!id.empty())
                    complain(file, tokens[id.end - 1], problemOf(file, id, tokens[i - 3].text, tables));
        }
    }
    if (!foundIds)
        engine::log::error("src/contract/ has no ids of game tables any more, so TableIds.cpp checks nothing");
}
