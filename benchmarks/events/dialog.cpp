#include "benchmarks/Figure.h"
#include "benchmarks/Measure.h"
#include "events/panels/EventPanel.h"
#include "events/panels/ModalEvents.h"
#include "tools/stage/Stage.h"

#include <algorithm>

// Milliseconds of the longest frame while the events dialog is opened for the first time and all its pages are turned.
static void openAndPage(benchmark::State &state, const std::string &time) {
    std::vector<double> longest;
    for (auto _ : state) {
        stage::Stage stage;
        stage.perform("options --template contexts/contextMain --player regular --time " + time);
        stage.perform("wait 10");
        double seconds = 0;
        const auto measureASecondOf = [&](const std::function<void()> &action) {
            for (int frame = 0; frame < 60; ++frame)
                seconds = std::max(seconds, secondsOf([&] {
                                       if (frame == 0)
                                           action();
                                       stage.driver().step(Driver::frameLength);
                                   }));
        };
        engine::Ref<ModalEvents> dialog;
        measureASecondOf([&] { dialog = ModalEvents::Make(0); });
        for (std::size_t pages = dialog->object().componentsBelow<EventPanel>(true).size(); pages > 0; --pages)
            measureASecondOf([&] { dialog->tapRight(); });
        longest.push_back(1000 * seconds);
    }
    std::ranges::sort(longest);
    state.counters["figure"] = longest[longest.size() / 2];
}

// Between them, these two days have every kind of panel.
static void eventsOpenAndPage(benchmark::State &state) {
    openAndPage(state, "2027-03-03T15:00");
}
FIGURE(eventsOpenAndPage, 8);

static void eventsOpenAndPageAWeekLater(benchmark::State &state) {
    openAndPage(state, "2027-03-10T15:00");
}
FIGURE(eventsOpenAndPageAWeekLater, 8);
