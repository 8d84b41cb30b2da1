#include "tools/checker/TableIds.h"

#include "engine/base/Log.h"
#include "tools/checker/SourceFile.h"
#include "tools/checker/TableTargets.h"

namespace {

const std::map<std::string_view, std::string> tableOfEnum{
    {"AdPlacement", "ad_placements"},
    {"Currency", "currencies"},
    {"EventType", "events"},
    {"LetterFolder", "message_folders"},
    {"LetterText", "message_templates"},
    {"PowerupId", "power_ups"},
    {"Rarity", "rarities"},
};

} // namespace

void checkIds(const std::vector<SourceFile> &code, const CheckedTables &tables) {
    for (const SourceFile &file : code) {
        if (!file.path().ends_with("/gameserver/rules/Ids.h"))
            continue;
        const std::vector<SourceFile::Token> &tokens = file.tokens();
        auto table = tableOfEnum.end();
        for (std::size_t i = 1; i < tokens.size(); ++i)
            if (tokens[i - 1].is("class"))
                table = tableOfEnum.find(tokens[i].text);
            else if (tokens[i - 1].is("=") && table != tableOfEnum.end())
                if (const std::string problem = target::row(table->second)({std::string(tokens[i].text), {}, tables});
                    !problem.empty())
                    engine::log::error(file.place(tokens[i]) + ": " + problem);
    }
}
