/*
 * Copies a level's stored values into a dialog, lets them be changed there, and sends them back
 * with the version they were based on. Typing and stepping both end in change(), which stores the
 * number and marks it unsaved. A save's answer goes to afterSave(), which takes over the new
 * version, offers to replace, or gives the reason for the failure. The ways out go through
 * confirm(), except that the next level is looked for without a question when no value is unsaved.
 */
#include "editor/approval/ModalPostGameApproval.h"

#include "core/contexts/Game.h"
#include "data/tables/TypeSelect.h"
#include "editor/approval/ApprovalPlay.h"
#include "editor/levels/LevelSaver.h"
#include "engine/object/Register.h"
#include "engine/text/Text.h"
#include "engine/text/Translations.h"
#include "server/commands/catalogue/EditorCommands.h"
#include "ui/dialogs/Asking.h"
#include "ui/dialogs/ModalMessage.h"

using namespace engine;

REGISTER(ModalPostGameApproval, MonoModal) {
    field("_drawCountText", &ModalPostGameApproval::_drawCountText).required();
    field("_longestStreakText", &ModalPostGameApproval::_longestStreakText).required();
    field("_approvedText", &ModalPostGameApproval::_approvedText).required();
    field("_savedMark", &ModalPostGameApproval::_savedMark).required();
    field("_deckArea", &ModalPostGameApproval::_deckArea).required();
    field("_minStreakArea", &ModalPostGameApproval::_minStreakArea).required();
    field("_phaseOneArea", &ModalPostGameApproval::_phaseOneArea).required();
    field("_phaseTwoArea", &ModalPostGameApproval::_phaseTwoArea).required();
    method("tapNextLevelState", &ModalPostGameApproval::tapNextLevelState);
    method("tapSaveValues", &ModalPostGameApproval::tapSaveValues);
    method("tapPlayAgain", &ModalPostGameApproval::tapPlayAgain);
    method("tapPlayNext", &ModalPostGameApproval::tapPlayNext);
    method("tapEditor", &ModalPostGameApproval::tapEditor);
    method("tapClose", &ModalPostGameApproval::tapClose);
    state<StateBuilding>("StateBuilding");
    state<StatePending>("StatePending");
    state<StateApproved>("StateApproved");
}

Ref<ModalPostGameApproval> ModalPostGameApproval::Make(int levelID, int drawCount, int longestStreak) {
    const auto dialog =
        open<ModalPostGameApproval>("modal/modalPostGameApproval", ValueMap{{"level", std::to_string(levelID)}});
    // Comes after open(), because make() writes to texts and input areas that are bound from the
    // template.
    dialog->make(levelID, drawCount, longestStreak);
    return dialog;
}

void ModalPostGameApproval::make(int levelID, int drawCount, int longestStreak) {
    _levelId = levelID;
    _drawCountText->setKey("Source.APPROVAL_DRAWS", {drawCount});
    _longestStreakText->setKey("Source.APPROVAL_STREAK", {longestStreak});
    const auto level = TypeSelect::Select("levels", levelID); // it has just been played
    // Worked out from the same row as the values below, so a save names the version that the
    // tester was shown.
    _version = versionOfLevel(level->cells());
    setStatus(level->getString("status"));
    // Each number goes to the member and to its area in one assignment; the member is what a save
    // sends.
    _deckArea->updateInput(_deckCount = level->getInt("face_down_stack"));
    _minStreakArea->updateInput(_minStreak = level->getInt("min_streak"));
    _phaseOneArea->updateInput(_phaseOne = level->getInt("phase_one_length"));
    _phaseTwoArea->updateInput(_phaseTwo = level->getInt("phase_two_length"));

    using Self = ModalPostGameApproval;
    // A step is added to the stored number, not to the text in the field: with _deckCount at 20, a
    // step of -1 ends in change() with 19.
    _deckArea->tell(*this, &Self::deckUpdated, &Self::deckIncrement);
    _minStreakArea->tell(*this, &Self::minUpdated, &Self::minIncrement);
    _phaseOneArea->tell(*this, &Self::phaseOneUpdated, &Self::phaseOneIncrement);
    _phaseTwoArea->tell(*this, &Self::phaseTwoUpdated, &Self::phaseTwoIncrement);
}

// The value is a reference to one of the four counts, so the member itself changes. Writing it
// back to the area raises nothing and can't loop back here.
void ModalPostGameApproval::change(int &value, int changed, const Ref<IncrementInputArea> &area) {
    unsavedValues = true;
    _savedMark->setActive(false);
    area->updateInput(value = changed);
}

