#include "benchmarks/Figure.h"
#include "benchmarks/Measure.h"
#include "data/tables/TypeSelect.h"
#include "events/puzzles/ModalPuzzleBook.h"
#include "tools/stage/Stage.h"

#include <algorithm>

// Milliseconds of the longest frame while the book is opened for the first time, and paged forward and back.
static void puzzleBookOpensAndPages(benchmark::State &state) {
    std::vector<double> longest;
    for (auto _ : state) {
        stage::Stage stage;
        stage.perform("options --template contexts/contextMain --player puzzler --time 2027-03-01T12:00");
        stage.perform("wait 5");
        TypeSelect::append("collection_groups",
                           {{"3", engine::ValueMap{{"id", 3}, {"active", 1}, {"name", "More"}, {"payout", "[]"}}}});
        engine::Ref<ModalPuzzleBook> book;
        double seconds = 0;
        for (int frame = 0; frame < 90; ++frame)
            seconds = std::max(seconds, secondsOf([&] {
                                   if (frame == 0)
                                       book = ModalPuzzleBook::Make();
                                   else if (frame % 30 == 0)
                                       book->tapPage(frame == 30 ? 1 : -1);
                                   stage.driver().step(Driver::frameLength);
                               }));
        longest.push_back(1000 * seconds);
    }
    std::ranges::sort(longest);
    state.counters["figure"] = longest[longest.size() / 2];
}
FIGURE(puzzleBookOpensAndPages, 8);
