/*
 * Shows the active rows of "collection_groups" two at a time, as the left and right page of an
 * open book. `tapPage` hands the outer id of the shown pair to `populatePages`, which looks up the
 * neighbouring pair, stores its ids for the next tap, fills both sides and then sets the buttons.
 * The titles and payouts of both sides are collected in one data source and dispatched together.
 */
#include "events/puzzles/ModalPuzzleBook.h"

#include "data/tables/TypeSelect.h"
#include "engine/motion/Tween.h"
#include "engine/object/Register.h"
#include "engine/object/Waiting.h"
#include "engine/ui/Button.h"
#include "events/puzzles/ChickletPuzzleBook.h"
#include "events/puzzles/Puzzle.h"
#include "events/puzzles/PuzzleGroupClaimMachine.h"
#include "ui/lists/MonoTray.h"

#include <algorithm>

using namespace engine;

REGISTER(ModalPuzzleBook, MonoModal) {
    field("_leftTray", &ModalPuzzleBook::_leftTray).required();
    field("_rightTray", &ModalPuzzleBook::_rightTray).required();
    field("_leftButton", &ModalPuzzleBook::_leftButton).required();
    field("_rightButton", &ModalPuzzleBook::_rightButton).required();
    field("_leftClaimState", &ModalPuzzleBook::_leftClaimState).required();
    field("_rightClaimState", &ModalPuzzleBook::_rightClaimState).required();
    method("tapPage", &ModalPuzzleBook::tapPage);
}

// Without a page that side of the book is blank.
static void showPage(const std::shared_ptr<TypeRow> &page, const std::string &side, MonoTray &tray,
                     PuzzleGroupClaimMachine &claim, TieInDataSource &data) {
    tray.clear();
    claim.object().setActive(page != nullptr);
    // The title is set even without a page, so that the one from the previous opening does not
    // stay on the blank side.
    data.set(side + "Title", page ? page->getString("name") : "");
    if (!page)
        return;
    claim.init(page->id());
    tray.fillWith(PuzzlePage::puzzles(page->id()), true);
    data.set(side + "Payout", page->getString("payout"));
}

// One after the other: the pictures are large, and a frame in which all were first drawn would be a long one.
static void letPicturesArrive(const SceneObject &book) {
    float delay = 0;
    for (const auto &cell : book.componentsBelow<ChickletPuzzleBook>()) {
        cell->object().setActive(false);
        cell->object().transform().setScale(0.8f);
        // The delay adds up from cell to cell: the first picture appears after 0.04 seconds, the
        // tenth after 0.4.
        after(delay += 0.04f, cell.get(), [cell] {
            cell->object().setActive(true);
            scale(cell, 1.0f, 0.2f).ease(Ease::OutBack);
        });
    }
}

Ref<ModalPuzzleBook> ModalPuzzleBook::Make() {
    const auto book = open<ModalPuzzleBook>("modal/modalPuzzleBook");
    book->_collectionGroups = TypeSelect::Select("collection_groups")->where("active", "=", 1)->rows();
    book->populatePages(0, false);
    return book;
}

void ModalPuzzleBook::tapPage(int dir) {
    populatePages(dir == 1 ? _collectionIndexRight : _collectionIndexLeft, dir != 1);
}

// Takes the first row with a greater id, so the rows must be in ascending order of id. Gaps
// between ids do no harm.
ModalPuzzleBook::Page ModalPuzzleBook::pageAfter(int id) const {
    const auto found = std::ranges::find_if(_collectionGroups, [id](const Page &page) { return page->id() > id; });
    return found == _collectionGroups.end() ? nullptr : *found;
}

ModalPuzzleBook::Page ModalPuzzleBook::pageBefore(int id) const {
    const auto found = std::find_if(_collectionGroups.rbegin(), _collectionGroups.rend(),
                                    [id](const Page &page) { return page->id() < id; });
    return found == _collectionGroups.rend() ? nullptr : *found;
}

void ModalPuzzleBook::populatePages(int lastID, bool desc) {
    const Page nearer = desc ? pageBefore(lastID) : pageAfter(lastID);
    if (!nearer)
        return close();
    // With pages 1, 2 and 3, a step forward from 1 and 2 finds 3 for the left side and nothing for
    // the right. The step back from there finds 2 for the right side first, then 1 for the left.
    const Page left = desc ? pageBefore(nearer->id()) : nearer;
    const Page right = desc ? nearer : pageAfter(nearer->id());
    // A blank side takes the id of the other one, so that both indexes name a real page and the
    // next tap has a place to start from.
    _collectionIndexLeft = (left ? left : right)->id();
    _collectionIndexRight = (right ? right : left)->id();

    TieInDataSource data;
    showPage(left, "left", *_leftTray, *_leftClaimState, data);
    showPage(right, "right", *_rightTray, *_rightClaimState, data);
    processAndDispatch(data);
    // The trays must be filled by now, as this hides the cells that it finds.
    letPicturesArrive(object());
    setButtons();
}

void ModalPuzzleBook::setButtons() {
    // Up to two pages fit in one opening, so there would be nothing to turn to.
    for (const auto &button : {_leftButton, _rightButton})
        button->object().setActive(_collectionGroups.size() > 2);
    _leftButton->setInteractable(pageBefore(_collectionIndexLeft) != nullptr);
    _rightButton->setInteractable(pageAfter(_collectionIndexRight) != nullptr);
}
