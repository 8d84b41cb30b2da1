#pragma once

#include "editor/bars/IncrementInputArea.h"
#include "ui/modals/MonoModal.h"

namespace engine {
class Text;
}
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
    void deckUpdated(int count) { change(_deckCount, count, _deckArea); }
    void deckIncrement(int step) { deckUpdated(stepped(_deckCount, step)); }
    void minUpdated(int length) { change(_minStreak, length, _minStreakArea); }
    void minIncrement(int step) { minUpdated(stepped(_minStreak, step)); }
    void phaseOneUpdated(int length) { change(_phaseOne, length, _phaseOneArea); }
    void phaseOneIncrement(int step) { phaseOneUpdated(stepped(_phaseOne, step)); }
    void phaseTwoUpdated(int length) { change(_phaseTwo, length, _phaseTwoArea); }
    void phaseTwoIncrement(int step) { phaseTwoUpdated(stepped(_phaseTwo, step)); }
    void change(int &value, int changed, const engine::Ref<IncrementInputArea> &area);
    void setStatus(std::string status);
    void afterSave(const ServerRequest &answer);
    void confirm(std::string_view question, std::function<void()> yes);
    void playAgain();
    void playNext();
    void quitEditor();
    void quitLobby();

    int _levelId = 0;
    std::string _version; // of the level that was played or saved last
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
