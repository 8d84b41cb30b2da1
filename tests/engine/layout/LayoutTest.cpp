/*
 * Checks where groups, grids and fitters put children, by building small trees below a canvas and
 * comparing places() with text. Boxes bring a plain size, while Words ask for a width and for a
 * height that depends on the width they get. Many expectations read rectangles with no frame in
 * between, so reading has to bring a pending layout up to date; others run frame() first, to see
 * that nothing moves or is measured without need.
 */
#include "engine/layout/Layout.h"
#include "engine/device/Screen.h"
#include "engine/draw/Canvas.h"
#include "engine/layout/ContentFitter.h"
#include "engine/layout/GridGroup.h"
#include "engine/layout/HorizontalGroup.h"
#include "engine/layout/LayoutElement.h"
#include "engine/layout/VerticalGroup.h"
#include "engine/object/Register.h"
#include "tests/support/EngineTest.h"

using namespace engine;

namespace {

// Like a text: letters of 10 by 10 that need more lines when the width is short.
class Words : public Component, public ILayoutElement {
    REGISTERED;

public:
    float preferredWidth() const override { return float(letters) * 10; }
    // Breaks into full lines: 30 letters need 300, which at a width of 180 makes 1.67, so 2 lines
    // and a height of 20. The lower bound of 10 puts at least one letter on a line and keeps a
    // width of 0 from dividing by zero.
    float preferredHeight(float width) const override {
        ++measured;
        return std::ceil(float(letters) * 10 / std::max(width, 10.0f)) * 10;
    }
    // Reports a change even when the count is the same. Setting letters directly would leave the
    // layout with the old wish.
    void write(int count) {
        letters = count;
        object().layoutChanged();
    }

    int letters = 0;
    // Counts for all Words together, so a test has to reset it before it measures.
    static inline int measured = 0;
};
REGISTER(Words, Component) {
    field("letters", &Words::letters);
}

class LayoutTest : public EngineTest {
protected:
    LayoutTest() {
        top = SceneObject::make("canvas");
        top->add<Canvas>();
    }

    Ref<SceneObject> box(const Ref<SceneObject> &parent, glm::vec2 size) {
        const auto object = SceneObject::make("box", parent);
        object->transform().makeRect();
        object->transform().setSizeDelta(size);
        return object;
    }
    Ref<SceneObject> words(const Ref<SceneObject> &parent, int letters) {
        // The size of 1 by 1 fits no expectation, so a size that is right must have come from the
        // layout.
        const auto object = box(parent, {1, 1});
        object->add<Words>()->write(letters);
        return object;
    }
    template <class Group> Ref<Group> group(const Ref<SceneObject> &object, bool controls, bool expands = false) {
        const auto group = object->add<Group>();
        group->setControls(controls, controls);
        group->setExpands(expands, expands);
        return group;
    }

    // The children's rectangles from the parent's upper left corner, y down: "x y width height, …".
    static std::string places(const Ref<SceneObject> &parent) {
        std::string text;
        const Rect room = parent->transform().rect();
        for (std::size_t i = 0; i < parent->childCount(); ++i) {
            const Transform &child = parent->child(i)->transform();
            const Rect area = child.rect();
            const glm::vec2 place = glm::vec2(child.localPosition());
            // Rectangles are relative to their own pivot and y points up, so x counts from the
            // room's left edge and y from its top down to the child's top. With centred pivots, a
            // child of 100 by 50 in the corner of 330 by 300 gives -115 - 50 + 165 = 0 and 150 -
            // 125 - 25 = 0.
            const float numbers[] = {place.x + area.x - room.x, room.top() - place.y - area.top(), area.width,
                                     area.height};
            text += text.empty() ? "" : ", ";
            for (int n = 0; n < 4; ++n)
                text += (n ? " " : "") + std::to_string(std::lround(numbers[n]));
        }
        return text;
    }

    Ref<SceneObject> top;
};

} // namespace

