/*
 * Draws the player's progress on a puzzle by masking its picture down to the pieces held. An event
 * comes in through gotEvent, and populate loads the two images for it. Then refresh turns the
 * piece counts into the bits of _shownPieces, and showPieces fetches the mask for those bits,
 * trying again frame by frame until it is ready. An event together with a null _shape stands for a
 * claimed puzzle, which is shown whole.
 */
#include "events/puzzles/SharedPuzzle.h"

#include "contract/Puzzles.h"
#include "core/creation/Content.h"
#include "core/creation/Creation.h"
#include "data/tables/TypeRow.h"
#include "engine/draw/Image.h"
#include "engine/draw/Mask.h"
#include "engine/object/Register.h"
#include "events/puzzles/PuzzleMask.h"

#include <bit>

using namespace engine;

REGISTER(SharedPuzzle, Component) {
    field("_outline", &SharedPuzzle::_outline).required();
    field("_foreground", &SharedPuzzle::_foreground).required();
    field("_silhouette", &SharedPuzzle::_silhouette).required();
    field("_mask", &SharedPuzzle::_mask).required();
    method("make", &SharedPuzzle::make);
}

Ref<SharedPuzzle> SharedPuzzle::Make(int collectionType) {
    return Helpers::create<SharedPuzzle>("shared/sharedPuzzle")->make(collectionType);
}

Ref<SharedPuzzle> SharedPuzzle::make(int collectionType) {
    _originalCollectionType = collectionType;
    after(0, this, [this] { gotEvent(Puzzle::RunningEvent()); });
    return this;
}

void SharedPuzzle::started() {
    // Tests whether the optional is empty, not whether it is 0, so an id that make() got earlier
    // stays.
    if (!_originalCollectionType)
        make(Running);
}

void SharedPuzzle::gotEvent(const EventSync::EventRef &e) {
    _event = e && Puzzle(*e).type() ? e : nullptr;
    populate();
}

void SharedPuzzle::hardRefresh() {
    if (_originalCollectionType != Running)
        populate();
    else
        after(0, this, [this] { gotEvent(EventSync::Current(EventType::Puzzle)); });
}

void SharedPuzzle::populate() {
    for (const auto &[image, column] : {std::pair{_silhouette, "silhouette"}, {_foreground, "sprite"}}) {
        // Hidden until its new content has loaded, so that the last puzzle's picture doesn't show
        // under the new event.
        image->setEnabled(false);
        if (_event)
            Helpers::SetContent(image, Puzzle(*_event).type()->getString(column), false,
                                [image] { image->setEnabled(true); });
    }
    refresh();
}

void SharedPuzzle::refresh() {
    if (!_event)
        return _outline->setActive(true);
    const Puzzle puzzle(*_event);
    const bool isClaimed = puzzle.hasClaimed();
    const int count = isClaimed ? 0 : std::min(puzzle.pieceCount(), PuzzleGrid::columns * PuzzleGrid::rows);
    _shownPieces = 0;
    // Holding pieces 0 and 2 gives 1 + 4 = 5. Two set bits out of 12 pieces keep the outline; a
    // claimed puzzle has count 0, and 0 < 0 hides it.
    for (int index = 0; index < count; ++index)
        _shownPieces |= (puzzle.copies(index) > 0) << index;
    _outline->setActive(std::popcount(unsigned(_shownPieces)) < count);
    // A retry of showPieces() that is still pending would put a mask back over a picture that was
    // claimed in the meantime.
    _preparing.cancel();
    if (isClaimed)
        setShape(nullptr);
    else
        showPieces();
}

// Until their shapes are read, the picture stays as it is; a new one is empty.
void SharedPuzzle::showPieces() {
    if (PuzzleMask::Prepare(_shownPieces))
        return setShape(PuzzleMask::GetMask(_shownPieces));
    if (!_shape)
        setShape(PuzzleMask::GetMask(0));
    _preparing = after(0, this, [this] { showPieces(); });
}

void SharedPuzzle::setShape(std::shared_ptr<PuzzleMask> shape) {
    _shape = std::move(shape);
    _mask->setSprite(_shape ? _shape->sprite() : nullptr, _shape);
}

std::string SharedPuzzle::inWords() const {
    return _event && !_shape ? "complete" : std::to_string(std::popcount(unsigned(_shownPieces))) + " pieces";
}
