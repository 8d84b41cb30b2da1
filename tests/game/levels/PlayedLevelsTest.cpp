#include "game/autoplay/HeadlessGame.h"
#include "game/autoplay/SensiblePlayer.h"
#include "game/cards/PlayCard.h"
#include "game/table/PlayArea.h"
#include "gameserver/rules/Tables.h"
#include "tests/support/EngineTest.h"
#include "tests/support/Sight.h"
#include "tests/support/StagedGameTest.h"

namespace {

gameserver::Tables shippedTables() {
    return {engine::Folder(engine::Folder::resources().path("gameserver")), ""};
}

// Those that players are handed, in their order.
std::vector<int> approvedLevels(const gameserver::Tables &tables) {
    std::vector<int> ids;
    for (const auto [id, level] : tables.rows("levels"))
        if (level["status"].text() == "Approved")
            ids.push_back(int(level["id"].integer()));
    return ids;
}

// By the rules alone, which takes next to no time. How often a level is won is a matter of tools/levels.
using EveryLevelTest = EngineTest;

TEST_F(EveryLevelTest, CanBeWon) {
    constexpr int deals = 100;
    const gameserver::Tables tables = shippedTables();
    for (const char *name : {"levels", "settings", "animations"})
        TypeSelect::registerTable(std::make_shared<TypeTable>(name, tables.rows(name)));
    for (const int id : approvedLevels(tables)) {
        const auto level = HeadlessGame::Level::FromRow(*TypeSelect::Select("levels", id));
        bool isWon = false;
        for (int deal = 0; deal < deals && !isWon; ++deal) {
            HeadlessGame game(level);
            game.start();
            isWon = game.playSensibly();
        }
        EXPECT_TRUE(isWon) << "level " << id;
    }
}

// On the real table, by taps, so every card that is to be played must be in reach. What follows a game has its own
// tests. However many levels there are, so many are played, spread over all, and the newest is one of them.
constexpr int played = 60;
class PlayedLevelsTest : public StagedGameTest, public testing::WithParamInterface<int> {
protected:
    // Nothing fits, nothing is left to draw, and it wasn't for a card that no finger reaches.
    void expectLoss() {
        const PlayArea &table = *game()->playArea();
        const auto move = SensiblePlayer::choose(table, *game()->playPile(), *game()->drawPile());
        EXPECT_EQ(move.kind, SensiblePlayer::Move::GiveUp) << stage.driver().tree("UI");
        for (const auto &card : table.playCards())
            EXPECT_TRUE(!table.checkPlayable(*card) || sight::tapPoint(*card->cardSceneObject()))
                << stage.driver().tree("UI");
        perform("tap sharedDeckArea/buttonLeave; tap buttonGiveUp");
    }
};

TEST_P(PlayedLevelsTest, ComesToItsEnd) {
    constexpr std::array screens{"1920x1080", "1024x768", "2400x1080 --notch 130 130 60", "2560x1440"};
    const std::vector<int> levels = approvedLevels(shippedTables());
    const std::string level = std::to_string(levels.at((levels.size() * std::size_t(GetParam()) - 1) / played));
    SCOPED_TRACE("level " + level);
    perform("options --level " + level + " --seed " + level + " --size " + screens[std::size_t(GetParam() % 4)]);
    perform("play 1000");
    if (!game()->isDecided())
        expectLoss();
    EXPECT_TRUE(stage.driver().stepUntil([] { return game()->isDecided(); }, 5));
}

INSTANTIATE_TEST_SUITE_P(Shipped, PlayedLevelsTest, testing::Range(1, played + 1));

} // namespace
