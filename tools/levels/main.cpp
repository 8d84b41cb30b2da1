// Prints how often the sensible player wins each level without power-ups: see README.md.
#include "data/tables/TypeSelect.h"
#include "engine/device/Folder.h"
#include "engine/value/Random.h"
#include "game/autoplay/HeadlessGame.h"
#include "gameserver/rules/Tables.h"

#include <cstdio>
#include <cstdlib>

using namespace engine;

namespace {

constexpr int usualGames = 1000;

void loadShippedTables() {
    const gameserver::Tables tables(Folder(Folder::resources().path("gameserver")), "");
    for (const auto &[name, table] : tables.all())
        TypeSelect::registerTable(std::make_shared<TypeTable>(name, table.rows));
}

struct Rates {
    double won = 0;
    double cleared = 0; // with or without the minimum streak
};

Rates measure(const HeadlessGame::Level &level, int games) {
    Random::global() = Random(1);
    int won = 0, cleared = 0;
    for (int i = 0; i < games; ++i) {
        HeadlessGame game(level);
        game.start();
        won += game.playSensibly();
        cleared += game.isCleared();
    }
    return {.won = double(won) / games, .cleared = double(cleared) / games};
}

// Nobody shall lose again and again on a level for want of luck alone: five losses in a row come to 3 players in 100
// where a game is won as often as lost.
double lowestRate(int place) {
    return place <= 5 ? 9.0 / 10 : place <= 10 ? 8.0 / 10 : 1.0 / 2;
}

} // namespace

int main(int count, char **arguments) {
    const int games = count > 1 ? std::atoi(arguments[1]) : usualGames;
    if (games <= 0 || count > 2) {
        std::fprintf(stderr, "usage: win_rates [GAMES]    %d games of each level by default\n", usualGames);
        return 2;
    }
    loadShippedTables();

    int place = 0, tooHard = 0;
    std::puts("  id  name              deck  streak  cleared   won");
    for (const auto &row : TypeSelect::Select("levels")->where("status", "=", "Approved")) {
        const auto level = HeadlessGame::Level::FromRow(*row);
        const Rates rates = measure(level, games);
        const bool isTooHard = rates.won < lowestRate(++place);
        tooHard += isTooHard;
        const std::string bar(std::size_t(rates.won * 25), '#');
        std::printf("%4d  %-16s  %4d  %6d  %6.0f%%  %3.0f%%  %s%s\n", row->getInt("id"), row->getString("name").c_str(),
                    level.deckSize, level.minStreak, 100 * rates.cleared, 100 * rates.won, bar.c_str(),
                    isTooHard ? "  too hard" : "");
    }
    return tooHard > 0;
}
