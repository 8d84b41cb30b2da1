#include "benchmarks/Figure.h"
#include "engine/base/Static.h"
#include "engine/object/Loop.h"
#include "engine/object/Scene.h"
#include "engine/object/Template.h"
#include "ui/binding/TieInDispatcher.h"

using namespace engine;

static constexpr const char *sheetXml = R"(<use template="modal/window" title="@TODAYS_RANKS" sheet="1700 1000">
    <Canvas/>
    <object name="cells" at="fill"><GridGroup cellSize="540 90"/></object>
</use>)";

static constexpr const char *cellXml = R"(<object name="cell">
    <Image sprite="ui/panelParchmentInset"/><TieInDispatcher/>
    <object name="icon" at="left" size="72 72"><Image/><TieInReceiver _applyTo="ImageSource"/></object>
    <object name="name" at="left" x="80" size="240 60"><Text style="name"/><TieInReceiver/></object>
    <object name="score" at="right" size="200 60"><Text style="number" text="@POINTS"/><TieInReceiver/></object>
    <object name="isMe" at="fill"><Image sprite="ui/frameSelected"/><TieInReceiver _applyTo="Enabled"/></object>
</object>)";

// A window with 30 cells of four receivers each, from nothing until its first frame is drawn.
static void dialogOfBoundCells(benchmark::State &state) {
    const Ref<Template> sheet = Template::parse(sheetXml, "sheet"), cell = Template::parse(cellXml, "cell");
    for (auto _ : state) {
        const Ref<SceneObject> dialog = sheet->make();
        for (int i = 0; i < 30; ++i)
            cell->make(dialog->child("sheet/cells"))
                ->component<TieInDispatcher>()
                ->dispatch(ValueMap{{"icon", "icons/trophy"},
                                    {"name", "Rider " + std::to_string(i)},
                                    {"score", 9000 - 137 * i},
                                    {"isMe", i == 7}});
        Loop::frame(1.0 / 60);
        state.PauseTiming();
        dialog->destroy();
        Loop::frame(1.0 / 60);
        state.ResumeTiming();
    }
    Scene::clear();
    delete sheet.get();
    delete cell.get();
    StaticState::resetAll();
}
FIGURE(dialogOfBoundCells, 4);
