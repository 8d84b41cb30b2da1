/*
 * Checks that an object with a FeatureUnlocker turns active once the requirement of its feature
 * type is met. The fixture loads type 3, which asks for an amount of at least 10 in currencies row
 * 2; make() builds an object from XML fields, and hold() writes the amount it depends on. The
 * tests also look at the row's onUpdate handlers to see when the watching ends.
 */
#include "data/player/FeatureUnlocker.h"

#include "core/contexts/Game.h"
#include "data/player/User.h"
#include "engine/object/Template.h"
#include "tests/data/DataTest.h"

using namespace engine;

namespace {

class FeatureUnlockerTest : public DataTest {
protected:
    FeatureUnlockerTest() {
        Game::setMe(MarrowenAuthorityServer::Singleton().get<User>("5"));
        apply(R"({"ins": [{"0": "TypeSet", "table": "feature_unlocks", "data": {"3": {"req_ml": [
            {"type": "cell", "rowSet": "currencies", "column": "amount", "rowKey": "2", "operator": ">=", "target": 10}
        ]}}}]})");
    }

    Ref<SceneObject> make(const std::string &fields) {
        const std::unique_ptr<Template> bar(
            Template::parse("<object name=\"bar\"><FeatureUnlocker " + fields + "/></object>", "bar.xml").get());
        return bar->make();
    }
    void hold(int amount) { rowSet("currencies")->getOrCreate({2})->set("amount", amount); }
};

} // namespace

TEST_F(FeatureUnlockerTest, ShowsItsObjectOnceTheFeatureIsUnlocked) {
    const auto bar = make("_typeId=\"3\"");
    const auto unlocker = bar->component<FeatureUnlocker>();
    EXPECT_FALSE(bar->isActive() || unlocker->featureUnlocked());
    // 9 is one short of the target and 10 meets it exactly, which pins the edge of ">=".
    hold(9);
    EXPECT_FALSE(bar->isActive());
    hold(10);
    EXPECT_TRUE(bar->isActive() && unlocker->featureUnlocked());
    hold(0);
    EXPECT_TRUE(bar->isActive() && unlocker->featureUnlocked()) << "once and for all";
    EXPECT_FALSE(rowSet("currencies")->get({2})->onUpdate.hasHandlers());

    const auto deaf = make(R"(_typeId="3" listenForProgress="false")");
    // The amount was 0 when deaf was made, so this is the change it doesn't listen for:
    // featureUnlocked() answers true afterwards, but the object stays inactive.
    hold(10);
    EXPECT_FALSE(deaf->isActive());
    EXPECT_TRUE(deaf->component<FeatureUnlocker>()->featureUnlocked());
    EXPECT_TRUE(make("_typeId=\"3\"")->isActive());
}

TEST_F(FeatureUnlockerTest, StopsWatchingWithItsObject) {
    const auto bar = make("_typeId=\"3\"");
    EXPECT_TRUE(rowSet("currencies")->getOrCreate({2})->onUpdate.hasHandlers());
    bar->destroy();
    frame();
    EXPECT_FALSE(rowSet("currencies")->get({2})->onUpdate.hasHandlers());
}
