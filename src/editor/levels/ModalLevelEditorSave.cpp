/*
 * Lets the designer choose which level the editor opens next. Opening the browser fills in a count
 * for each filter and lists all levels; a filter then fills the grid again with its own statuses.
 * A tapped row, the button for a new level and a typed id all end in `openLevel`, which asks
 * first, then calls the server, and at last hands the id to the maker's callback and closes.
 * Saving the open level is left to the editor's top bar.
 */
#include "editor/levels/ModalLevelEditorSave.h"

#include "core/contexts/Game.h"
#include "data/tables/TypeSelect.h"
#include "editor/bars/SharedLevelEditorTopBar.h"
#include "editor/levels/LevelSaver.h"
#include "editor/table/LevelEditorManager.h"
#include "engine/object/Register.h"
#include "engine/text/Text.h"
#include "engine/text/Translations.h"
#include "engine/value/Convert.h"
#include "server/commands/catalogue/EditorCommands.h"
#include "ui/dialogs/Asking.h"
#include "ui/dialogs/ModalMessage.h"
#include "ui/dialogs/ModalSetField.h"
#include "ui/lists/MonoTray.h"

using namespace engine;

namespace {

// For each status, the highest id first.
MonoTray::TypeRows levelsOf(const std::vector<std::string_view> &statuses) {
    // Without a levels table the list is empty, so the counts show 0 and the grid has no rows.
    const auto table = TypeSelect::Select("levels");
    const MonoTray::TypeRows all = table ? table->sort("id", true) : MonoTray::TypeRows();
    if (statuses.empty())
        return all;
    MonoTray::TypeRows levels;
    // One pass for each status keeps the groups apart. With 9 Forced, 7 Approved and 5 Approved,
    // asking for Approved and Forced gives 7, 5, 9.
    for (const std::string_view status : statuses)
        std::ranges::copy_if(all, std::back_inserter(levels),
                             [&](const auto &level) { return level->getString("status") == status; });
    return levels;
}

} // namespace

REGISTER(ModalLevelEditorSave, MonoModal) {
    field("_grid", &ModalLevelEditorSave::_grid).required();
    field("_saveButton", &ModalLevelEditorSave::_saveButton).required();
    field("_textBuildingCount", &ModalLevelEditorSave::_textBuildingCount).required();
    field("_textPendingCount", &ModalLevelEditorSave::_textPendingCount).required();
    field("_textApprovedCount", &ModalLevelEditorSave::_textApprovedCount).required();
    field("_textDescheduledCount", &ModalLevelEditorSave::_textDescheduledCount).required();
    field("_textFillerCount", &ModalLevelEditorSave::_textFillerCount).required();
    field("_textAllCount", &ModalLevelEditorSave::_textAllCount).required();
    field("_filters", &ModalLevelEditorSave::_filters);
    method("tapNewSave", &ModalLevelEditorSave::tapNewSave);
    method("tapEnterLevelID", &ModalLevelEditorSave::tapEnterLevelID);
    method("tapSave", &ModalLevelEditorSave::tapSave);
    method("tapSortBuilding", &ModalLevelEditorSave::tapSortBuilding);
    method("tapSortPending", &ModalLevelEditorSave::tapSortPending);
    method("tapSortApproved", &ModalLevelEditorSave::tapSortApproved);
    method("tapSortDescheduled", &ModalLevelEditorSave::tapSortDescheduled);
    method("tapSortFiller", &ModalLevelEditorSave::tapSortFiller);
    method("tapSortClear", &ModalLevelEditorSave::tapSortClear);
}

Ref<ModalLevelEditorSave> ModalLevelEditorSave::Make(std::function<void(int)> callback, int saveId, bool hasNewCards) {
    const auto browser = open<ModalLevelEditorSave>("modal/modalLevelEditorSave");
    browser->make(std::move(callback), saveId, hasNewCards);
    return browser;
}

