// How long a long list takes to be laid out: a thousand cells, each a row of two texts.
#include "engine/layout/Layout.h"
#include "benchmarks/Figure.h"
#include "engine/draw/Canvas.h"
#include "engine/layout/ContentFitter.h"
#include "engine/layout/HorizontalGroup.h"
#include "engine/layout/LayoutElement.h"
#include "engine/layout/VerticalGroup.h"
#include "engine/object/Scene.h"

namespace {

using namespace engine;

// A canvas with one column of a thousand cells. The benchmarks reach into content to change it and
// then call Layout::settle, which is the work they measure.
class List {
public:
    List() {
        canvas = SceneObject::make("canvas");
        canvas->add<Canvas>();
        content = box("content", canvas);
        // The anchors span the width of the canvas, so the content's width follows from the size
        // delta, while its height is left to the fitter.
        content->transform().setAnchors({0, 1}, {1, 1});
        content->add<ContentFitter>()->setFitsHeight(true);
        const auto column = content->add<VerticalGroup>();
        column->setControls(true, true);
        column->setExpands(true, false);
        for (int i = 0; i < 1000; ++i)
            addCell();
    }
    // Destroying the canvas takes the content and its cells along, and destructions follows at
    // once so that they don't pile up over the iterations.
    ~List() {
        canvas->destroy();
        Scene::destructions();
    }

    Ref<SceneObject> canvas;
    Ref<SceneObject> content;

private:
    static Ref<SceneObject> box(const char *name, const Ref<SceneObject> &parent) {
        const auto object = SceneObject::make(name, parent);
        object->transform().makeRect();
        return object;
    }

    void addCell() {
        const auto cell = box("cell", content);
        const auto row = cell->add<HorizontalGroup>();
        row->setControls(true, true);
        row->setSpacing(10);
        // Elements of a fixed preferred size stand for the texts, so no text is measured here.
        // With the spacing, a row prefers a width of 200 + 10 + 200 = 410.
        for (const char *name : {"label", "count"}) {
            const auto element = box(name, cell)->add<LayoutElement>();
            element->setPreferredWidth(200);
            element->setPreferredHeight(40);
            element->setFlexibleWidth(1);
        }
    }
};

void firstLayoutOfAList(benchmark::State &state) {
    for (auto _ : state) {
        state.PauseTiming();
        auto list = std::make_unique<List>();
        state.ResumeTiming();
        Layout::settle();
        state.PauseTiming();
        // The list has to go while the clock is paused; left to the end of the scope, its
        // destructor would be timed.
        list.reset();
        state.ResumeTiming();
    }
}
FIGURE(firstLayoutOfAList, 3);

void newWidthOfAList(benchmark::State &state) {
    List list;
    float margin = 0;
    for (auto _ : state) {
        // The margin goes 10, 0, 10 and so on, so each iteration brings a width that differs from
        // the last and the layout has real work to do.
        margin = 10 - margin;
        list.content->transform().setSizeDelta({-margin, list.content->transform().sizeDelta().y});
        Layout::settle();
    }
}
FIGURE(newWidthOfAList, 3);

void newTextInAList(benchmark::State &state) {
    List list;
    // The "count" element of a cell in the middle of the list.
    const auto text = list.content->child(500)->child(1)->component<LayoutElement>();
    for (auto _ : state) {
        // Alternates between 150 and 200, so the value changes each time.
        text->setPreferredWidth(350 - text->preferredWidth());
        Layout::settle();
    }
}
FIGURE(newTextInAList, 0.1);

// Each is looked at on its way.
void fillAListCellByCell(benchmark::State &state) {
    for (auto _ : state) {
        state.PauseTiming();
        auto list = std::make_unique<List>();
        // The cells are noted before they are detached, as the content no longer lists them
        // afterwards.
        const std::vector<SceneObject *> cells = list->content->rawChildren();
        list->content->detachChildren();
        // Settles the emptied list first, so that the timed part covers only the cells coming
        // back.
        Layout::settle();
        state.ResumeTiming();
        for (SceneObject *cell : cells)
            cell->setParent(list->content);
        Layout::settle();
        state.PauseTiming();
        list.reset();
        state.ResumeTiming();
    }
}
FIGURE(fillAListCellByCell, 3);

// The object hangs directly under the canvas, outside the column. Its size flips between 100 and
// 0, so each call is a real change, and as nothing settles, only the setter is timed.
void sizeOutsideAnyLayout(benchmark::State &state) {
    List list;
    const auto lone = SceneObject::make("lone", list.canvas);
    lone->transform().makeRect();
    float size = 0;
    for (auto _ : state)
        for (int i = 0; i < 1000; ++i)
            lone->transform().setSizeDelta(glm::vec2(size = 100 - size));
}
FIGURE(sizeOutsideAnyLayout, 0.1);

} // namespace
