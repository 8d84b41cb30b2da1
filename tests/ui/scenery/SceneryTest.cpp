/*
 * Checks the background behind the game: the prairie sky, a picture that replaces it, the loader
 * shown while a picture is on its way, and the change of colour in a stampede. Tests set the art
 * with show(), play time, and compare looks(), which puts the visible images and the layer into a
 * few words. The last test is about the columns of a grid.
 */
#include "engine/layout/GridGroup.h"
#include "tests/support/AssetTest.h"
#include "ui/canvas/CanvasManager.h"
#include "ui/scenery/SharedBackground.h"

using namespace engine;

namespace {

class SceneryTest : public AssetTest {
protected:
    // The row has to be in the table before the background is made, since the art is taken from
    // there.
    void show(const std::string &art) {
        table("lobby_variants", R"({"1": {"id": 1, "background_art": ")" + art + R"("}})");
        background = SharedBackground::Make("shared/sharedBackground");
        frame();
    }
    Ref<SceneObject> part(std::string_view path) const { return background->object().child(path); }
    // What is drawn, and whether it covers the game.
    std::string looks() const {
        std::string words;
        for (const char *path : {"prairie/blueSky", "prairie/redSky", "picture", "loader"})
            if (part(path)->component<Image>()->isActive())
                words += std::string(part(path)->name()) + " ";
        // Any parent other than the lowest layer counts as being in front of the game.
        const bool isBehind =
            background->object().parent() == CanvasManager::GetLayer(CanvasManager::Layer::BottomMost);
        return words + (isBehind ? "behind" : "in front");
    }

    Ref<SharedBackground> background;
};

} // namespace

TEST_F(SceneryTest, CloudsDriftAndAStampedeTurnsTheSkyRed) {
    show("");
    EXPECT_EQ(looks(), "blueSky behind");
    play(100);
    EXPECT_NEAR(part("prairie/drift")->transform().anchoredPosition().x, 640, 2);
    background->stampedeBegin();
    // Long enough for the change of sky to end, so that the blue one is no longer active.
    play(0.8);
    EXPECT_EQ(looks(), "redSky behind");
}

TEST_F(SceneryTest, TheLoaderCoversTheGameUntilThePictureIsThere) {
    web["/ranch.png"] = picture(40, 10);
    show("https://content.pellwick.example/ranch.png");
    EXPECT_EQ(looks(), "loader in front");
    // The picture arrives in real time, so the frames are tiny: hardly any game time passes and
    // the time limit isn't reached while waiting.
    while (!part("picture")->component<Image>()->sprite())
        frame(0.0001);
    play(6);
    EXPECT_EQ(looks(), "picture behind");
    const glm::vec2 size = part("picture")->transform().rect().size();
    // The picture keeps its shape, 40 / 10 = 4, and is at least 1080 high, so its sides may reach
    // beyond the screen.
    EXPECT_FLOAT_EQ(size.x / size.y, 4);
    EXPECT_GE(size.y, 1080);

    show("scenery/skySunset");
    EXPECT_EQ(looks(), "picture behind");
    background->stampedeBegin();
    play(0.8);
    // A picture has no red twin to change to, so it is tinted instead.
    EXPECT_LT(part("picture")->component<Image>()->colour().blue, 0.5f);
}

TEST_F(SceneryTest, WithoutItsPictureTheSkyComesBack) {
    show("https://content.pellwick.example/gone.png");
    play(0.5); // a failure doesn't wait for the time limit
    EXPECT_EQ(looks(), "blueSky behind");
    show("scenery/gone");
    play(5.1);
    EXPECT_EQ(looks(), "blueSky behind");
}

TEST_F(SceneryTest, TheLightBackgroundIsOnlyTinted) {
    const auto object = build("<object name='b'><Image/><SharedBackgroundFast _image='#b'/></object>");
    frame();
    // Nothing is played in between: this kind takes its colour at once.
    object->component<SharedBackground>()->make()->stampedeBegin();
    EXPECT_EQ(object->component<Image>()->colour(), (Colour{1, 1, 0, 1}));
    EXPECT_TRUE(complaints.empty());
}

TEST_F(SceneryTest, AGridHasColumnsForItsChildren) {
    // Children divided by two rows, rounded up: 3 give 2 columns and 5 give 3. 20 would give 10
    // but stop at the maximum of 5.
    for (const auto &[children, columns] : {std::pair(3, 2), {5, 3}, {20, 5}}) {
        const auto grid =
            build("<object><GridGroup/><GridController _contraintMin='2' _constraintMax='5' _numRows='2'/></object>");
        for (int i = 0; i < children; ++i)
            SceneObject::make("cell", grid);
        frame();
        EXPECT_EQ(grid->component<GridGroup>()->constraintCount(), columns);
    }
}
