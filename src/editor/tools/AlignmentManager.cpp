/*
 * Applies the alignment rule chosen on the toolbar to the selected stacks, by way of two states. A
 * choice enters the aligning state, hands it the rule and tries it at once. A rule that still
 * lacks its reference stays there and gets it from a tap. After the alignment, or when the
 * selection is gone, the machine returns to idle.
 */
#include "editor/tools/AlignmentManager.h"

#include "editor/bars/SharedLevelEditorToolbar.h"
#include "editor/cards/CardStack.h"
#include "editor/selection/LevelEditorInputManager.h"
#include "editor/table/LevelEditorManager.h"
#include "editor/tools/Alignment.h"
#include "engine/object/Register.h"

using namespace engine;

struct AlignmentManager::StateIdle : MonoState {};

struct AlignmentManager::StateAligning : ParentState<AlignmentManager> {
    // The selection hears of a tap first, so with multi-select on any stack can be the reference.
    void enter(const ValueMap &) override {
        GetComponent<LevelEditorInputManager>()->onSelectSingleCard.listen(
            this, [this](const std::shared_ptr<Card> &card) { onSingleCardSelected(card); });
    }
    // No tap selects a stack while a rule waits, so the wait must end with the selection that it was for.
    void onFrame() override {
        if (!GetComponent<SelectionManager>()->getSelectedCards())
            toState<StateIdle>();
    }

    void onSingleCardSelected(const std::shared_ptr<Card> &card) {
        // A null card, or a stack outside the selection, leaves the rule waiting for another tap.
        if (!card || !GetComponent<SelectionManager>()->checkSelected(*card->stack()))
            return;
        _alignment->addPosition(card->stack()->stackPosition());
        tryToAlign();
    }
    void tryToAlign() {
        if (!_alignment->checkAlignmentReady())
            return;
        _alignment->align();
        toState<StateIdle>();
    }

    std::shared_ptr<Alignment> _alignment;
};

REGISTER(AlignmentManager, MonoStateMachine) {
    state<StateIdle>("StateIdle");
    state<StateAligning>("StateAligning");
}

void AlignmentManager::addListeners() {
    listen(object().component<LevelEditorManager>()->toolbar()->onAlign,
           [this](const std::shared_ptr<Alignment> &alignment) { onAlignmentSelected(alignment); });
}

void AlignmentManager::onAlignmentSelected(const std::shared_ptr<Alignment> &alignment) {
    if (!object().component<SelectionManager>()->getSelectedCards())
        return;
    // The state gets its rule once toState has returned it, and tryToAlign reads that rule, so the
    // order matters. A spacing rule needs 0 positions and can finish within this call; a row or
    // column needs 1 and waits.
    const auto aligning = toState<StateAligning>();
    aligning->_alignment = alignment;
    aligning->tryToAlign();
}

bool AlignmentManager::isAligning() const {
    return isIn<StateAligning>();
}
