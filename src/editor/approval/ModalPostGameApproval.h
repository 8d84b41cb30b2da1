#pragma once

#include "ui/modals/MonoModal.h"

namespace engine {
class Text;
}
class IncrementInputArea;
class ServerRequest;

// Ends the staff's test of a level. It tells how the game went, lets the tester correct the level's values and status,
// and leads on to another game, the editor or the lobby. Its state is the status that a save sends.
class ModalPostGameApproval : public MonoModal {
    REGISTERED;

public:
    static engine::Ref<ModalPostGameApproval> Make(int levelID, int drawCount, int longestStreak);

    void tapNextLevelState();
    void tapSaveValues();
    void tapPlayAgain();
    void tapPlayNext();
    void tapEditor();
    void tapClose();

    void processInput() override { tapClose(); }

private:
    struct StateBuilding : MonoState {};
    struct StatePending : MonoState {};
    struct StateApproved : MonoState {}; // also shows a stored status that the button doesn't offer

    void make(int levelID, int drawCount, int longestStreak);
    void edit(const engine::Ref<IncrementInputArea> &area, int &value, int stored);
    void setStatus(std::string status);
    void afterSave(const ServerRequest &answer);
    void confirm(std::string_view question, std::function<void()> yes);
    void playNext();

    int _levelId = 0;
    std::string _status;
    engine::Ref<engine::Text> _drawCountText;
    engine::Ref<engine::Text> _longestStreakText;
    engine::Ref<engine::Text> _approvedText;
    Object _savedMark;
    engine::Ref<IncrementInputArea> _deckArea;
    int _deckCount = 0;
    engine::Ref<IncrementInputArea> _minStreakArea;
    int _minStreak = 0;
    engine::Ref<IncrementInputArea> _phaseOneArea;
    int _phaseOne = 0;
    engine::Ref<IncrementInputArea> _phaseTwoArea;
    int _phaseTwo = 0;
    bool unsavedValues = false; // the status doesn't count
};
