/*
 * Prints developer messages through the engine's log if the player's row and the group allow it.
 * All variants, with or without placeholders, end in write, which checks the group and splits long
 * texts. What passes also reaches the listeners of the log, so a printed error can become a report
 * by ErrorReporting, and a plain line part of its history.
 */
#include "core/reporting/Logging.h"

#include "core/config/Config.h"
#include "core/contexts/Game.h"
#include "core/values/Placeholders.h"
#include "data/player/User.h"
#include "engine/base/Log.h"
#include "engine/value/Convert.h"
#include "engine/value/Unicode.h"

#include <algorithm>

using namespace engine;

// The consoles of phones cut longer messages off.
static constexpr std::size_t longestPiece = 1023;

static void write(LogLevel level, std::string_view message, std::string_view group) {
    if (!Helpers::isLogged(group))
        return;
    // 2500 plain letters go out as pieces of 1023, 1023 and 454. The text advances by the real
    // size of the piece, which may be below the limit. The check at the end lets an empty message
    // still print one line.
    do {
        const std::string_view piece = unicode::cut(message, longestPiece);
        log::write(level, piece);
        message.remove_prefix(piece.size());
    } while (!message.empty());
}

bool Helpers::isLogged(std::string_view group) {
    const auto me = Game::Me();
    // Without a player nothing is printed. "verbose" is the main switch; "verbose_all" only lifts
    // the choice of groups and does nothing alone.
    return me && me->getInt("verbose") == 1 && (me->getInt("verbose_all") == 1 || IsLogGroupActive(group));
}

bool Helpers::IsLogGroupActive(std::string_view group) {
    return std::ranges::find(Config::ActiveLogGroups, group) != Config::ActiveLogGroups.end();
}

void Helpers::Log(std::string_view message, std::string_view group) {
    write(LogLevel::Plain, message, group);
}
void Helpers::LogWarning(std::string_view message, std::string_view group) {
    write(LogLevel::Warning, message, group);
}
void Helpers::LogError(std::string_view message, std::string_view group) {
    write(LogLevel::Error, message, group);
}

static std::string filled(std::string_view format, const std::vector<Value> &args) {
    // If the placeholders can't be filled, the bare format is printed rather than nothing. This
    // happens before the group is checked, so the work is done even for messages that are not
    // printed.
    return fillPlaceholders(format, args).value_or(std::string(format));
}
void Helpers::LogFormat(std::string_view format, const std::vector<Value> &args, std::string_view group) {
    Log(filled(format, args), group);
}
void Helpers::LogWarningFormat(std::string_view format, const std::vector<Value> &args, std::string_view group) {
    LogWarning(filled(format, args), group);
}
void Helpers::LogErrorFormat(std::string_view format, const std::vector<Value> &args, std::string_view group) {
    LogError(filled(format, args), group);
}

// The result doesn't depend on whether the message is printed, so callers can branch on it.
bool Helpers::NullCheck(const Value &value, std::string_view name) {
    if (value.isNone())
        Log(std::string(name) + " is null!", LogSystem);
    return value.isNone();
}

void Helpers::Dump(const ValueMap &map) {
    for (const auto &[key, value] : map)
        Log(std::string(key) + " :: " + convert::toText(value), LogSystem);
}