// The fields are set before the grid is filled, since a tapped row leads to `openLevel`, which
// reads them.
void ModalLevelEditorSave::make(std::function<void(int)> callback, int saveId, bool hasNewCards) {
    _callback = std::move(callback);
    _saveId = saveId;
    _hasNewCards = hasNewCards;
    // A level that was never saved has no id to save under, so the button is hidden then.
    _saveButton->setActive(saveId != unsavedLevel);
    _saveButton->child("label")->component<Text>()->setKey("Source.LEVELS_SAVE", {std::to_string(saveId)});
    // Counts through `levelsOf`, as the grid does, so that a number agrees with the rows that its
    // filter shows. They are taken once, when the browser opens.
    const auto count = [](const Ref<Text> &label, const Statuses &statuses) {
        label->setText(std::to_string(levelsOf(statuses).size()));
    };
    count(_textBuildingCount, {"Building"});
    count(_textPendingCount, {"Pending"});
    // Must name the same statuses as `tapSortApproved`: 12 Approved and 3 Forced levels show as
    // 15.
    count(_textApprovedCount, {"Approved", "Forced"});
    count(_textDescheduledCount, {"Descheduled"});
    count(_textFillerCount, {"Filler"});
    count(_textAllCount, {});
    tapSortClear();
}

void ModalLevelEditorSave::filterLevels(const Statuses &statuses) {
    // A filter with several statuses is marked by its first: Approved and Forced light up the
    // filter named "Approved". No status lights up "All".
    for (const Object &filter : _filters)
        filter->child("chosen")->setActive(filter->name() == (statuses.empty() ? "All" : statuses.front()));
    // The cells keep this callback, so it checks that the browser still exists before using it.
    const Value callback = [browser = Ref(this)](const Value &id) {
        if (browser)
            browser->openLevel(int(id.integer()));
    };
    MonoTray::DataSources cells;
    for (const auto &level : levelsOf(statuses))
        cells.emplace_back(ValueMap{{"row", Value::of(level)}, {"callback", callback}});
    _grid->scrollToStart();
    _grid->clear();
    _grid->fillWith(cells);
}

// Builds the question from what would be opened and what is open now. With level 5 open and 7
// chosen, it asks about 7 and adds that 5 is open; with an empty new level, nothing is added.
void ModalLevelEditorSave::openLevel(int openId) {
    std::string question = openId == unsavedLevel
                               ? Translations::words("Source.LEVELS_ASK_NEW")
                               : Translations::words("Source.LEVELS_ASK_OPEN", {std::to_string(openId)});
    if (_saveId != unsavedLevel)
        question += " " + Translations::words("Source.LEVELS_ONE_IS_OPEN", {std::to_string(_saveId)});
    else if (_hasNewCards)
        question += " " + Translations::words("Source.LEVELS_NEW_IS_OPEN");
    // Somebody else may have saved the level since this list was made.
    Asking::confirm(*this, question, [this, openId] {
        // The pause begins when this callback is built, before the request goes out, and lasts
        // until the answer comes.
        Server::EditorOpen([browser = Ref(this), openId, resume = interactabilityPause()](const auto &) {
            // Comes before the check of the browser, because input must come back even when the
            // browser has gone meanwhile.
            resume();
            if (!browser)
                return;
            // The callback runs while the browser is still open; closing comes last.
            if (browser->_callback)
                browser->_callback(openId);
            browser->close();
        });
    });
}

// `unsavedLevel` stands for a new level, which goes through the same question and server call as
// an existing one.
void ModalLevelEditorSave::tapNewSave() {
    openLevel(unsavedLevel);
}

void ModalLevelEditorSave::tapEnterLevelID() {
    const auto entered = [browser = Ref(this)](const std::string &text) {
        if (browser)
            browser->openEntered(text);
    };
    const auto field = ModalSetField::Make("", Translations::words("Source.LEVELS_ENTER_ID"), entered,
                                           ModalSetField::EditType::SingleLine, -1, -1, true);
    field->setEmojiEnabled(false);
    field->focus();
}

// Text that isn't a whole number is ignored without a message. A number with no level behind it,
// or a missing table, brings up the message.
void ModalLevelEditorSave::openEntered(const std::string &text) {
    const auto id = convert::parseInteger(text);
    const auto levels = TypeSelect::Select("levels");
    // Looks up the parsed number written out again, not the typed text, since the rows are found
    // by the id as a string.
    if (id && levels && levels->row(std::to_string(*id)))
        openLevel(int(*id));
    else if (id)
        ModalMessage::Make(Translations::words("Source.LEVELS_NO_SUCH"));
}

// Outside the level editor there is no such context, and the tap just closes the browser.
void ModalLevelEditorSave::tapSave() {
    close();
    if (const auto editor = Game::Context<LevelEditorManager>())
        editor->topbar()->tapSave(false);
}
