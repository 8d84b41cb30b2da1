#pragma once

#include "core/states/MonoStateMachine.h"

namespace engine {
class Text;
}
class IncrementInputArea;
class LevelEditorManager;

// The level editor's bar for the whole level: its id, round, values and status, and open, save, test and quit. It shows
// what `LevelEditorManager`, which makes it, announces, and raises events for it.
class SharedLevelEditorTopBar : public MonoStateMachine {
    REGISTERED;

public:
    static engine::Ref<SharedLevelEditorTopBar> Make();

    void updateRoundText(const std::string &text); // "2/3"
    void updateCardCount(int count);
    void updateLevelId(int id); // -1 for a level that was never saved
    // A status that isn't in the cycle shows as "Building". Raises nothing.
    void setStatusState(std::string_view status);

    engine::Event<bool> onSave; // true for a test play
    engine::Event<> onNewRound, onDeleteRound;
    engine::Event<int> onIncrementRound;
    engine::Event<std::string> onStatusUpdated;

    // The bar has them show the controller's values; the controller listens to them.
    engine::Ref<IncrementInputArea> _facedownInput, _minStreakInput, _phaseOneInput, _phaseTwoInput;
    engine::Ref<IncrementInputArea> _snappingXInput, _snappingYInput;

    void tapSave(bool test); // checks the values first

private:
    struct StateIdle;
    struct StateEdit;
    struct StateBuilding;
    struct StatePending;
    struct StateApproved;
    struct StateDescheduled;
    struct StateFiller;

    void make();
    void showStatus(std::size_t place);

    void tapSaveAll();
    void tapIncrementRound(int step) { onIncrementRound.raise(step); }
    void tapNewRound() { onNewRound.raise(); }
    void tapDeleteRound() { onDeleteRound.raise(); }
    void tapNextState();
    void tapQuit();
    void tapOpen();
    void tapInformation();
    void tapEdit();
    void tapCloseEdit();
    void tapRoundMenu();
    void tapCloseRoundMenu();

    engine::Ref<LevelEditorManager> lm;
    engine::Ref<engine::Text> _roundCount, _cardCount, _levelId;
    engine::Ref<MonoStateMachine> _levelStateMachine;
    std::size_t _status = 0; // its place in the cycle
    Object RoundMenuPanel;
};
