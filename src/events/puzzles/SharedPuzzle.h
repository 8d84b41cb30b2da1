#pragma once

#include "engine/object/Waiting.h"
#include "events/puzzles/Puzzle.h"

namespace engine {
class Image;
class Mask;
} // namespace engine
class PuzzleMask;

// The picture of the running puzzle: the pieces that the player has, over its silhouette. It finds the puzzle by
// itself, a frame after it starts, and is empty while none runs. Its owner calls `refresh` when pieces change.
class SharedPuzzle : public engine::Component {
    REGISTERED;

public:
    static constexpr int Running = -1;

    static engine::Ref<SharedPuzzle> Make(int collectionType);
    // The running puzzle is shown whatever the id; it only decides what `hardRefresh` does.
    engine::Ref<SharedPuzzle> make(int collectionType);

    void gotEvent(const EventSync::EventRef &e);
    void refresh();
    // Loads the pictures again; one that was made for `Running` takes the puzzle that runs by now.
    void hardRefresh();
    bool isComplete() const { return _event && Puzzle(*_event).hasClaimed(); }

    void started() override;
    void destroyed() override { _shape = nullptr; }
    std::string inWords() const override; // "7 pieces", "complete"

private:
    void populate();
    void showPieces();
    void setShape(std::shared_ptr<PuzzleMask> shape); // null shows the whole picture

    engine::Ref<engine::SceneObject> _outline;
    engine::Ref<engine::Image> _foreground;
    engine::Ref<engine::Image> _silhouette;
    engine::Ref<engine::Mask> _mask;

    EventSync::EventRef _event;
    std::optional<int> _originalCollectionType; // empty until it is made
    int _shownPieces = 0;                       // a bit for each
    std::shared_ptr<PuzzleMask> _shape;
    engine::Delay _preparing;
};
