/*
 * Prints developer messages if the player's row allows it. The three public functions differ only
 * in level and share write, which asks isLogged first and then prints the message in pieces.
 */
#include "core/Logging.h"

#include "core/Config.h"
#include "core/Game.h"
#include "data/User.h"
#include "engine/base/Log.h"
#include "engine/value/Unicode.h"

#include <algorithm>

using namespace engine;

// The consoles of phones cut longer messages off.
static constexpr std::size_t longestPiece = 1023;

static void write(LogLevel level, std::string_view message, std::string_view group) {
    if (!Helpers::isLogged(group))
        return;
    // The check comes after the first round, so an empty message still prints one empty line.
    do {
        const std::string_view piece = unicode::cut(message, longestPiece);
        log::write(level, piece);
        message.remove_prefix(piece.size());
    } while (!message.empty());
}

// Without a signed-in player nothing is printed. "verbose" is needed in every case; "verbose_all"
// only replaces the check of the group. As ActiveLogGroups is empty in Config, no group passes
// that check by itself.
bool Helpers::isLogged(std::string_view group) {
    const auto me = Game::Me();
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
