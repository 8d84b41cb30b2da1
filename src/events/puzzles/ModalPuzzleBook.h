#pragma once

#include "ui/modals/MonoModal.h"

namespace engine {
class Button;
}
class MonoTray;
class PuzzleGroupClaimMachine;

// The puzzle book, open at two pages. Each has its puzzles, and a reward for completing them all.
class ModalPuzzleBook : public MonoModal {
    REGISTERED;

public:
    // Null when the book has no page: it has then closed again.
    static engine::Ref<ModalPuzzleBook> Make();

    void tapPage(int dir); // 1 is forward

private:
    using Page = std::shared_ptr<TypeRow>; // a row of "collection_groups"

    // Shows the two pages after that one, or with `desc` the two before it.
    void populatePages(int lastID, bool desc);
    Page pageAfter(int id) const;
    Page pageBefore(int id) const;
    void setButtons();

    engine::Ref<MonoTray> _leftTray, _rightTray;
    engine::Ref<engine::Button> _leftButton, _rightButton;
    engine::Ref<PuzzleGroupClaimMachine> _leftClaimState, _rightClaimState;

    std::vector<Page> _collectionGroups; // the active ones
    int _collectionIndexLeft = 0;        // the ids of the pages that are shown
    int _collectionIndexRight = 0;
};