// Padding is left, right, top, bottom, so a row of 640 by 200 has 610 by 130 inside. The children
// and their space take 310, and the 300 left widen two slots equally, to 250 and 350. If the group
// only expands, the first child keeps its size in the middle of its slot, at 10 + 75 = 85; if it
// controls sizes too, the child fills the slot.
TEST_F(LayoutTest, ARowSharesItsRoom) {
    struct Case {
        const char *what;
        float width;
        bool controls, expands;
        Alignment align;
        const char *places;
    };
    // Two children: 100 wide with a minimum of 50, and 200 wide without one; 20 high. Padding 10 20 30 40, spacing 10.
    const Case cases[] = {
        {"own sizes, upper left", 640, false, false, Alignment::TopLeft, "10 30 100 20, 120 30 200 20"},
        {"own sizes, lower right", 640, false, false, Alignment::BottomRight, "310 140 100 20, 420 140 200 20"},
        {"own sizes, spread", 640, false, true, Alignment::Centre, "85 85 100 20, 345 85 200 20"},
        {"as wished", 640, true, false, Alignment::Centre, "160 85 100 20, 270 85 200 20"},
        {"all expand", 640, true, true, Alignment::TopLeft, "10 30 250 130, 270 30 350 130"},
        {"halfway to the minimum", 215, true, false, Alignment::TopLeft, "10 30 75 20, 95 30 100 20"},
        {"less than the minimum", 20, true, false, Alignment::TopLeft, "10 30 50 20, 70 30 0 20"},
    };
    for (const Case &given : cases) {
        SCOPED_TRACE(given.what);
        const auto row = box(top, {given.width, 200});
        const auto settings = group<HorizontalGroup>(row, given.controls, given.expands);
        settings->setPadding({10, 20, 30, 40});
        settings->setSpacing(10);
        settings->setAlignment(given.align);
        for (const glm::vec2 size : {glm::vec2(100, 20), glm::vec2(200, 20)}) {
            const auto element = box(row, size)->add<LayoutElement>();
            element->setPreferredWidth(size.x);
            element->setPreferredHeight(size.y);
            // A negative value stands for no wish, so this child can shrink to 0.
            element->setMinimumWidth(size.x == 100 ? 50 : -1);
        }
        // At 215 there are 215 - 30 - 10 = 175 for both children. Minimums make 50 and wishes 300,
        // and (175 - 50) / (300 - 50) = 0.5, so the first gets 50 + 25 = 75 and the second 100. At
        // 20 nothing is left to share, and they stay at 50 and 0, even past the row's edge.
        EXPECT_EQ(places(row), given.places);
        row->destroy();
    }
}

// Flexible takes as many columns as fit: three cells and two spaces need 320 of 330, so the fourth
// cell starts a row. With fixed rows the columns follow: 3 children in 2 rows need 2. Alignment
// moves the block that is filled, so two cells, 210 wide, start at 330 - 210 = 120 on the right.
TEST_F(LayoutTest, AGridBreaksIntoRows) {
    struct Case {
        GridGroup::Constraint constraint;
        // A count of 0 columns works like 1.
        int count, children;
        Alignment align;
        const char *places;
        // Centres a last row that isn't full within the block: one cell of 100 in 210 starts at
        // 55. A full row doesn't move.
        bool centreLastRow = false;
    };
    using enum GridGroup::Constraint;
    // Cells of 100 by 50 with spaces of 10 and 20 in a room of 330 by 300.
    const Case cases[] = {
        {Flexible, 0, 4, Alignment::TopLeft, "0 0 100 50, 110 0 100 50, 220 0 100 50, 0 70 100 50"},
        {Flexible, 0, 2, Alignment::TopRight, "120 0 100 50, 230 0 100 50"},
        {FixedColumns, 2, 3, Alignment::Centre, "60 90 100 50, 170 90 100 50, 60 160 100 50"},
        {FixedRows, 2, 3, Alignment::BottomLeft, "0 180 100 50, 110 180 100 50, 0 250 100 50"},
        {FixedColumns, 2, 3, Alignment::TopLeft, "0 0 100 50, 110 0 100 50, 55 70 100 50", true},
        {Flexible, 0, 2, Alignment::TopRight, "120 0 100 50, 230 0 100 50", true},
        {FixedColumns, 0, 1, Alignment::TopLeft, "0 0 100 50"},
        {Flexible, 0, 0, Alignment::Centre, ""},
    };
    for (const Case &given : cases) {
        const auto object = box(top, {330, 300});
        const auto grid = object->add<GridGroup>();
        grid->setCellSize({100, 50});
        grid->setSpacing({10, 20});
        grid->setConstraint(given.constraint);
        grid->setConstraintCount(given.count);
        grid->setAlignment(given.align);
        grid->setCentresLastRow(given.centreLastRow);
        // Their own size of 7 by 7 must not show in the result, as the grid gives each child its
        // cell.
        for (int i = 0; i < given.children; ++i)
            box(object, {7, 7});
        EXPECT_EQ(places(object), given.places);
        object->destroy();
    }
}

