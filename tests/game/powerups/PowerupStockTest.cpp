// What watches the player's stock outside a game.
#include "contract/Currency.h"
#include "core/time/ServerTime.h"
#include "engine/object/Scene.h"
#include "game/powerups/PowerUpConverter.h"
#include "game/powerups/SharedPowerUpAlert.h"
#include "tests/game/powerups/PowerupsTest.h"
#include "ui/canvas/CanvasManager.h"

using namespace engine;

namespace {

class PowerupStockTest : public PowerupsTest {
protected:
    // Covers the whole bar, so that a single `own` afterwards decides which kind is low.
    void ownOfEach(int amount) {
        for (const auto &row : PowerupCatalogue::barRows())
            own(row->id(), amount);
    }
    // The sum over all kinds tells how many power-ups came out of the packs, whichever they were.
    int allOnServer() {
        int sum = 0;
        for (const auto &row : PowerupCatalogue::barRows())
            sum += onServer(row->id());
        return sum;
    }
};

TEST_F(PowerupStockTest, PacksAreOpenedAlsoWhileOthersAreOnTheirWay) {
    prepare(fullBar);
    // Two, one and four packs make seven, each worth one power-up. The last four arrive while the
    // network is still slow with the earlier ones.
    perform("network late; own currencies 12 2; own currencies 14 1; wait 6; own currencies 11 4; wait 30");
    EXPECT_EQ(allOnServer(), 7);
    EXPECT_EQ(shown(Currency::Packs) + shown(Currency::CommonPacks) + shown(Currency::EpicPacks), 0);
}

TEST_F(PowerupStockTest, ARefusedConversionIsRepeatedEverMoreSlowly) {
    prepare(fullBar);
    int changes = 0;
    Scene::first<PowerUpConverter>()->onStateChanged.listen(nobody, [&](auto, auto) { ++changes; });
    perform("network refusing; own currencies 11 1; wait 60");
    // More than two changes show that it tries again, fewer than fourteen within a minute that the
    // pauses grow.
    EXPECT_GT(changes, 2);
    EXPECT_LT(changes, 14);
    // The pause has grown by now, so the wait must be long enough for the next try.
    perform("network good; wait 70");
    EXPECT_EQ(allOnServer(), 1);
}

TEST_F(PowerupStockTest, TheCheckBeforeAGameSpeaksAtTheLimitAndThenRests) {
    const auto speaks = [this](int owned, const std::string &later) {
        prepare(fullBar);
        ownOfEach(9);
        own(PowerupId::DoubleShot, owned);
        perform("skip " + later + "; tap buttonPlay");
        return stage.driver().until("modalPowerUpLow", 1);
    };
    // An empty stock is no reason to speak after 71 hours; after 73 hours a stock of 2 is, but not
    // one of 3.
    EXPECT_FALSE(speaks(0, "71h"));
    EXPECT_FALSE(speaks(3, "73h"));
    EXPECT_TRUE(speaks(2, "73h"));
    perform("wait 1; tap noThanks; wait 1; play 0");
    // The dialog has noted the time at which it was seen, here within the last minute, and its
    // rest counts from there.
    EXPECT_GT(held("personal", "", "last_low_powerup_seen"), ServerTime::get() - 60);
}

TEST_F(PowerupStockTest, TheAlertFollowsTheStock) {
    prepare(fullBar);
    const auto alert = SharedPowerUpAlert::Make();
    TransformExtensions::SetCanvasLayer(alert->object(), CanvasManager::Layer::Modal);
    perform("wait 1; expect sharedPowerUpAlert running low; look");
    // Three of each kind are enough for the alert to change its text; a single kind at 2 brings
    // the button back.
    ownOfEach(3);
    perform("expect sharedPowerUpAlert Plenty");
    own(PowerupId::Shot, 2);
    perform("tap buttonTopUp; until modalPowerUpDetails");
}

} // namespace
