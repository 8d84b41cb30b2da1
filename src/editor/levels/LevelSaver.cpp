/*
 * Carries a level from the editor's table to the server and on to a test. saveRound copies the
 * table into the Level, and createEditorLayout builds stacks from it again. saveLevel sends the
 * layout with the version last known; the answer either leads to a question about replacing a
 * newer level or goes to afterSave or afterSaveTest. Both let takeAnswer store the new id and
 * version before anything else happens. Each server step gets its callback from waitFor, so the
 * chain runs one answer at a time.
 */
#include "editor/levels/LevelSaver.h"

#include "core/contexts/Game.h"
#include "data/tables/TypeRow.h"
#include "editor/approval/ApprovalPlay.h"
#include "editor/cards/CardStack.h"
#include "editor/cards/SortOrderManager.h"
#include "editor/levels/ModalLevelEditorWaiting.h"
#include "editor/levels/SaveCard.h"
#include "editor/table/LevelEditorManager.h"
#include "engine/text/Translations.h"
#include "engine/value/Convert.h"
#include "engine/value/Digest.h"
#include "engine/value/Json.h"
#include "server/commands/catalogue/EditorCommands.h"
#include "ui/dialogs/Asking.h"
#include "ui/dialogs/ModalConfirm.h"
#include "ui/dialogs/ModalMessage.h"

#include <ranges>

using namespace engine;

namespace {

void tellFailure(std::string_view key, const ServerRequest &answer) {
    const std::string code = std::to_string(answer.parsed()["code"].integer());
    ModalMessage::Make(Translations::words(key, {code, LevelSaver::ReasonOf(answer)}));
}

// Somebody else has changed the level since it was opened.
bool isRefusedAsOld(const ServerRequest &answer) {
    return answer.parsed()["code"].integer() == AnswerCode::LevelIsNewer;
}

} // namespace

LevelSaver::LevelSaver(const TypeRow &level)
    : _level(level.getString("layout")), _version(versionOfLevel(level.cells())) {}

// --- Between the table and the model ---

// Of those with the same z-index, the game lays the one that is written later on top.
Level::Cards LevelSaver::CardsOnTable() {
    Level::Cards cards;
    // The list runs from the top down and is reversed, so that among equal z-indexes the upper
    // card is written later. The stable sort then puts high z first without disturbing that: new
    // 5, old 5, 2 becomes 2, old 5, new 5 and then old 5, new 5, 2.
    for (const auto &card : Game::Context<SortOrderManager>()->cards() | std::views::reverse)
        cards.push_back(SaveCard(*card).card);
    std::ranges::stable_sort(cards, std::greater(), [](const ValueMap &card) { return card["z"].integer(); });
    return cards;
}

void LevelSaver::saveRound(int index) {
    // Takes whatever lies on the table, so it must be called while the table still shows the round
    // with this index.
    for (const auto &stack : Game::Context<LevelEditorManager>()->cardStacks())
        _level.addStack(*stack);
    _level.saveRound(CardsOnTable(), index);
}

std::vector<std::shared_ptr<CardStack>> LevelSaver::createEditorLayout(int round) const {
    std::vector<std::shared_ptr<CardStack>> stacks;
    for (const Level::Stack &stack : _level.stacksOf(round))
        stacks.push_back(CardStack::Make(stack.cards, stack.record));
    return stacks;
}

std::shared_ptr<CardStack> LevelSaver::duplicateStack(const CardStack &origional, int id) {
    Level::Cards cards;
    for (const auto &card : origional.cards()) {
        ValueMap &copy = cards.emplace_back(SaveCard(*card).card);
        copy.set("stack", id);
        // One above its original: a card at 4 gets a copy at 5. The model learns of the copies
        // when the round is next saved.
        copy.set("z", card->zIndex() + 1);
    }
    ValueMap record = SaveStack(origional).stack;
    record.set("id", id);
    return CardStack::Make(cards, record);
}

// --- Saving and testing ---

