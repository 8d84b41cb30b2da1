/*
 * Feeds shop plans, small JSON objects, to the components that lay offers out, and reads back
 * which cells stand there and in which order. The first tests take ShopItem and ParseShopData
 * without a layout; the later ones build a screen with show(), which hands the plan to process(),
 * and check items(). After that they sell items out to see how the layout follows.
 */
#include "data/rows/MarrowenRow.h"
#include "engine/device/Preferences.h"
#include "engine/value/Json.h"
#include "shop/items/ShopItem.h"
#include "shop/layouts/ShopCarousel.h"
#include "shop/layouts/ShopData.h"
#include "shop/layouts/ShopQueue.h"
#include "tests/support/Authored.h"
#include "tests/support/StagedGameTest.h"
#include "ui/binding/TieInDispatcher.h"
#include "ui/canvas/CanvasManager.h"

using namespace engine;

namespace {

// Of the power-ups' shelf, whose priorities fall in this order.
constexpr int pair = 601, hand = 602, crate = 603;
// Listed out of the order of priorities, so that pair, hand, crate in a result proves the sorting.
// A queue keeps its place under the _row_id, as itemIndex_packs.
constexpr const char *threePacks = R"({"_shop_items": [603, 601, 602], "_row_id": "packs"})";

class ShopLayoutsTest : public StagedGameTest {
protected:
    void SetUp() override { perform("options --template contexts/contextMain --player regular; wait 1"); }

    // A new screen, on whose object "layout" that component stands.
    void show(const std::string &component, const std::string &plan) {
        if (screen)
            screen->destroy();
        // The component's text may bring attributes along, as in ShopTray _maxItems="2", because
        // it is put in right where the element's name begins.
        const std::string xml = R"(<object name="screen" size="1200 400">
            <HitArea/><ScrollView content="#layout" horizontal="true" vertical="false" enabled="false"/><MonoTray/>
            <object name="swipes" at="fill"><HitArea/><ShopCarousel.DragArea/></object>
            <object name="layout" size="1200 400"><HorizontalGroup/><)" +
                                component + R"( _defaultTemplate="chicklet/chickletShopTile"/></object>
            <object name="left"/><object name="right"/></object>)";
        screen = makeAuthored(xml, CanvasManager::GetLayer(CanvasManager::Layer::TopMost));
        layout = screen->componentBelow<ShopDisplay>();
        layout->onNoShopItemsAvailable.listen(nobody, [this] { ++timesBare; });
        layout->process(json::decode(plan));
        perform("wait 0.2");
    }
    // The items of the cells that are shown; 0 for a cell that is no offer.
    std::vector<int> items() const {
        std::vector<int> ids;
        for (const SceneObject *cell : layout->object().rawChildren())
            if (cell->isShown()) {
                const auto type = cell->component<TieInDispatcher>()->lastDataSource()->type();
                ids.push_back(type ? type->id() : 0);
            }
        return ids;
    }
    std::string cellName(std::size_t place) const { return std::string(layout->object().child(place)->name()); }
    void sellOut(int item) {
        // A limit of 1 with one purchase already made uses the item up; the wait gives a listening
        // layout time to react.
        setCell("shop_items", item, "max_buys", 1);
        (*Game::Me())["shop_items"]->getOrCreate({item})->set("buys", 1);
        perform("wait 0.1");
    }

    Ref<SceneObject> screen;
    Ref<ShopDisplay> layout;
    int timesBare = 0;
};

TEST_F(ShopLayoutsTest, AnOfferFollowsItsRowItsLimitAndItsRequirement) {
    const std::tuple<int, const char *, Value> unavailable[] = {
        {601, "active", 0}, {602, "max_buys", 0}, {401, "iap", 999}, {603, "pricing", "Sale"}, {7, "ad_placement", 13}};
    for (const auto &[item, column, value] : unavailable) {
        SCOPED_TRACE(column);
        EXPECT_TRUE(ShopItem(item).available());
        setCell("shop_items", item, "cost",
                item == 603 ? Value(999) : (*TypeSelect::Select("shop_items", item))["cost"]);
        setCell("shop_items", item, column, value);
        EXPECT_FALSE(ShopItem(item).available());
    }
    EXPECT_FALSE(ShopItem(999).available());

    setCell("shop_items", 605, "req_ml", TypeSelect::Select("shop_items", 606)->getString("cost")); // 80 gems
    perform("own currencies 1 5");
    ShopItem offer(605);
    // The balance goes 5, 80, 81 against a need of 80. Availability turns once, at exactly 80, so
    // changes is 1; the other event comes at both steps, so reports is 2.
    int changes = 0, reports = 0;
    offer.onUpdateAvailablilty.listen(nobody, [&] { ++changes; });
    offer.onUpdateMML.listen(nobody, [&](const auto &) { ++reports; });
    EXPECT_FALSE(offer.available());
    perform("own currencies 1 80; wait 0.1; own currencies 1 81; wait 0.1");
    EXPECT_TRUE(offer.available());
    EXPECT_EQ(changes, 1);
    EXPECT_EQ(reports, 2);
}

