#include "tools/checker/TableIds.h"

#include "engine/base/Log.h"
#include "tools/checker/SourceFile.h"
#include "tools/checker/TableTargets.h"

namespace {

const std::map<std::string_view, std::string> tableOfIds{
    {"AdPlacementId", "ad_placements"},  {"ChatRoomId", "chat_rooms"},
    {"Currency", "currencies"},          {"EventType", "events"},
    {"LetterFolder", "message_folders"}, {"LetterText", "message_templates"},
    {"PowerupId", "power_ups"},          {"Rarity", "rarities"},
    {"TierId", "tiered_rewards"},
};

std::string problemOf(std::string_view id, std::string_view ids, const CheckedTables &tables) {
    const auto table = tableOfIds.find(ids);
    return table == tableOfIds.end() ? "TableIds.cpp doesn't say which table has the ids of " + std::string(ids)
                                     : target::row(table->second)({std::string(id), {}, tables});
}

} // namespace

void checkIds(const std::vector<SourceFile> &code, const CheckedTables &tables) {
    bool foundIds = false;
    for (const SourceFile &file : code) {
        const std::vector<SourceFile::Token> &tokens = file.tokens();
        // namespace Currency { enum Id : int { Gems = 1, … }; }
        for (std::size_t i = 4; i < tokens.size() && file.isIn("contract"); ++i) {
            if (!tokens[i].is("Id") || !tokens[i - 1].is("enum"))
                continue;
            foundIds = true;
            for (const SourceFile::Range id : file.items(i + 3))
                if (const SourceFile::Token &number = tokens[id.end - 1]; tokens[id.end - 2].is("=")) // none is -1
                    if (const std::string problem = problemOf(number.text, tokens[i - 3].text, tables);
                        !problem.empty())
                        engine::log::error(file.place(number) + ": " + problem);
        }
    }
    if (!foundIds)
        engine::log::error("src/contract/ has no ids of game tables any more, so TableIds.cpp checks nothing");
}
