#include "benchmarks/LobbyFrames.h"
#include "data/tables/TypeSelect.h"
#include "events/puzzles/ModalPuzzle.h"
#include "events/puzzles/ModalPuzzleBook.h"
#include "ui/modals/ModalStack.h"

// A player with 17 pieces.
static const std::string puzzler = "--player puzzler --time 2027-03-01T12:00";

static void puzzleOpens(benchmark::State &state) {
    LobbyFrames::measureLongest(state, puzzler, [](LobbyFrames &lobby) {
        lobby.run([] { ModalStack::Current()->push(ModalPuzzle::Make(), true); }, 90);
    });
}
FIGURE(puzzleOpens, 8);

// Then it is paged forward and back.
static void puzzleBookOpensAndPages(benchmark::State &state) {
    LobbyFrames::measureLongest(state, puzzler, [](LobbyFrames &lobby) {
        // The shipped book has no pages to turn to.
        TypeSelect::append("collection_groups",
                           {{"3", engine::ValueMap{{"id", 3}, {"active", 1}, {"name", "More"}, {"payout", "[]"}}}});
        engine::Ref<ModalPuzzleBook> book;
        lobby.run([&] { book = ModalPuzzleBook::Make(); }, 30);
        for (const int way : {1, -1})
            lobby.run([&] { book->tapPage(way); }, 30);
    });
}
FIGURE(puzzleBookOpensAndPages, 8);