void ModalPostGameApproval::setStatus(std::string status) {
    _status = std::move(status);
    // These statuses have a translated name; others, such as "Building", are shown as they stand.
    const std::map<std::string, const char *> keys{{"Approved", "Source.BAR_APPROVED"},
                                                   {"Descheduled", "Source.BAR_DESCHEDULED"},
                                                   {"Filler", "Source.BAR_FILLER"}};
    keys.contains(_status) ? _approvedText->setKey(keys.at(_status)) : _approvedText->setText(_status);
    _savedMark->setActive(false);
    // "Pending" gives "StatePending". A status without a state of its own, such as "Filler",
    // enters StateApproved, while _status keeps the word for the next save.
    toStateByName(_status == "Building" || _status == "Pending" ? "State" + _status : "StateApproved");
}

void ModalPostGameApproval::tapNextLevelState() {
    // Goes from Building to Pending to Approved and round again. The state decides, not the word,
    // so a "Filler" level goes on to "Building" as well.
    setStatus(isIn<StateBuilding>() ? "Pending" : isIn<StatePending>() ? "Approved" : "Building");
}

void ModalPostGameApproval::tapSaveValues() {
    // A field can hold text that raised no update, and then the member still has the old number:
    // with _minStreak at 3 and its field emptied, a save would send 3.
    if (!_deckArea->number() || !_minStreakArea->number() || !_phaseOneArea->number() || !_phaseTwoArea->number())
        return void(ModalMessage::Make(Translations::words("Source.BAR_DECK_WARNING")));
    // Making this callback pauses the dialog's input before the command goes out. The dialog may
    // be gone when the answer comes, so it is tested then, but resume() runs either way.
    const auto answered = [dialog = Ref(this), resume = interactabilityPause()](const auto &answer) {
        resume();
        if (dialog)
            dialog->afterSave(*answer);
    };
    Server::EditorUpdateLevelValues(_levelId, _deckCount, _minStreak, _phaseOne, _phaseTwo, _status, _version,
                                    answered);
}

void ModalPostGameApproval::afterSave(const ServerRequest &answer) {
    _savedMark->setActive(answer.succeeded());
    // Repeats the whole save with the version it is given, so the fields are checked again and the
    // second answer also comes to afterSave().
    const auto saveOver = [this](const std::string &version) {
        _version = version;
        tapSaveValues();
    };
    if (answer.succeeded()) {
        unsavedValues = false;
        // The next save has to name the version that this one produced, not the one first loaded.
        _version = answer.parsed()["version"].text();
    } else if (!LevelSaver::AskedToReplace(*this, _levelId, answer, saveOver)) {
        ModalMessage::Make(Translations::words("Source.APPROVAL_NOT_SAVED") + " " + LevelSaver::ReasonOf(answer));
    }
}

// --- The ways out ---

void ModalPostGameApproval::confirm(std::string_view question, std::function<void()> yes) {
    // While values are unsaved, the warning and a blank go before the question; otherwise the
    // question stands alone.
    Asking::confirm(*this,
                    (unsavedValues ? Translations::words("Source.APPROVAL_UNSAVED") + " " : "") + std::string(question),
                    std::move(yes));
}

void ModalPostGameApproval::tapPlayAgain() {
    confirm(Translations::words("Source.APPROVAL_ASK_AGAIN"), [this] { playAgain(); });
}

void ModalPostGameApproval::playAgain() {
    ApprovalPlay::start(_levelId);
}

void ModalPostGameApproval::tapPlayNext() {
    // A changed status alone doesn't set this flag, so it leads straight on.
    if (unsavedValues)
        confirm(Translations::words("Source.APPROVAL_ASK_NEXT"), [this] { playNext(); });
    else
        playNext();
}

void ModalPostGameApproval::playNext() {
    Server::EditorFindNextApprovableLevel(
        _levelId, Asking::successOrMessage(*this, [](const auto &answer) { ApprovalPlay::startFound(*answer); }));
}

void ModalPostGameApproval::tapEditor() {
    confirm(Translations::words("Source.APPROVAL_ASK_EDITOR"), [this] { quitEditor(); });
}

void ModalPostGameApproval::quitEditor() {
    close();
    ApprovalPlay::toEditor(_levelId);
}

void ModalPostGameApproval::tapClose() {
    // processInput() comes here too, so leaving that way asks the same question.
    confirm(Translations::words("Source.APPROVAL_ASK_LOBBY"), [this] { quitLobby(); });
}

void ModalPostGameApproval::quitLobby() {
    close();
    Game::Singleton()->reloadScene("contextMain");
}
