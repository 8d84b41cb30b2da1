/*
 * Builds small scenes of coloured boxes on a canvas, has the renderer draw them, and compares the
 * colours of a few chosen pixels with what should lie there. Most tests change the scene step by
 * step and look again after each change, so later checks rest on the earlier steps. Where colours
 * can't tell enough, the tests look at the vertices of a mesh, at the number of draw calls or at
 * the bytes of the pictures in use. Points are counted from the lower left corner of the screen,
 * positions of boxes from the middle of their parent.
 */
#include "engine/device/Screen.h"
#include "engine/draw/Canvas.h"
#include "engine/draw/CanvasGroup.h"
#include "engine/draw/Image.h"
#include "engine/draw/Mask.h"
#include "engine/draw/RawImage.h"
#include "engine/draw/rendering/Renderer.h"
#include "engine/object/Resources.h"
#include "engine/value/Enum.h"
#include "tests/support/EngineTest.h"

using namespace engine;

namespace {

constexpr Colour red = Colour::rgb(0xFF0000), green = Colour::rgb(0x00FF00), blue = Colour::rgb(0x0000FF);

// A screen of 100 x 100 pixels, each of them a unit, and pictures of it.
class DrawTest : public EngineTest {
protected:
    DrawTest() {
        Screen::setSize({100, 100});
        canvas = makeCanvas(0);
    }
    ~DrawTest() override {
        for (const Ref<Sprite> &sprite : sprites) {
            // The texture is reached through its sprite, so it has to go first.
            sprite->texture->destroy();
            sprite->destroy();
        }
    }

    static Ref<SceneObject> makeCanvas(int order, const Ref<SceneObject> &parent = nullptr) {
        const Ref<SceneObject> object = SceneObject::make("canvas", parent);
        const Ref<Canvas> added = object->add<Canvas>();
        added->setReferenceResolution({100, 100});
        added->setOrder(order);
        return object;
    }

    // Positions count from the parent's middle.
    static Ref<SceneObject> box(const Ref<SceneObject> &parent, const Colour &colour, glm::vec2 size,
                                glm::vec2 position = {0, 0}) {
        const Ref<SceneObject> object = SceneObject::make("box", parent);
        object->transform().makeRect();
        object->transform().setSizeDelta(size);
        object->transform().setAnchoredPosition(position);
        object->add<Image>()->setColour(colour);
        return object;
    }

    // The colours at some points, as letters: "r", "g", "b", "." for black and "?" for anything else.
    static std::string look(std::initializer_list<glm::ivec2> points) {
        // The screen is read anew in each call, so a test sees its last change without running a
        // frame in between.
        const Pixels picture = Renderer::readScreen();
        std::string letters;
        for (const glm::ivec2 point : points) {
            // Points into the picture, which therefore has to stay alive until the letters are
            // chosen.
            const std::uint8_t *const pixel = pixelOf(picture, point);
            const auto is = [pixel](int r, int g, int b) { return pixel[0] == r && pixel[1] == g && pixel[2] == b; };
            letters += is(255, 0, 0) ? 'r' : is(0, 255, 0) ? 'g' : is(0, 0, 255) ? 'b' : is(0, 0, 0) ? '.' : '?';
        }
        return letters;
    }
    static glm::ivec3 colourAt(glm::ivec2 point) {
        const Pixels picture = Renderer::readScreen();
        const std::uint8_t *const pixel = pixelOf(picture, point);
        return {pixel[0], pixel[1], pixel[2]};
    }
    static const std::uint8_t *pixelOf(const Pixels &picture, glm::ivec2 fromLowerLeft) {
        // Rows are stored from the top, while points count from below: in a picture of 100 x 100,
        // the point {15, 85} is in row 14 and begins at byte (14 * 100 + 15) * 4 = 5660.
        return &picture
                    .bytes[std::size_t((picture.height - 1 - fromLowerLeft.y) * picture.width + fromLowerLeft.x) * 4];
    }

