// What no tap reaches yet, or only by luck. The scripts in tests/stage/game/ walk through the rest.
#include "data/markup/MarrowenMLNode.h"
#include "engine/object/Scene.h"
#include "game/pocket/ModalFillPocket.h"
#include "game/pocket/SharedPocketCardConverter.h"
#include "game/powerups/PowerupCatalogue.h"
#include "game/powerups/info/ModalPowerUpLow.h"
#include "server/requests/ServerRequest.h"
#include "tests/support/StagedGameTest.h"

using namespace engine;

namespace {

using PocketTest = StagedGameTest;

TEST_F(PocketTest, AWonCardFliesIntoItsPocket) {
    deal(901);
    perform("wait 1; own power_ups 7 1; tap pocket7; wait 2; until pocket7/empty");
    int landed = 0;
    // Making the converter must not start the flight: two seconds later `landed` is still 0, and
    // only `playFlip` sets it going.
    const auto converter = SharedPocketCardConverter::Make(
        7,
        [&] {
            ++landed;
            // The script has emptied this pocket, and the callback itself puts the card in stock,
            // so that the pocket has one to show when `pocket7/empty` has to go.
            PowerupCatalogue::stock(7)->set("amount", 1);
        },
        false);
    perform("wait 2");
    EXPECT_EQ(landed, 0) << "it waits for its caller";
    converter->playFlip();
    perform("wait 1.3; gone pocket7/empty 0.1");
    // The test never destroys the converter, so it has to go by itself after the flight.
    EXPECT_FALSE(converter);
    EXPECT_EQ(landed, 1);
}

TEST_F(PocketTest, AQuitDuringAPurchaseClosesTheDialogAndHoldsNothingBack) {
    perform("options --level 901 --player broke; own currencies 1 20; until modalFillPocket 20; wait 1; network late");
    perform("tap slots/chickletPocketCardSlot[2]/buy; wait 0.2; network good");
    // Makes sure that the quit falls into the middle of the purchase; otherwise the same check
    // after it would prove nothing.
    ASSERT_TRUE(ServerRequest::ProcessResponsesPaused());
    game()->quitConfirmed();
    EXPECT_FALSE(Scene::first<ModalFillPocket>());
    EXPECT_FALSE(ServerRequest::ProcessResponsesPaused());
    // The purchase still goes through after the quit: 20 gems less a price of 8 leave 12, and card
    // 3, from the slot with index 2, is owned.
    perform("until buttonPlay 30; wait 6; row currencies 1 amount = 12");
    EXPECT_EQ(PowerupCatalogue::owned(3), 1);
}

TEST_F(PocketTest, APriceThatIsTappedAsItSlidesOutStillGetsToItsPlace) {
    perform("options --level 901 --player threadbare; until modalFillPocket 20; network refusing");
    perform("tap slots/chickletPocketCardSlot[4]/buy; until refusal; wait 2");
    const auto tapped = Driver::tapPoint("slots/chickletPocketCardSlot[4]/buy");
    const auto other = Driver::tapPoint("slots/chickletPocketCardSlot[5]/buy");
    ASSERT_TRUE(tapped && other);
    // Both prices belong at the same height, so one that the tap had stopped on its way would
    // stand apart from its neighbour.
    EXPECT_NEAR(tapped->y, other->y, 0.5f);
}

TEST_F(PocketTest, TheLowDialogShowsAPayoutAndListsAnew) {
    perform("options --template dev/pocket --player threadbare; until low");
    const auto dialog = ModalPowerUpLow::Make(nullptr);
    // The stock changes only after the dialog was made, so the entry expected below must come from
    // a list that was built again.
    perform("own power_ups 14 5");
    int seen = 0;
    dialog->afterPayout(MarrowenML::Make(R"([{"type": "cell", "rowSet": "power_ups", "rowKey": "14",
                                              "column": "amount", "target": "4"}])"),
                        [&] { ++seen; });
    perform("tap claim; gone modalItemReceived; wait 1; expect list/chickletPowerupLowInventory[1] Double Points");
    EXPECT_EQ(seen, 1);
}

} // namespace