TEST_F(ShopLayoutsTest, AnOfferWorksItsDiscountOutAndLeavesItsTableAlone) {
    const Value hundredGems = json::decode(TypeSelect::Select("shop_items", 604)->getString("cost"));
    // From the value comes (100 - 75) / 100 = 25%. A discount that is written down goes before
    // that, even if it is 0.
    const std::pair<ValueMap, const char *> cases[] = {{{{"value", hundredGems}}, "25%"},
                                                       {{{"value", hundredGems}, {"discount", 0}}, "0%"},
                                                       {{{"discount", 40}}, "40%"}};
    for (const auto &[content, text] : cases) {
        setCell("shop_items", 605, "display_content", content); // costs 75
        ShopItem offer(605);
        // Asked twice on purpose: "discount" is a number in the content and a bool in the result,
        // so a first call that wrote into the table would spoil the second.
        offer.getDataSource();
        EXPECT_EQ(offer.getDataSource().getString("discountAmount"), text);
        EXPECT_EQ(offer.getDataSource().getBool("discount"), text != std::string("0%"));
    }
    setCell("shop_items", 406, "display_content", ValueMap{{"name", "Own"}, {"_priority", 7}});
    ShopItem cart(406);
    EXPECT_EQ(cart.priority(), 7);
    EXPECT_EQ(cart.getDataSource().getString("name"), "Own");
    EXPECT_EQ(cart.getDataSource().getString("price"), "$99.99 USD");
}

TEST_F(ShopLayoutsTest, ASaleGivesOneOfferAndAnItemAsManyAsItIsNamed) {
    perform("options --template contexts/contextMain --player shopper; wait 1");
    const auto sale = Game::Context<SalePackages>()->activeSalePackagesSorted().at(0);
    const auto ofTheme = Helpers::ParseShopData({{"_sale_themes", ValueList{sale->theme()}}});
    const auto offers = Helpers::ParseShopData({{"_sale_themes", ValueList{sale->theme()}},
                                                {"_sale_ids", ValueList{sale->id()}},
                                                {"_shop_items", ValueList{901}},
                                                {"_shop_categories", ValueList{9}}});
    // The sale is named by its theme and again by its id but gives one offer; item 901 and
    // category 9 add one each, hence + 2.
    EXPECT_EQ(offers.size(), ofTheme.size() + 2);
    ShopItem offer(sale);
    EXPECT_TRUE(offer.available());
    EXPECT_EQ(offer.priority(), sale->priority());
    EXPECT_EQ(offer.getDataSource().getInt("end_time"), sale->endTime());
}

TEST_F(ShopLayoutsTest, ATrayOrdersLimitsAndRefreshesItsCells) {
    setCell("shop_items", 608, "priority", -1);
    setCell("shop_items", 607, "priority", -2);
    show("ShopTray", R"({"_shop_items": [607, 999, 601, 608], "_chicklets": [{"_prefab": "ui/tile"}, 3]})");
    // Priority -1 goes to the front and -2 to the end, so they aren't sorted as plain numbers. The
    // unknown item 999 and the bare 3 get no cell; the entry with a _prefab gets one, read as 0.
    EXPECT_EQ(items(), (std::vector{608, 601, 0, 607}));
    sellOut(607);
    // Without _autoRefreshTray a sold-out item keeps its cell until the next process().
    EXPECT_EQ(items().size(), 4u);
    layout->process(json::decode(threePacks));
    EXPECT_EQ(items(), (std::vector{pair, hand, crate})) << "the earlier cells have gone";
    EXPECT_EQ(layout->object().child(0)->transform().rect().width, 326);

    show(R"(ShopTray _maxItems="2" _autoRefreshTray="true")", threePacks);
    EXPECT_EQ(items(), (std::vector{pair, hand}));
    sellOut(pair);
    // The limit of 2 had held crate back, and it moves up when pair goes.
    EXPECT_EQ(items(), (std::vector{hand, crate}));
}

