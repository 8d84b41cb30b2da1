/*
 * Opens the chest panel once for each row of a table, with a payout set and a number in the
 * pocket, and checks that the callback runs exactly once and how many coins the game has counted.
 * Each round starts a game of its own, because a row expects its own coins and not a running sum.
 */
#include "engine/object/Scene.h"
#include "game/scoring/SharedTopGameBar.h"
#include "postgame/minigames/SharedPostGameChest.h"
#include "shop/currencies/LocalCoinManager.h"
#include "tests/support/StagedGameTest.h"

using namespace engine;

namespace {

using ChestTest = StagedGameTest;

TEST_F(ChestTest, GoesOnOnceWhateverIsInIt) {
    const std::string coins =
        R"({"type":"cell","rowSet":"currencies","rowKey":2,"column":"amount","operator":"+=","target":25})";
    const std::string gems =
        R"({"type":"cell","rowSet":"currencies","rowKey":1,"column":"amount","operator":"+=","target":3})";
    // The same 25 coins count as 0 with 7 in the pocket and as 25 with 0 there. Adding gems leaves
    // the count at 25, since coinCount leaves them out.
    const struct {
        int pocket;
        std::string payout;
        int coinsFound;
    } cases[] = {{7, coins, 0}, {0, coins, 25}, {0, coins + "," + gems, 25}, {0, gems, 0}, {0, "", 0}};
    for (const auto &[pocket, payout, coinsFound] : cases) {
        SCOPED_TRACE(payout);
        perform("options --level 901 --player regular; play 0");
        setSetting("chest_alt_payout", "[" + payout + "]");
        if (!payout.empty())
            Scene::first<SharedTopGameBar>()->chestFound();
        int calls = 0;
        SharedPostGameChest::Make(pocket, [&] { ++calls; });
        perform("until chestArea; gone sharedPostGameChest; wait 2");
        EXPECT_EQ(calls, 1);
        EXPECT_EQ(Game::Context<LocalCoinManager>()->coinCount(), coinsFound);
    }
}

} // namespace