// The content of a scrolling list: as wide as the view, as high as its cells, whose texts break into lines.
TEST_F(LayoutTest, AListIsAsHighAsItsTextsNeed) {
    const auto view = box(top, {200, 300});
    const auto list = box(view, {0, 0});
    // Stretched across the view's top edge, so with a size of 0 the list is as wide as the view.
    // The pivot at the top makes it grow downwards.
    list->transform().setAnchors({0, 1}, {1, 1});
    list->transform().setPivot({0.5f, 1});
    list->add<ContentFitter>()->setFitsHeight(true);
    group<VerticalGroup>(list, true)->setSpacing(5);
    for (const int letters : {10, 30}) {
        const auto cell = box(list, {1, 1});
        group<HorizontalGroup>(cell, true)->setPadding({10, 10, 0, 0});
        words(cell, letters);
    }
    // Each cell loses 20 of its 200 to padding. The first text fits on one line, the second needs
    // 300 and breaks into two: 10 + 5 + 20 = 35.
    EXPECT_EQ(places(view), "0 0 200 35");
    EXPECT_EQ(places(list), "0 0 120 10, 0 15 200 20");

    // 500 in 180 makes three lines: 10 + 5 + 30 = 45.
    list->child(1)->child(0)->component<Words>()->write(50);
    EXPECT_EQ(places(view), "0 0 200 45");
    view->transform().setSizeDelta({120, 300}); // narrower
    // Only 100 is left for the texts now, so they take one line and five: 10 + 5 + 50 = 65.
    EXPECT_EQ(places(view), "0 0 120 65");
    EXPECT_EQ(places(list->child(1)), "10 0 100 50");
    // A hidden cell takes its space along, which leaves 50 and not 55.
    list->child(0)->setActive(false);
    EXPECT_EQ(places(view), "0 0 120 50");
    list->child(1)->destroy();
    EXPECT_EQ(places(view), "0 0 120 0");
}

TEST_F(LayoutTest, AGroupFollowsASizeThatComesFromFarAbove) {
    const auto panel = box(top, {400, 100});
    const auto middle = box(panel, {0, 0});
    const auto row = box(middle, {0, 0});
    // Both are stretched over their parent, so their own settings stay the same while the panel's
    // size passes through them down to the row.
    for (const auto &object : {middle, row})
        object->transform().setAnchors({0, 0}, {1, 1});
    group<HorizontalGroup>(row, true, true);
    box(row, {1, 1});
    EXPECT_EQ(places(row), "0 0 400 100");
    panel->transform().setSizeDelta({300, 50});
    EXPECT_EQ(places(row), "0 0 300 50");
    Screen::setSize({960, 540}); // the canvas keeps its size in units
    EXPECT_EQ(places(row), "0 0 300 50");
}