TEST_F(ShopLayoutsTest, OverridesChooseTemplatesAndMoveCells) {
    setCell("shop_items", hand, "display_content", ValueMap{{"_prefab_wide", "ui/rowCell"}});
    const std::string plan =
        R"({"_shop_items": [601, 602, 603], "_prefab": "ui/tile", "_prefab_suffix": "_wide",
        "_chicklet_display": {"name": "Over"}, "_item_data": {"payout": 1, "note": "Under"},
        "_overrides": [{"_override_index": 0, "_prefab": "chicklet/chickletShopItem", "_index": 2}, {"_override_index": 1}]})";
    show(R"(ShopTray _allowTemplateOverrides="true")", plan);
    // Override 0 gives pair its own template and moves it to place 2, so the others move up. The
    // suffix _wide makes hand take ui/rowCell from the _prefab_wide of its row, while crate falls
    // back on the plan's ui/tile.
    EXPECT_EQ(items(), (std::vector{hand, crate, pair}));
    EXPECT_EQ(cellName(0) + " " + cellName(1) + " " + cellName(2), "rowCell tile chickletShopItem");
    const TieInDataSource data = *layout->object().child(0)->component<TieInDispatcher>()->lastDataSource();
    // _item_data adds the note but doesn't replace the payout that the item has itself.
    EXPECT_EQ(data.getString("name") + data.getString("note"), "OverUnder");
    EXPECT_NE(data.getInt("payout"), 1);

    show("ShopTray", plan);
    EXPECT_EQ(cellName(0) + " " + cellName(2), "chickletShopTile chickletShopTile");
}

TEST_F(ShopLayoutsTest, AQueueShowsTheNextAtEachOpeningAndPassesOverWhatIsSoldOut) {
    const std::string queue = R"(ShopQueue _cycle="true" _listenForItems="true")";
    // Each show() makes a new screen, so the place has to outlast it in the Preferences. The
    // fourth opening is back at pair because of _cycle.
    for (const int expected : {pair, hand, crate, pair}) {
        show(queue, threePacks);
        EXPECT_EQ(items(), std::vector{expected});
    }
    sellOut(hand);
    sellOut(pair);
    EXPECT_EQ(items(), std::vector{crate});
    // Counted from 0 crate has place 2, and what is stored is the place after it.
    EXPECT_EQ(Preferences::integer("itemIndex_packs"), 3);
    sellOut(crate);
    EXPECT_TRUE(items().empty());
    EXPECT_EQ(timesBare, 1);
    show(queue, "{}");
    EXPECT_EQ(timesBare, 2);
}

TEST_F(ShopLayoutsTest, ACarouselWrapsAtATapButNotAtASwipe) {
    const std::string carousel = R"(ShopCarousel _scrollTray="#screen" _buttonLeft="#left" _buttonRight="#right"
                                    _scroll="true" _dragArea="#swipes")";
    const auto arrows = [&] {
        return std::string(screen->child("left")->isShown() ? "<" : "") +
               (screen->child("right")->isShown() ? ">" : "");
    };
    show(carousel, threePacks);
    EXPECT_EQ(arrows(), ">");
    // The places are pair 0, hand 1, crate 2, and a drag to the right asks for the one before.
    // From 0 that would need a wrap, which a swipe doesn't get; the second drag covers just 40.
    perform("drag 400 360 600 360 0.1; drag 600 360 560 360 0.1");
    EXPECT_EQ(items(), std::vector{pair}) << "one swipe was beyond the end, and one too short";
    // A tap does wrap, from 0 to 2. The drag right after it has no effect during the scroll, and
    // pair, once shown, stays among the shown cells.
    layout.as<ShopCarousel>()->tapLeft();
    perform("drag 400 360 600 360 0.1");
    EXPECT_EQ(items(), (std::vector{pair, crate})) << "it was still scrolling";
    EXPECT_EQ(arrows(), "<");
    perform("wait 1.5; drag 400 360 600 360 0.1");
    EXPECT_EQ(items(), (std::vector{pair, hand, crate}));
    EXPECT_EQ(arrows(), "<>");
    // The last turn led left from crate to hand, so pair takes over, and at place 0 just the right
    // arrow is left.
    sellOut(hand);
    EXPECT_EQ(items(), (std::vector{pair, crate}));
    EXPECT_EQ(arrows(), ">") << "it went on in the direction of the last turn";
}

} // namespace
