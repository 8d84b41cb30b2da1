/*
 * Draws a canvas of six overlapping boxes through ProcessorScreen, which is given the last list of
 * drawings along with the new one, and compares the window with what the renderer draws from
 * scratch. One test measures only the area that ChangedParts finds between two lists. The last two
 * replace the clock, so that drawing seems to take a chosen time, and watch when the picture turns
 * coarse and sharp again. All of them share the pair of lists, which change places after each
 * frame.
 */
#include "engine/draw/rendering/ProcessorScreen.h"

#include "engine/device/Screen.h"
#include "engine/device/Window.h"
#include "engine/draw/Canvas.h"
#include "engine/draw/Image.h"
#include "engine/draw/rendering/ChangedParts.h"
#include "engine/draw/rendering/GraphicsCard.h"
#include "engine/draw/rendering/Renderer.h"
#include "tests/support/EngineTest.h"

#include <GLES3/gl3.h>

using namespace engine;

namespace {

// Small enough for the window that nobody sees.
constexpr glm::ivec2 screenSize{16, 16};

class ProcessorScreenTest : public EngineTest {
protected:
    ProcessorScreenTest() {
        Screen::setSize(screenSize);
        const Ref<SceneObject> canvas = SceneObject::make("canvas");
        canvas->add<Canvas>()->setReferenceResolution(screenSize);
        for (int i = 0; i < 6; ++i) {
            const Ref<SceneObject> box = boxes.emplace_back(SceneObject::make("box", canvas));
            box->transform().makeRect();
            box->transform().setSizeDelta({3, 3});
            // The boxes let 20 percent through, so a part that is painted twice or in the wrong
            // order gets another colour and isWhole() notices.
            box->add<Image>()->setColour(Colour::rgb(0xFF8040 >> i).withAlpha(0.8f));
            place(i, {i * 3 - 8, i});
        }
        Window::makeContext();
    }

    void place(int box, glm::vec2 position) { boxes[std::size_t(box)]->transform().setAnchoredPosition(position); }

    bool show() {
        list.fill();
        // The first frame has nothing to compare with, and a null list says so. The result tells
        // whether anything was drawn.
        const bool drawn = screen.show(GraphicsCard::get(), list, isFirst ? nullptr : &shown, screenSize);
        isFirst = false;
        // What was just shown becomes the past of the next frame; the older list is filled anew
        // then.
        std::swap(list, shown);
        return drawn;
    }
    static bool isWhole() {
        const std::size_t row = std::size_t(screenSize.x) * 4;
        std::vector<std::uint8_t> window(row * std::size_t(screenSize.y)), upright;
        glReadPixels(0, 0, screenSize.x, screenSize.y, GL_RGBA, GL_UNSIGNED_BYTE, window.data());
        // OpenGL hands out the lowest row first and the renderer the highest, so the rows are
        // copied from the last to the first.
        for (std::size_t line = window.size(); line > 0; line -= row)
            upright.insert(upright.end(), &window[line - row], &window[line - row] + row);
        return upright == Renderer::readScreen().bytes;
    }

