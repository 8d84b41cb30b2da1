#include "benchmarks/Figure.h"
#include "benchmarks/Measure.h"
#include "data/tables/TypeSelect.h"
#include "events/puzzles/ModalPuzzle.h"
#include "events/puzzles/ModalPuzzleBook.h"
#include "tools/stage/Stage.h"
#include "ui/modals/ModalStack.h"

#include <algorithm>

// Milliseconds of the longest frame of a second and a half in the lobby of a player with 17 pieces. `act` gets the
// number of each frame.
static void measureInLobby(benchmark::State &state, const std::function<void(int frame)> &act) {
    std::vector<double> longest;
    for (auto _ : state) {
        stage::Stage stage;
        stage.perform("options --template contexts/contextMain --player puzzler --time 2027-03-01T12:00");
        stage.perform("wait 5");
        // The shipped book has no pages to turn to.
        TypeSelect::append("collection_groups",
                           {{"3", engine::ValueMap{{"id", 3}, {"active", 1}, {"name", "More"}, {"payout", "[]"}}}});
        double seconds = 0;
        for (int frame = 0; frame < 90; ++frame)
            seconds = std::max(seconds, secondsOf([&] {
                                   act(frame);
                                   stage.driver().step(Driver::frameLength);
                               }));
        longest.push_back(1000 * seconds);
    }
    std::ranges::sort(longest);
    state.counters["figure"] = longest[longest.size() / 2];
}

static void puzzleOpens(benchmark::State &state) {
    measureInLobby(state, [](int frame) {
        if (frame == 0)
            ModalStack::Current()->push(ModalPuzzle::Make(), true);
    });
}
FIGURE(puzzleOpens, 8);

// For the first time; then it is paged forward and back.
static void puzzleBookOpensAndPages(benchmark::State &state) {
    engine::Ref<ModalPuzzleBook> book;
    measureInLobby(state, [&](int frame) {
        if (frame == 0)
            book = ModalPuzzleBook::Make();
        else if (frame % 30 == 0)
            book->tapPage(frame == 30 ? 1 : -1);
    });
}
FIGURE(puzzleBookOpensAndPages, 8);
