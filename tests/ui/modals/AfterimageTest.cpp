/*
 * Checks that the picture left behind by a destroyed dialog keeps a mask shape alive for as long
 * as it needs it.
 */
#include "ui/modals/Afterimage.h"

#include "engine/draw/Mask.h"
#include "tests/support/EngineTest.h"

using namespace engine;

using AfterimageTest = EngineTest;

TEST_F(AfterimageTest, KeepsTheShapeThatADialogMadeForItself) {
    const auto screen = build(R"(<object><Canvas/><object name="piece"><Mask/></object></object>)");
    const Ref<Texture> texture = Texture::make({2, 2, 1, std::vector<std::uint8_t>(4)});
    const Ref<Sprite> shape = Sprite::make(texture);
    const auto piece = screen->child("piece");
    // The mask gets a handle whose deleter destroys the sprite, so the shape lives until its last
    // holder lets go. The texture is not covered by this and is destroyed by hand at the end.
    piece->component<Mask>()->setSprite(shape, {shape.get(), [](Sprite *sprite) { sprite->destroy(); }});

    const auto picture = Afterimage::Make(*piece, 0.2f);
    piece->destroy();
    frame();
    EXPECT_EQ(picture->component<Mask>()->sprite(), shape);
    ASSERT_TRUE(shape);
    play(0.3);
    EXPECT_FALSE(picture);
    EXPECT_FALSE(shape);
    texture->destroy();
}
