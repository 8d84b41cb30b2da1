/*
 * Checks how one image is filled from different sources: a template placed beneath it, a picture
 * from a bundle or one fetched from the web. The fixture writes these assets and logs a note
 * whenever a request reports that it is done. A newer request must replace what an older one
 * showed, even if the older one finishes later, and the size of the image decides between variants
 * of a picture.
 */
#include "core/creation/Content.h"
#include "engine/value/Json.h"
#include "tests/support/AssetTest.h"
#include "ui/binding/TieInDispatcher.h"

using namespace engine;

namespace {

class ContentTest : public AssetTest {
protected:
    ContentTest() {
        put("templates/banner.xml", R"(<object name="banner" anchors="0 0 1 1"><TieInDispatcher/></object>)");
        // Makes hat_1x, hat_2x and hat_4x, 50, 100 and 200 wide, so the width alone tells which
        // variant is shown.
        for (const int size : {50, 100, 200})
            put("bundles/art/1/Editor/art/hat_" + std::to_string(size / 50) + "x.png", picture(size, size));
        put("bundles/art/1/Editor/art/hat.png", picture(10, 10));
        table("asset_bundles", R"({"1": {"name": "art", "version": 1, "req_ml": "[]", "dependencies": "[]"}})");
        shown = image();
    }
    std::function<void()> done = [this] { notes += "done "; };
    Ref<Image> shown;
};

TEST_F(ContentTest, TemplatesAndPicturesTakeTurns) {
    // A template becomes a child object, and the image itself is switched off while it shows. The
    // third element is handed to the banner's dispatcher as its data.
    Helpers::SetContent(shown, R"(["prefab","banner",{"text":"Harvest"}])", false, done);
    const auto banner = shown->object().child("banner");
    ASSERT_TRUE(banner);
    EXPECT_FALSE(shown->isEnabled());
    EXPECT_EQ(banner->component<TieInDispatcher>()->lastDataSource()->getString("text"), "Harvest");
    EXPECT_EQ(banner->transform().rect().size(), shown->object().transform().rect().size());

    // The picture removes the banner and switches the image on again; true gives the image the
    // picture's own size, 10.
    Helpers::SetContent(shown, R"(["art","hat"])", true, done);
    EXPECT_FALSE(banner);
    EXPECT_TRUE(shown->isEnabled());
    EXPECT_EQ(shown->object().transform().rect().width, 10);
    EXPECT_EQ(takeNotes(), "done done ");

    // With nothing to show, the old picture stays and done is not called.
    for (const Value &nothing : {Value(), Value(""), Value("no/such"), Value(ValueMap())})
        Helpers::SetContent(shown, nothing, false, done);
    EXPECT_EQ(takeNotes(), "");
    EXPECT_EQ(widthOf(shown), 10);
}

TEST_F(ContentTest, ASlowPictureDoesNotReplaceALaterOne) {
    web["/slow"] = picture(7, 7);
    const std::string slow = "https://content.pellwick.example/slow";
    Helpers::SetContent(shown, slow);
    Helpers::SetContent(shown, R"(["art","hat"])");
    // Gives the slow picture time to arrive; it must not replace the hat that was asked for after
    // it.
    play(1);
    EXPECT_EQ(widthOf(shown), 10);
    // By now the picture has been fetched, so it shows at once, without playing on.
    Helpers::SetContent(shown, slow);
    EXPECT_EQ(widthOf(shown), 7);
}

TEST_F(ContentTest, ChoosesTheVariantThatFitsTheScreen) {
    // The definitions go inside a JSON string, so the caller has to escape their quotes.
    const auto settings = [](const std::string &definitions) {
        table("settings", R"({"1": {"name": "enable_auto_resolution", "value": "1"},
            "2": {"name": "global_resolution_list", "value": "[\"_1x\"]"}, "382": {"name": "x", "value": ")" +
                              definitions + "\"}}");
    };
    // "_4x" is named in both definitions, and its place in the second is the one that counts at
    // size 150.
    settings(R"([{\"resolutionTags\":[\"_1x\",\"_2x\",\"_4x\"],\"range\":[-2,0]},)"
             R"({\"resolutionTags\":[\"_9x\",\"_4x\"],\"range\":[150,-1]}])");
    const auto widthAt = [this](float size) {
        shown->object().transform().setSize({size + 30, size});
        Helpers::SetContent(shown, R"(["art","hat_1x"])", false, done);
        // A picture with variants is chosen on the next frame; reading the width sooner would see
        // the old one. The plain hat below needs no such wait.
        frame();
        return widthOf(shown);
    };
    EXPECT_EQ(widthAt(60), 50);
    EXPECT_EQ(widthAt(90), 100);
    EXPECT_EQ(widthAt(150), 200) << "the last definition that knows one counts";
    Helpers::SetContent(shown, R"(["art","hat"])", true);
    EXPECT_EQ(widthOf(shown), 10) << "no variants, no wait";
    EXPECT_EQ(shown->object().transform().rect().width, 10);
    Helpers::SetContent(shown, R"(["art","hat_1x"])", true);
    frame();
    // The box was only 10 wide after the plain hat, so the smallest variant is chosen, and the box
    // then takes its width of 50.
    EXPECT_EQ(shown->object().transform().rect().width, 50) << "the native size of the one that was chosen";
}

} // namespace
