/*
 * Counts the pages that are complete but not yet claimed, once on creation and again whenever the
 * player's "collection_groups" rows change.
 */
#include "events/puzzles/PuzzleGroupCounter.h"

#include "core/contexts/Game.h"
#include "data/player/User.h"
#include "data/rows/MarrowenRowSet.h"
#include "data/tables/TypeSelect.h"
#include "engine/object/Register.h"
#include "engine/text/Text.h"
#include "events/puzzles/Puzzle.h"

#include <algorithm>

using namespace engine;

REGISTER(PuzzleGroupCounter, Component) {
    field("_amountDisplay", &PuzzleGroupCounter::_amountDisplay).required();
}

static bool isGroupClaimable(const std::shared_ptr<TypeRow> &page) {
    // The claim is tested first because it takes one row, while `isComplete` may read one for each
    // puzzle of the page.
    return PuzzlePage::claimed(page->id()) != 1 && PuzzlePage::isComplete(page->id());
}

void PuzzleGroupCounter::created() {
    // The first count is made here, as the listener reports only later changes.
    check();
    listen((*Game::Me())["collection_groups"]->OnFrameAfterChange, [this] { check(); });
}

void PuzzleGroupCounter::check() {
    const auto claimable = std::ranges::count_if(TypeSelect::Select("collection_groups")->rows(), isGroupClaimable);
    _amountDisplay->setText(std::to_string(claimable));
    object().setActive(claimable > 0);
}