TEST_F(LayoutTest, CellsMoveFreelyUntilSomethingRelevantChanges) {
    const auto row = box(top, {300, 100});
    const auto settings = group<HorizontalGroup>(row, true);
    const auto first = words(row, 10);
    const auto second = words(row, 10);
    frame();
    const auto moveAway = [&] { second->transform().setAnchoredPosition({777, 0}); };
    // Runs a frame first, to give a layout that is due the chance to put the child back.
    const auto isAway = [&] {
        frame();
        return second->transform().anchoredPosition().x == 777;
    };
    const glm::vec2 place = second->transform().anchoredPosition();

    // Positions, turns and scales of children are no reason for a new layout, so a cell can be
    // dragged or animated inside its group.
    moveAway();
    second->transform().setAngle(45);
    second->transform().setScale(2);
    first->transform().setAnchoredPosition({5, 5});
    first->component<Words>()->write(10); // as wide as before
    EXPECT_TRUE(isAway());

    // Each of these must bring the second child back. They build on each other: the child that is
    // shown has been hidden by the entry before.
    const std::pair<const char *, std::function<void()>> changes[] = {
        {"a wish", [&] { first->component<Words>()->write(9); }},
        {"a size",
         [&] {
             first->transform().setSizeDelta({1, 1});
         }},
        {"the room",
         [&] {
             row->transform().setSizeDelta({301, 100});
         }},
        {"a setting", [&] { settings->setSpacing(3); }},
        {"a hidden child", [&] { first->setActive(false); }},
        {"a shown child", [&] { first->setActive(true); }},
        {"the order", [&] { first->toFront(); }},
        {"a new child", [&] { words(row, 1); }},
        {"a child that went and came",
         [&] {
             second->setParent(top);
             second->setParent(row);
         }},
        {"all were hidden",
         [&] {
             row->setActive(false);
             row->setActive(true);
         }},
        {"a component less", [&] { SceneObject::remove(first->component<Words>()); }},
    };
    for (const auto &[what, change] : changes) {
        moveAway();
        // Makes sure that nothing is left over from the change before, which would otherwise bring
        // the child back in place of the one under test.
        ASSERT_TRUE(isAway());
        change();
        EXPECT_FALSE(isAway()) << what;
    }
    // The layout has run many times by now, but sets only place and size and leaves turn and scale
    // alone.
    EXPECT_EQ(second->transform().angle(), 45);
    EXPECT_EQ(second->transform().localScale().x, 2);
    // The second child follows 100 of the first and is 100 by 10 itself, so its middle is 150 to
    // the right and 5 down.
    EXPECT_EQ(place, glm::vec2(150, -5));
}

TEST_F(LayoutTest, WhatIgnoresTheLayoutStaysWhereItIs) {
    const auto column = box(top, {100, 100});
    group<VerticalGroup>(column, true);
    const auto badge = words(column, 3);
    badge->add<LayoutElement>()->setIgnoresLayout(true);
    badge->transform().setSizeDelta({30, 30});
    words(column, 2);
    // The badge keeps its own size in the middle, (100 - 30) / 2 = 35, and the other child is
    // placed as if it were alone.
    EXPECT_EQ(places(column), "35 35 30 30, 0 0 20 10");
    badge->component<LayoutElement>()->setIgnoresLayout(false);
    // Back in the layout, the badge gets the 30 by 10 its three letters ask for and pushes the
    // other one down.
    EXPECT_EQ(places(column), "0 0 30 10, 0 10 20 10");
}

// A child that the group doesn't size, but whose content does.
TEST_F(LayoutTest, FittersAndGroupsAgree) {
    const auto row = box(top, {300, 100});
    group<HorizontalGroup>(row, false);
    const auto label = words(row, 5);
    const auto fitter = label->add<ContentFitter>();
    fitter->setFitsWidth(true);
    fitter->setFitsHeight(true);
    box(row, {40, 40});
    // The fitter sizes the label to its five letters and the group only places it, so the box
    // starts where the label ends.
    EXPECT_EQ(places(row), "0 0 50 10, 50 0 40 40");
    label->component<Words>()->write(8);
    EXPECT_EQ(places(row), "0 0 80 10, 80 0 40 40");
    row->component<HorizontalGroup>()->setControls(true, true);
    row->component<HorizontalGroup>()->setExpands(true, true);
    // The group now sizes the label in spite of its fitter. The label wishes for 80 and the plain
    // box for nothing, so the 220 left are halved: 80 + 110 and 110.
    EXPECT_EQ(places(row), "0 0 190 100, 190 0 110 100");
}

