// The staff's level editor. `GameServer::run` lets nobody else send these commands.
#include "contract/Levels.h"
#include "engine/value/Digest.h"
#include "engine/value/Json.h"
#include "gameserver/Limits.h"
#include "gameserver/commands/Command.h"
#include "gameserver/commands/Handlers.h"
#include "gameserver/rules/Layout.h"
#include "gameserver/store/EditedLevels.h"

#include <algorithm>
#include <functional>
#include <optional>
#include <set>

namespace gameserver {

using engine::Value;
using engine::ValueMap;

namespace {

bool isApproved(const Value &level) {
    return level["status"].text() == "Approved";
}

bool isPlayable(const Value &level) {
    return Layout(level["layout"].text()).isPlayable();
}

// A copy, to be changed.
ValueMap storedLevel(const Command &command) {
    return command.offer("levels", "levelsType").map().deepCopy();
}

ValueMap newLevel(const Command &command) {
    std::int64_t id = 1;
    for (const auto [key, level] : command.tables.rows("levels"))
        id = std::max(id, level["id"].integer() + 1);
    const std::string_view background = command.text("background");
    Command::require(std::ranges::all_of(background, [](char c) { return std::isalnum(std::uint8_t(c)) || c == '/'; }),
                     "no such background");
    return {{"id", id},
            {"name", "Level " + std::to_string(id)},
            {"status", "Building"},
            {"background", background},
            {"rule_set", "Default"},
            {"face_down_stack", 0},
            {"forced_cards", "[]"},
            {"min_streak", 0},
            {"phase_one_length", 0},
            {"phase_two_length", 0},
            {"tutorial", ""},
            {"layout", ""}};
}

std::int64_t cardCount(const Command &command, std::string_view parameter) {
    const std::int64_t cards = command.number(parameter);
    Command::require(cards >= 0, "a number of cards can't be negative");
    return cards;
}

void setDeck(const Command &command, ValueMap &level) {
    const std::int64_t cards = cardCount(command, "faceDownStack");
    Command::require(cards <= std::max(command.setting("largest_saved_deck"), level["face_down_stack"].integer()),
                     "the deck is too large");
    level.set("face_down_stack", cards);
}

// The two commands have different names for the phases.
void setValues(const Command &command, ValueMap &level, std::string_view phaseOne, std::string_view phaseTwo) {
    static const std::set<std::string_view> statuses{"Building",    "Pending", "Approved",
                                                     "Descheduled", "Filler",  "Forced"};
    const std::string_view status = command.text("status");
    Command::require(statuses.contains(status) || level["status"] == Value(status), "no such status");
    level.set("status", status);
    setDeck(command, level);
    level.set("min_streak", cardCount(command, "minStreak"));
    level.set("phase_one_length", cardCount(command, phaseOne));
    level.set("phase_two_length", cardCount(command, phaseTwo));
}

bool withdrawsLastApproved(const Command &command, const ValueMap &level) {
    const ValueMap levels = command.tables.rows("levels");
    return !isApproved(level) && std::ranges::none_of(levels, [&](const ValueMap::Entry &other) {
        return isApproved(other.value) && other.value["id"] != level["id"];
    });
}

// Somebody else has changed the level since this designer opened it. The answer brings the newer one, and nothing is
// saved unless the designer then says so, by naming its version.
bool isNewerThanKnown(Command &command, const ValueMap &level) {
    if (!command.has("knownVersion") || command.text("knownVersion") == versionOfLevel(level))
        return false;
    command.editedLevels.send(level["id"].integer(), command.rows);
    command.answer("version", versionOfLevel(level));
    command.answer("code", AnswerCode::LevelIsNewer);
    return true;
}

// The designer reads of the first mistake that somebody has made in the file by hand.
template <class Work> void tellingMistakes(const Work &work) {
    try {
        work();
    } catch (const Refusal &) {
        throw;
    } catch (const std::runtime_error &mistake) {
        const std::string all = mistake.what();
        throw Refusal(all.substr(0, all.find('\n')));
    }
}

void refresh(Command &command) {
    tellingMistakes([&] { command.editedLevels.refresh(); });
}

void checkApproval(const Command &command, const ValueMap &level) {
    if (const std::string obstacle = isApproved(level) ? obstacleToApproval(level) : ""; !obstacle.empty())
        throw Refusal(obstacle);
    Command::require(!withdrawsLastApproved(command, level), "the players need one approved level");
}

// Keeps the level that `edit` makes of the newest ones; none when the designer has to be asked first.
void keep(Command &command, const std::function<std::optional<ValueMap>()> &edit) {
    std::optional<ValueMap> level;
    const auto editAndCheck = [&] {
        if ((level = edit()))
            checkApproval(command, *level);
        return level;
    };
    tellingMistakes(
        [&] { Command::require(command.editedLevels.change(editAndCheck), "the server can't write to its disk"); });
    if (!level)
        return;
    command.editedLevels.send((*level)["id"].integer(), command.rows);
    command.answer("levelId", (*level)["id"]);
    command.answer("version", versionOfLevel(*level));
}

void open(Command &command) {
    refresh(command);
    command.rows.instruct("table levels",
                          {{"0", "TypeSet"}, {"table", "levels"}, {"data", command.tables.rows("levels")}});
}

// The editor knows no backgrounds and always sends the same, so a stored level keeps its own. No table has columns for
// the payouts, the difficulty and the weight that come with it.
void saveLevel(Command &command) {
    Command::require(command.text("layout").size() <= limits::layoutSize, "the layout is too large");
    const Layout layout(command.text("layout"));
    if (!layout.mistake().empty())
        throw Refusal(layout.mistake());
    const bool isNew = command.number("levelsType") == unsavedLevel;
    keep(command, [&]() -> std::optional<ValueMap> {
        ValueMap level = isNew ? newLevel(command) : storedLevel(command);
        if (!isNew && isNewerThanKnown(command, level))
            return {};
        level.set("layout", layout.text());
        setValues(command, level, "phaseOneLength", "phaseTwoLength");
        return level;
    });
}

void updateValues(Command &command) {
    keep(command, [&]() -> std::optional<ValueMap> {
        ValueMap level = storedLevel(command);
        if (isNewerThanKnown(command, level))
            return {};
        setValues(command, level, "phaseOne", "phaseTwo");
        return level;
    });
}

void updateDeck(Command &command) {
    keep(command, [&] {
        ValueMap level = storedLevel(command);
        setDeck(command, level);
        return level;
    });
}

// The tester's game is about to play it, so a level that is unfinished is passed over.
void findNextApprovable(Command &command) {
    refresh(command);
    const std::int64_t after = command.number("levelsType");
    std::int64_t next = unsavedLevel;
    for (const auto [key, level] : command.tables.rows("levels"))
        if (const std::int64_t id = level["id"].integer(); id > after && (next == unsavedLevel || id < next) &&
                                                           level["status"].text() == "Pending" && isPlayable(level))
            next = id;
    command.editedLevels.send(next, command.rows);
    command.answer("levelId", next);
}

// The server forgets the game: it pays nothing, and neither its end nor its next one's begin ends a win streak.
void beginTest(Command &command) {
    command.rows.remove(command.secret("game"));
}

} // namespace

static const Handlers handlers{
    {"EditorOpen", open, Effect::Reads, Sender::Staff},
    {"EditorLevelSave", saveLevel, Effect::Changes, Sender::Staff},
    {"EditorUpdateLevelValues", updateValues, Effect::Changes, Sender::Staff},
    {"EditorUpdateFacedownStack", updateDeck, Effect::Changes, Sender::Staff},
    {"EditorFindNextApprovableLevel", findNextApprovable, Effect::Reads, Sender::Staff},
    {"EditorTestBegin", beginTest, Effect::Changes, Sender::Staff},
};

} // namespace gameserver
