#include "engine/object/Register.h"
#include "engine/object/Template.h"
#include "engine/ui/ScrollView.h"
#include "engine/ui/Toggle.h"
#include "tests/engine/input/PlayerTest.h"

using namespace engine;

namespace {

class Till : public Component {
    REGISTERED;

public:
    void open() { ++opened; }
    void setLoud(bool loud) { isLoud = loud; }

    int opened = 0;
    bool isLoud = false;
};
REGISTER(Till, Component) {
    method("open", &Till::open);
    method("setLoud", &Till::setLoud);
}

class ControlTemplateTest : public PlayerTest {};

} // namespace

TEST_F(ControlTemplateTest, ScreensBindControlsToMethods) {
    const auto screen = Template::parse(R"xml(
        <object name="shop" size="1000 1000">
            <Till/>
            <ToggleGroup allowsNone="true"/>
            <object name="list" anchors="fill">
                <ScrollView content="#items" horizontal="false" vertical="true" inertia="false" change="#shop.open"/>
                <object name="items" size="1000 1000">
                    <object name="buy" size="100 100" x="-200">
                        <HitArea/>
                        <Button click="#shop.open" disabledTint="#808080"/>
                    </object>
                    <object name="loud" size="100 100" x="200">
                        <HitArea/>
                        <Toggle change="#shop.setLoud($)" group="#shop" mark="#check"/>
                        <object name="check"/>
                    </object>
                </object>
            </object>
        </object>)xml",
                                        "shop.xml");
    EXPECT_TRUE(screen->problems().empty());
    const auto shop = screen->make(canvas);
    const auto till = shop->component<Till>();
    frame();
    till->opened = 0;
    EXPECT_FALSE(Scene::find("check").exists());
    tap(Scene::find("buy"));
    tap(Scene::find("loud"));
    EXPECT_EQ(till->opened, 1);
    EXPECT_TRUE(till->isLoud);
    EXPECT_TRUE(Scene::find("check").exists());
    delete screen.get();
}
