// Which tutorials a player has begun and seen. The game looks a tutorial up both by its id and by its key, so the
// player has a row under each.
#include "engine/value/Pattern.h"
#include "gameserver/commands/Command.h"
#include "gameserver/commands/Handlers.h"
#include "gameserver/rules/Condition.h"

using engine::Value;

namespace gameserver {

namespace {

std::vector<Row *> rowsOf(const Command &command, std::string_view id, const Value &tutorial) {
    std::vector<Row *> rows{&command.row("tutorials", id)};
    if (const std::string key = tutorial["key_name"].text(); !key.empty() && key != id)
        rows.push_back(&command.row("tutorials", key));
    return rows;
}

void start(Command &command) {
    for (const auto [id, tutorial] : command.tables.rows("tutorials")) {
        if (tutorial["asset_name"].text() != command.text("tutorial"))
            continue;
        const std::vector<Row *> rows = rowsOf(command, id, tutorial);
        const std::int64_t limit = tutorial["max_starts"].integer();
        Command::require(tutorial["active"].integer() != 0 && Condition(tutorial["req_ml"]).isMet(command),
                         "not offered");
        Command::require(rows[0]->number("seen") == 0 && (limit <= 0 || rows[0]->number("starts") < limit),
                         "played already");
        for (Row *row : rows)
            row->add("starts", 1);
        return;
    }
    throw Refusal("no such tutorial");
}

// "tutorials/intro_v2" is a variant of "intro".
bool isVariant(const Value &tutorial, std::string_view name) {
    static const engine::Pattern around("^.*/|_v[0-9]+$|_vKELD");
    const std::string asset = tutorial["asset_name"].text();
    return asset.substr(asset.rfind('/') + 1) == name || around.replaceAll(asset, "") == name;
}

// The client names these marks. They must not reach what the server keeps in the same row.
void markSeen(Command &command) {
    const std::string_view mark = command.word("tutorial");
    bool isKnown = mark.starts_with("seen_");
    for (const auto [id, tutorial] : command.tables.rows("tutorials"))
        if (isVariant(tutorial, mark)) {
            isKnown = true;
            for (Row *row : rowsOf(command, id, tutorial))
                row->set("seen", 1);
        }
    Command::require(isKnown, "no such mark");
    command.personal().set(mark, 1);
}

} // namespace

static const Handlers handlers{{"TutorialStart", start, Effect::Notes}, {"TutorialSeen2", markSeen, Effect::Notes}};

} // namespace gameserver
