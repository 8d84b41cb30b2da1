// Lists as screens make them: the kit's window, list and rows, with five receivers to a row.
#include "benchmarks/Allocations.h"
#include "benchmarks/Figure.h"
#include "benchmarks/Measure.h"
#include "engine/base/Static.h"
#include "engine/device/Screen.h"
#include "engine/input/Input.h"
#include "engine/object/Loop.h"
#include "engine/object/Scene.h"
#include "engine/ui/ScrollView.h"
#include "ui/canvas/CanvasManager.h"
#include "ui/lists/LazyFiller.h"

namespace {

using namespace engine;

constexpr const char *dialogXml = R"(<use template="modal/windowLarge" title="@TODAYS_RANKS">
    <MonoModal/>
    <use template="ui/list" at="fill"/>
</use>)";
constexpr const char *cellXml = R"(<use template="dev/lists/rider"><MonoChicklet/></use>)";

class Dialog {
public:
    ~Dialog() {
        Scene::clear();
        delete _dialog.get();
        delete _cell.get();
        StaticState::resetAll();
    }

    MonoTray &open() {
        _shown = _dialog->make(CanvasManager::GetLayer(CanvasManager::Layer::Modal));
        MonoTray &tray = *_shown->componentBelow<MonoTray>();
        tray.ChickletTemplateDefault = _cell;
        return tray;
    }
    void close() {
        _shown->destroy();
        frames(30);
    }
    static void frames(int count) {
        for (; count > 0; --count)
            Loop::frame(1.0 / 60);
    }

private:
    Ref<Template> _dialog = Template::parse(dialogXml, "dialog");
    Ref<Template> _cell = Template::parse(cellXml, "cell");
    Ref<SceneObject> _shown;
};

MonoTray::DataSources riders(int count) {
    MonoTray::DataSources made;
    for (int place = 1; place <= count; ++place)
        made.push_back(ValueMap{{"place", place},
                                {"name", "Whistling Clementine " + std::to_string(place)},
                                {"back", "cards/backRope"},
                                {"score", 137 * (count - place)},
                                {"isMe", place == 3}});
    return made;
}

// From nothing until its first frame is drawn.
void dialogWithAListOf30(benchmark::State &state) {
    Dialog dialog;
    const MonoTray::DataSources rows = riders(30);
    for (auto _ : state) {
        dialog.open().fillWith(rows);
        Dialog::frames(1);
        state.PauseTiming();
        dialog.close();
        state.ResumeTiming();
    }
}
FIGURE(dialogWithAListOf30, 4);

// The times of all frames while a finger pulls a lazy list of 1,000 rows to its end, 60 pixels a frame.
std::vector<double> scrollThrough(Dialog &dialog) {
    constexpr int rowCount = 1000;
    MonoTray &tray = dialog.open();
    MonoTray::LazyFiller(&tray).fillWith(riders(rowCount)).fill();
    const auto view = tray.object().component<ScrollView>();
    std::vector<double> times;
    const auto timedFrame = [&] { times.push_back(secondsOf([] { Dialog::frames(1); }) * 1000); };
    while (times.size() < 30)
        timedFrame();
    while (view->position().y > 0 || tray.chicklets()->childCount() != rowCount) {
        glm::vec2 finger = glm::vec2(Screen::size()) * glm::vec2(0.5f, 0.35f);
        Input::pointerPressed(0, finger);
        timedFrame();
        for (int step = 0; step < 6; ++step) {
            Input::pointerMoved(0, finger += glm::vec2(0, 60));
            timedFrame();
        }
        Input::pointerReleased(0, finger);
        timedFrame();
    }
    dialog.close();
    return times;
}

void longestFrameOfALazyList(benchmark::State &state) {
    Dialog dialog;
    for (auto _ : state) {
        const std::vector<double> best = bestOfEachFrame(5, [&] { return scrollThrough(dialog); });
        state.counters["figure"] = std::ranges::max(best);
        state.counters["lastFrame"] = best.back();
    }
}
FIGURE(longestFrameOfALazyList, 4);

// In a second in which nobody touches it.
void listAtRestAllocations(benchmark::State &state) {
    Dialog dialog;
    MonoTray::LazyFiller(&dialog.open()).fillWith(riders(100)).fill();
    Dialog::frames(120);
    std::uint64_t most = 0;
    for (auto _ : state) {
        const std::uint64_t before = allocations();
        Dialog::frames(60);
        most = std::max(most, allocations() - before);
    }
    state.counters["figure"] = double(most);
}
FIGURE(listAtRestAllocations, 0);

} // namespace