TEST_F(LayoutTest, OneGroupTakesOverFromAnother) {
    const auto object = box(top, {200, 100});
    const auto row = group<HorizontalGroup>(object, false);
    const auto gone = box(object, {30, 30});
    box(object, {40, 40});
    object->add<GridGroup>()->setAlignment(Alignment::TopRight);
    frame();
    // The child goes while both groups are on the object, and then the row goes too. The grid
    // alone must place the one that is left, in a cell of 100 at the right edge.
    gone->destroy();
    frame();
    SceneObject::remove(row);
    EXPECT_EQ(places(object), "100 0 100 100");
}

TEST_F(LayoutTest, TheSafeAreaIsThePaddingOfARow) {
    Screen::setSize({2400, 1080});
    const auto row = group<HorizontalGroup>(top, true);
    row->setAlignment(Alignment::Centre);
    row->setPadding({90, 0, 0, 40});
    const auto middle = box(top, {1, 1});
    const auto element = middle->add<LayoutElement>();
    // A share of the spare room is enough to fill it, without the group's own expanding: 2400 - 90
    // = 2310 wide and 1080 - 40 = 1040 high.
    element->setFlexibleWidth(1);
    element->setFlexibleHeight(1);
    EXPECT_EQ(places(top), "90 0 2310 1040");
    Screen::setSize({1440, 1080});
    EXPECT_EQ(places(top), "90 0 1350 1040");
}

TEST_F(LayoutTest, SettingsAreReadAsTexts) {
    const auto grid = box(top, {300, 300})->add<GridGroup>();
    for (const auto &[field, text] : {std::pair("padding", "1 2 3 4"),
                                      {"align", "bottomRight"},
                                      {"cellSize", "20 30"},
                                      {"constraint", "fixedRows"},
                                      {"constraintCount", "3"}}) {
        ASSERT_TRUE(grid->classInfo().field(field)) << field;
        EXPECT_TRUE(grid->classInfo().field(field)->set(*grid, Value(text), sceneContext())) << field;
    }
    // The inner parentheses keep the commas between the braces from splitting the macro's
    // arguments.
    EXPECT_EQ(grid->padding(), (Padding{1, 2, 3, 4}));
    EXPECT_EQ(grid->alignment(), Alignment::BottomRight);
    EXPECT_EQ(grid->constraint(), GridGroup::Constraint::FixedRows);
}

TEST_F(LayoutTest, NothingIsMeasuredTwiceWithoutNeed) {
    const auto column = box(top, {100, 1000});
    group<VerticalGroup>(column, true);
    for (int i = 0; i < 10; ++i) {
        const auto cell = box(column, {1, 1});
        group<HorizontalGroup>(cell, true);
        words(cell, 5);
    }
    frame();
    // The frame above has done the first layout, so from here on only needless measuring is
    // counted.
    Words::measured = 0;
    column->transform().rect();
    frame();
    EXPECT_EQ(Words::measured, 0);
    // One of ten texts changes. Up to two measurements are allowed for it, which leaves no room
    // for asking the other nine again.
    column->child(3)->child(0)->component<Words>()->write(6);
    frame();
    EXPECT_LE(Words::measured, 2);
}

TEST_F(LayoutTest, TheRebuiltNoticeComesWithFinalSizes) {
    const auto row = box(top, {300, 100});
    group<HorizontalGroup>(row, true);
    const auto text = words(row, 5);
    std::string told;
    // The function ends its own subscription, so it runs once, and the second frame below would
    // show if it ran again. It holds notice by reference, which works because it is first called
    // in a frame, after notice has its value.
    Subscription notice = Layout::onRebuilt().add(text.get(), [&] {
        told += places(row) + "; ";
        notice.end();
    });
    EXPECT_EQ(told, "");
    frame();
    frame();
    EXPECT_EQ(told, "0 0 50 10; ");
}