    // A picture of one row or more, such as "rg." over "bbb": the points are clear.
    Ref<Sprite> sprite(const std::vector<std::string> &rows) {
        // The first row sets the width, so all rows need the same length; with none at all there
        // would be no first row to ask.
        Pixels pixels{int(rows[0].size()), int(rows.size()), 4, {}};
        for (const std::string &row : rows)
            for (const char letter : row) {
                const Colour colour = letter == 'r' ? red : letter == 'g' ? green : letter == 'b' ? blue : transparent;
                for (const float part : {colour.red, colour.green, colour.blue, colour.alpha})
                    pixels.bytes.push_back(std::uint8_t(part * 255));
            }
        // Kept in the list so that the destructor can destroy it together with its texture.
        return sprites.emplace_back(Sprite::make(Texture::make(pixels)));
    }

    Ref<SceneObject> canvas;
    std::vector<Ref<Sprite>> sprites;
};

TEST_F(DrawTest, WhatComesLaterLiesInFront) {
    const Ref<SceneObject> back = box(canvas, red, {60, 60});
    const Ref<SceneObject> front = box(canvas, green, {40, 40});
    box(back, blue, {50, 50}); // over its parent, but below the parent's sibling
    // Along the middle line, red reaches from 20 to 80, blue from 25 to 75 and green from 30 to
    // 70. So 28 meets blue beside the green box, and 22 meets the rim of red that blue leaves.
    EXPECT_EQ(look({{50, 50}, {28, 50}, {22, 50}, {10, 50}}), "gbr.");
    // The blue child moves along with its parent, and both now cover green.
    back->toFront();
    EXPECT_EQ(look({{50, 50}, {28, 50}, {22, 50}}), "bbr");

    // Made last, yet its order of -1 puts it behind the first canvas, whose order is 0. It shows
    // only where red and blue leave room.
    const Ref<SceneObject> behind = makeCanvas(-1);
    box(behind, green, {100, 100});
    EXPECT_EQ(look({{50, 50}, {10, 50}}), "bg");
    // A canvas within another one is a layer of its own, wherever its object stands.
    const Ref<SceneObject> within = makeCanvas(5, front);
    box(within, red, {10, 10});
    EXPECT_EQ(look({{50, 50}, {40, 50}}), "rb");

    box(nullptr, red, {1000, 1000}); // without a canvas it isn't drawn
    EXPECT_EQ(look({{10, 50}}), "g");
}

TEST_F(DrawTest, GroupsFadeTogether) {
    const Ref<SceneObject> outer = box(canvas, transparent, {100, 100});
    const Ref<SceneObject> inner = box(outer, red, {100, 100});
    const Ref<CanvasGroup> outerGroup = outer->add<CanvasGroup>(), innerGroup = inner->add<CanvasGroup>();
    outerGroup->setAlpha(0.5f);
    innerGroup->setAlpha(0.5f);
    // The alphas multiply: 255 * 0.5 * 0.5 is about 64. With the inner group switched off, only
    // the outer half is left, which gives 128.
    EXPECT_NEAR(colourAt({50, 50}).r, 64, 1);
    innerGroup->setEnabled(false);
    EXPECT_NEAR(colourAt({50, 50}).r, 128, 1);
    outerGroup->setAlpha(0);
    EXPECT_EQ(look({{50, 50}}), ".");
}

TEST_F(DrawTest, PicturesStandUprightAndBackFacesStayVisible) {
    const Ref<SceneObject> object = box(canvas, white, {80, 80});
    object->component<Image>()->setSprite(sprite({"rg", "b."}));
    // Upper left, upper right, lower left, lower right: the order in which the letters below are
    // read.
    const std::initializer_list<glm::ivec2> corners = {{15, 85}, {85, 85}, {15, 15}, {85, 15}};
    EXPECT_EQ(look(corners), "rgb.");
    // A negative scale turns the winding of the corners around, as does the half turn about the x
    // axis below. A renderer that left out back faces would show black in both cases.
    object->transform().setLocalScale({-1, 1, 1});
    EXPECT_EQ(look(corners), "gr.b");
    object->transform().setLocalScale({1, 1, 1});
    object->transform().setLocalAngles({180, 0, 0});
    EXPECT_EQ(look(corners), "b.rg");
    // A quarter turn goes against the clock: the green of the upper right corner comes to the
    // upper left, and red goes from there to the lower left.
    object->transform().setLocalAngles({0, 0, 90});
    EXPECT_EQ(look(corners), "g.rb");
}

TEST_F(DrawTest, GreyPicturesKeepTheirBrightness) {
    Material grey;
    grey.grey = 1;
    const Ref<Image> image = box(canvas, green, {100, 100})->component<Image>();
    // The image is handed the address of a local material, so it has to let go of it before the
    // test ends, as it does below.
    image->setMaterial(&grey);
    // Green has a weight of 0.587 in the usual formula for brightness, and 0.587 * 255 is about
    // 150. A plain average of the three channels would give 85.
    EXPECT_EQ(colourAt({50, 50}), glm::ivec3(150));
    image->setMaterial(nullptr);
    EXPECT_EQ(look({{50, 50}}), "g");
}

TEST_F(DrawTest, BordersKeepTheirSize) {
    const Ref<SceneObject> object = box(canvas, white, {90, 30});
    const Ref<Sprite> frame =
        sprite({"rrrrrrrr", "rrrrrrrr", "rrggggrr", "rrggggrr", "rrggggrr", "rrggggrr", "rrrrrrrr", "rrrrrrrr"});
    frame->border = {2, 2, 2, 2};
    object->component<Image>()->setSprite(frame);
    // The box reaches from 5 to 95 across and from 35 to 65 upwards. If the whole picture were
    // stretched, its red edge would be 90 * 2 / 8 = 22.5 wide and 7.5 high, and the points at 20,
    // 80 and 42 would be red. With borders of two units they are green.
    EXPECT_EQ(look({{5, 50}, {20, 50}, {80, 50}, {94, 50}, {50, 36}, {50, 42}}), "rggrrg");
    // Too small for its borders: they share the room.
    object->transform().setSizeDelta({2, 30});
    for (const Mesh::Vertex &vertex : object->component<Image>()->mesh().vertices)
        EXPECT_LE(std::abs(vertex.position.x), 1);
    // With next to no room between them, the middle isn't pressed together until its edges blur.
    object->transform().setSizeDelta({4.5f, 30});
    const auto &vertices = object->component<Image>()->mesh().vertices;
    // Four vertices make a rectangle, and the first and third are opposite corners. The window
    // counts in shares of the picture, so the sprite's width turns it into picture points.
    for (std::size_t i = 0; i < vertices.size(); i += 4)
        EXPECT_LE((vertices[i + 2].window.x - vertices[i].window.x) * frame->size.x,
                  2.01f * (vertices[i + 2].position.x - vertices[i].position.x));
}

TEST_F(DrawTest, FillsShowAPart) {
    const Ref<Image> image = box(canvas, red, {80, 80})->component<Image>();
    const std::initializer_list<glm::ivec2> corners = {{20, 85}, {80, 85}, {20, 15}, {80, 15}};
    struct Case {
        ImageKind kind;
        float amount;
        const char *look;
    };
    // Horizontal fills start at the left, vertical ones at the bottom, and radial ones at the top,
    // going with the clock: 0.5 covers the right half, and 0.7, which is 252 degrees, also takes
    // in the lower left corner at 225. Amounts above 1 fill everything; negative ones and NAN fill
    // nothing.
    for (const Case &one :
         {Case{ImageKind::FilledHorizontal, 0.5f, "r.r."}, Case{ImageKind::FilledVertical, 0.5f, "..rr"},
          Case{ImageKind::FilledRadial, 0.5f, ".r.r"}, Case{ImageKind::FilledRadial, 0.7f, ".rrr"},
          Case{ImageKind::FilledHorizontal, 7, "rrrr"}, Case{ImageKind::FilledVertical, -1, "...."},
          Case{ImageKind::FilledRadial, NAN, "...."}, Case{ImageKind::FilledVertical, NAN, "...."}}) {
        image->setKind(one.kind);
        image->setFillAmount(one.amount);
        EXPECT_EQ(look(corners), one.look) << enumName(one.kind) << " " << one.amount;
    }
}

TEST_F(DrawTest, MasksNest) {
    const Ref<SceneObject> outer = box(canvas, transparent, {60, 100}), inner = box(outer, transparent, {100, 60});
    const Ref<Mask> outerMask = outer->add<Mask>(), innerMask = inner->add<Mask>();
    box(inner, red, {200, 200});
    const std::initializer_list<glm::ivec2> points = {{50, 50}, {10, 50}, {50, 10}, {22, 22}};
    // The outer mask is open from 20 to 80 across, the inner one from 20 to 80 upwards. Only
    // points in both show red, so {22, 22} does, while {10, 50} and {50, 10} each fail one of
    // them.
    EXPECT_EQ(look(points), "r..r");
    // A turned square is a diamond: its neighbours' corners go.
    outer->transform().setSizeDelta({70, 70});
    outer->transform().setAngle(45);
    // Turns the inner mask back upright within the turned outer one. The diamond reaches 49.5 from
    // the middle, measured as the sum of both distances: {10, 50} is 40 away and inside, {22, 22}
    // is 56 away and outside.
    inner->transform().setAngle(-45);
    EXPECT_EQ(look(points), "rr..");
    // Without the inner mask, {50, 10} has only the diamond to pass.
    innerMask->setEnabled(false);
    EXPECT_EQ(look(points), "rrr.");

    // A picture lets through where it is opaque.
    outer->transform().setAngle(0);
    outer->transform().setSizeDelta({100, 100});
    outerMask->setSprite(sprite({"r.", ".r"}));
    EXPECT_EQ(look({{15, 85}, {85, 85}, {15, 15}, {85, 15}}), "r..r");
    outerMask->setEnabled(false);
    EXPECT_EQ(look({{15, 85}, {85, 85}, {15, 15}, {85, 15}}), "rrrr");
}

TEST_F(DrawTest, TurnedRectanglesHaveSmoothEdges) {
    const Ref<SceneObject> plate = box(canvas, white, {60, 60});
    // Counts the pixels whose red is clearly between black and full, which are those an edge
    // covers in part.
    const auto between = [] {
        const Pixels pixels = Renderer::readScreen();
        int count = 0;
        for (std::size_t i = 0; i < pixels.bytes.size(); i += 4)
            count += pixels.bytes[i] > 20 && pixels.bytes[i] < 235;
        return count;
    };
    // An upright box of 60 begins and ends exactly between two pixels, so none is covered in part.
    EXPECT_EQ(between(), 0);
    plate->transform().setAngle(20);
    EXPECT_GT(between(), 100);

    // So have pictures, which keep their size, and have no seams between their slices.
    const Ref<Sprite> picture = sprite({"rrr", "rrr", "rrr"});
    plate->component<Image>()->setSprite(picture);
    // Without a border the picture is a single piece; a border of 1 cuts it into slices that have
    // to meet without a gap.
    for (const float border : {0.0f, 1.0f}) {
        picture->border = glm::vec4(border);
        // The border is written into the sprite behind the image's back, so the image has to be
        // told.
        plate->component<Image>()->fieldsWritten();
        EXPECT_GT(between(), 100);
        const Pixels pixels = Renderer::readScreen();
        double area = 0;
        // Each pixel adds the share of it that is covered, so the sum is the area of the picture
        // whatever its angle. A gap between slices or an edge that reaches too far would move it
        // away from 3600.
        for (std::size_t i = 0; i < pixels.bytes.size(); i += 4)
            area += pixels.bytes[i] / 255.0;
        EXPECT_NEAR(area, 60 * 60, 5);
    }
}

TEST_F(DrawTest, WhatLiesBehindAnOpaquePageIsNotDrawn) {
    box(canvas, white, {10, 10})->component<Image>()->setSprite(sprite({"g"}));
    const Ref<SceneObject> page = box(canvas, red, {100, 100});
    page->component<Image>()->setOpaque(true);
    box(canvas, blue, {10, 10}, {30, 0});
    // The comma makes look() draw the scene first and drops its letters; the number is asked for
    // afterwards and so belongs to that drawing.
    const auto bytes = [&] { return look({{50, 50}, {80, 50}}), Renderer::pictureBytes(); };
    // The only picture lies wholly behind the red page, so it takes no bytes. The blue box was
    // added after the page and stays visible.
    EXPECT_EQ(bytes(), 0);
    EXPECT_EQ(look({{50, 50}, {80, 50}}), "rb");

    page->transform().setAnchoredPosition({60, 0}); // it slides away
    EXPECT_EQ(look({{50, 50}, {80, 50}}), "gb");
    page->transform().setAnchoredPosition({0, 0});
    // A page that lets something through hides nothing any more, even if it is still marked as
    // opaque.
    page->component<Image>()->setAlpha(0.5f);
    EXPECT_GT(bytes(), 0);
}

TEST_F(DrawTest, PagesThatWereDrawnLongestAgoLeaveTheCard) {
    // The loaders count through references into this list, so it has its full length from the
    // start and must not grow.
    std::vector<int> reads(12);
    const Pixels rows{2048, 4, 4, std::vector<std::uint8_t>(2048 * 4 * 4, 255)};
    for (int &count : reads)
        sprites.push_back(Sprite::make(Texture::makeLater(2048, 2048, [&](const Texture::Take &take) {
            ++count;
            take(rows);
        })));
    box(canvas, white, {10, 10})->component<Image>()->setSprite(sprites[0]);
    const Ref<Image> changing = box(canvas, white, {10, 10})->component<Image>();
    // Each page takes 2048 * 2048 * 4 bytes, 16 MiB, and twelve of them are more than stay on the
    // card. Page 0 is drawn every time and so is never the oldest. Page 10 is still there when it
    // returns, but page 1 has gone and is read a second time.
    for (const std::size_t page : {1, 2, 3, 4, 5, 6, 7, 8, 9, 10, 11, 10, 1}) {
        changing->setSprite(sprites[page]);
        Renderer::readScreen();
    }
    EXPECT_EQ(reads, (std::vector{1, 2, 1, 1, 1, 1, 1, 1, 1, 1, 1, 1}));
}

TEST_F(DrawTest, ManyTexturesLoseNothing) {
    for (int i = 0; i < 20; ++i) {
        // Box i has its middle at 2 + 5 * i, so the points below meet the boxes 0, 1, 8, 9, 18 and
        // 19. Even ones are green, odd ones red.
        const Ref<Image> image = box(canvas, white, {4, 4}, {-48 + i * 5, 0})->component<Image>();
        image->setSprite(sprite({i % 2 ? "r" : "g"}));
    }
    EXPECT_EQ(look({{2, 50}, {7, 50}, {42, 50}, {47, 50}, {92, 50}, {97, 50}}), "grgrgr");
    // Each box has a texture of its own, so a single call has to serve several of them.
    EXPECT_EQ(Renderer::drawCalls(), 3);
}

TEST_F(DrawTest, AShippedTextureRepeatsBeyondItsEdges) {
    const Ref<RawImage> image = SceneObject::make("cloth", canvas)->add<RawImage>();
    image->object().transform().makeRect();
    image->setTexture(Resources::load<Texture>("tablecloth"));
    // Starts half a picture to the left and shows two pictures each way, so the pattern comes back
    // every 50 pixels. The loop checks this with the same points in both halves.
    image->setWindow({-0.5f, 0, 2, 2});
    frame();
    for (const int x : {0, 50}) {
        EXPECT_EQ(colourAt({x + 37, x + 37}), glm::ivec3(0xD1, 0x49, 0x5B));
        EXPECT_EQ(colourAt({x + 12, x + 12}), glm::ivec3(0xFF, 0xF8, 0xEA));
    }
    EXPECT_FALSE(Resources::load<Texture>("icons/coin")); // shares its page
}

} // namespace