    std::vector<Ref<SceneObject>> boxes;
    ProcessorScreen screen;
    DrawList list, shown;
    bool isFirst = true;
};

TEST_F(ProcessorScreenTest, WhatChangesIsDrawnAnew) {
    EXPECT_TRUE(show());
    EXPECT_TRUE(isWhole());
    EXPECT_FALSE(show());
    for (int step = 0; step < 40; ++step) {
        // The remainders send the boxes to places from -9 to 9 across and -8 to 8 upwards, so some
        // of them hang over the edge of the screen.
        place(step % 6, {step * 7 % 19 - 9, step * 5 % 17 - 8});
        if (step % 3 == 0)
            place((step + 1) % 6, {step * 3 % 19 - 9, 5.5f});
        if (step % 10 == 0)
            boxes[0]->toFront();
        boxes[std::size_t(step * 5 % 6)]->setActive(step % 3 > 0);
        EXPECT_TRUE(show());
        EXPECT_TRUE(isWhole()) << step;
    }
}

TEST_F(ProcessorScreenTest, SparksThatComeAndGoChangeLittle) {
    // The canvas still counts 16 units, so each is now 100 pixels wide and a box of 3 x 3 units
    // covers 300 x 300 pixels.
    Screen::setSize({1600, 1600});
    constexpr float spark = 300 * 300;
    const auto change = [&] {
        list.fill();
        const float area = ChangedParts(&shown, list, Screen::size()).area();
        std::swap(list, shown);
        return area / spark;
    };
    // Only fills the list that the next call compares with; its result means nothing.
    change();
    EXPECT_EQ(change(), 0);
    boxes[1]->setActive(false);
    EXPECT_NEAR(change(), 1, 0.1f);
    boxes[1]->setActive(true);
    boxes[4]->setActive(false);
    // One box comes back and another goes, and each counts by itself. A single rectangle around
    // both would be 12 x 6 units, the area of eight boxes.
    EXPECT_NEAR(change(), 2, 0.1f);
}

TEST_F(ProcessorScreenTest, SlowMovementsAreCoarseUntilTheyRest) {
    struct : Clock {
        double now = 0;
        // Each look at the clock costs a tenth of a second, so every picture seems slow to draw.
        double seconds() override { return now += 0.1; }
        double utc() override { return 0; }
    } slow;
    Time::setClock(&slow);
    const auto moveAll = [&](float way) {
        for (int i = 0; i < 6; ++i)
            place(i, {i * 3 - 8, way + float(i)});
        show();
    };
    moveAll(0);
    moveAll(1);
    EXPECT_TRUE(isWhole()) << "a single change may take its time";
    moveAll(2);
    // The second change in a row shows that this is a movement, and the picture is drawn coarsely
    // to keep up.
    EXPECT_FALSE(isWhole());
    int frames = 0;
    // Nothing moves any more, so frames pass without drawing until the sharp picture follows. The
    // limit keeps the test from hanging if it never does.
    while (!show() && ++frames < 100)
        ;
    EXPECT_TRUE(isWhole());
    EXPECT_FALSE(show());
    // The slow clock lives in this test, so the usual one has to be back before it ends.
    Time::setClock(&clock);
}

// As the lobby moves: all the time, now more of it and now less.
TEST_F(ProcessorScreenTest, AMovementIsSharpIfThereIsTimeForItAndNeverFlickers) {
    struct Processor : Clock {
        double picture = 0, now = 0; // seconds, the first for a sharp one
        static bool isCoarse() {
            GLint width = 0;
            // Asks for the renderbuffer that is bound after show(); one narrower than the screen
            // means a coarse picture.
            glGetRenderbufferParameteriv(GL_RENDERBUFFER, GL_RENDERBUFFER_WIDTH, &width);
            return width < screenSize.x;
        }
        // Time goes on by the price of a picture, and a coarse one costs 28 percent of a sharp
        // one: 16.8 milliseconds instead of 60.
        double seconds() override { return now += isCoarse() ? picture * 0.28 : picture; }
        double utc() override { return 0; }
    } processor;
    Time::setClock(&processor);
    // Twice as large as the screen, the box still covers all of it when it moves by one unit, so
    // each frame changes every pixel.
    boxes[0]->transform().setSizeDelta(screenSize * 2);
    const auto changesWhile = [&](double milliseconds, double more, int frames) {
        int changes = 0;
        for (int i = 0; i < frames; ++i) {
            const bool wasCoarse = Processor::isCoarse();
            // One wave lasts about 105 frames, so 250 frames see the load rise and fall more than
            // twice.
            processor.picture = milliseconds / 1000 * (1 + more * std::sin(i * 0.06));
            place(0, {i % 2, 0});
            show();
            changes += Processor::isCoarse() != wasCoarse;
        }
        return changes;
    };
    for (const double milliseconds : {10, 18}) {
        // A heavy load first, so that each round starts from a coarse picture.
        changesWhile(60, 0, 30);
        EXPECT_TRUE(Processor::isCoarse());
        changesWhile(milliseconds, 0.05, 250);
        EXPECT_FALSE(Processor::isCoarse()) << milliseconds;
    }
    for (const double milliseconds : {22, 28}) {
        changesWhile(60, 0, 30);
        // The load swings between 15.4 and 28.6 milliseconds, or 19.6 and 36.4. The picture may
        // settle on one kind, but must not switch with every wave.
        EXPECT_LE(changesWhile(milliseconds, 0.3, 250), 1) << milliseconds;
    }
    Time::setClock(&clock);
}

} // namespace
