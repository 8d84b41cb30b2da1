#include "benchmarks/LobbyFrames.h"
#include "events/panels/EventPanel.h"
#include "events/panels/ModalEvents.h"

// The dialog opens, and all its pages are turned.
static void openAndPage(benchmark::State &state, const std::string &time) {
    LobbyFrames::measureLongest(state, "--player regular --time " + time, [](LobbyFrames &lobby) {
        engine::Ref<ModalEvents> dialog;
        lobby.run([&] { dialog = ModalEvents::Make(0); });
        for (std::size_t pages = dialog->object().componentsBelow<EventPanel>(true).size(); pages > 0; --pages)
            lobby.run([&] { dialog->tapRight(); });
    });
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