void LevelSaver::saveLevel(int minStreak, int faceDownStack, int phaseOneLength, int phaseTwoLength, bool test,
                           const std::string &status) {
    // Repeats the same save with the version that the refusal named. The arguments are captured by
    // value, because the answer comes after this call has returned.
    const auto saveOver = [=, self = shared_from_this()](const std::string &version) {
        self->_version = version;
        self->saveLevel(minStreak, faceDownStack, phaseOneLength, phaseTwoLength, test, status);
    };
    // Whether the level is new is settled before sending, since takeAnswer overwrites _typeId.
    const auto saved = [this, test, saveOver, newLevel = _typeId == unsavedLevel](const ServerRequest &answer) {
        const auto editor = Game::Context<LevelEditorManager>();
        // While all levels are being saved, a refused one is noted and skipped instead of raising
        // a question for each.
        if (editor->isSavingAll() && isRefusedAsOld(answer))
            editor->noteLeftAlone();
        else if (!AskedToReplace(*editor, _typeId, answer, saveOver))
            test ? afterSaveTest(answer, newLevel) : afterSave(answer, newLevel);
    };
    Server::EditorLevelSave(_typeId, minStreak, faceDownStack, phaseOneLength, phaseTwoLength, "[]", "[]", 1, 100,
                            status, getLayout(), "shared/sharedBackground", _version, waitFor(saved));
}

bool LevelSaver::AskedToReplace(Component &asker, int levelId, const ServerRequest &answer,
                                std::function<void(const std::string &version)> save) {
    // False tells the caller that the answer is still its own to handle; true means that the
    // question has been put, and save runs if it is confirmed.
    if (!isRefusedAsOld(answer))
        return false;
    Asking::confirm(
        asker, Translations::words("Source.LEVELS_ASK_REPLACE", {std::to_string(levelId)}),
        [save = std::move(save), version = std::string(answer.parsed()["version"].text())] { save(version); });
    return true;
}

std::string LevelSaver::ReasonOf(const ServerRequest &answer) {
    const Value reason = answer.parsed()["refused"];
    return reason.isText() ? Translations::words("Source.LEVELS_SERVER_SAYS", {reason}) : "";
}

// The callback for one command. Until it runs, nothing can be edited that the next step would drop, and no level be
// made twice. The step keeps the saver alive, and is dropped when the editor is left.
std::function<void(const ServerRequest::Ref &)> LevelSaver::waitFor(Step next) {
    // The waiting dialog opens as soon as this is called, not when the answer comes, so call it
    // just when the command is sent. It is closed before the next step, which may open a dialog
    // itself. Steps may capture a bare this because self is held here.
    return [next = std::move(next), self = shared_from_this(), editor = Game::Context<LevelEditorManager>(),
            waiting = ModalLevelEditorWaiting::Make()](const ServerRequest::Ref &answer) {
        if (waiting)
            waiting->close();
        if (editor)
            next(*answer);
    };
}

bool LevelSaver::takeAnswer(const ServerRequest &answer) {
    // A failed save leaves id and version as they were, so the level can be saved again under the
    // same terms.
    if (!answer.succeeded()) {
        tellFailure("Source.LEVELS_NOT_SAVED", answer);
        return false;
    }
    _typeId = convert::toInt32(answer.parsed()["levelId"]);
    _version = answer.parsed()["version"].text();
    return true;
}

// Whatever the answer is: the save's own has brought this level's row.
void LevelSaver::refreshLevels(std::function<void()> next) {
    Server::EditorOpen{waitFor([next = std::move(next)](const ServerRequest &) { next(); })};
}

void LevelSaver::reopen() const {
    Game::Context<LevelEditorManager>()->afterOpenSelected(_typeId);
}

void LevelSaver::afterSave(const ServerRequest &answer, bool newLevel) {
    // A level that already had an id stays open as it is; a new one is opened again under the id
    // it was just given.
    if (takeAnswer(answer) && newLevel)
        refreshLevels([this] { reopen(); });
}

void LevelSaver::afterSaveTest(const ServerRequest &answer, bool newLevel) {
    if (!takeAnswer(answer))
        return;
    // An existing level is already open under its id, so here the list is refreshed first and the
    // question follows from that answer.
    if (!newLevel)
        return refreshLevels([this] { askWhetherPending(); });
    // If the test doesn't come about, the next save must not make another level.
    reopen();
    askWhetherPending();
}

void LevelSaver::askWhetherPending() {
    if (_level.hasEmptyRound())
        ModalMessage::Make(Translations::words("Source.LEVELS_EMPTY_ROUND"));
    else
        Server::EditorFindNextApprovableLevel(
            _typeId - 1, waitFor([this](const ServerRequest &answer) { afterApprovable(answer); }));
}

void LevelSaver::afterApprovable(const ServerRequest &answer) const {
    // The id is copied, so the confirm dialog can start the test without needing the saver.
    const auto test = [id = _typeId] { ApprovalPlay::start(id); };
    if (!answer.succeeded())
        tellFailure("Source.LEVELS_NOT_TESTED", answer);
    else if (convert::toInt32(answer.parsed()["levelId"]) == _typeId)
        test();
    else
        ModalConfirm::Make(Translations::words("Source.LEVELS_ASK_TEST"), nullptr, test);
}
