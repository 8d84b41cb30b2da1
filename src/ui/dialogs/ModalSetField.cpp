/*
 * Edits one text in either a single-line or a multi-line field. `Make` stores the settings and
 * `make` fills the field and enters the matching state, which applies the limit. Each change of
 * the text then updates the count of characters left and may scroll to the end. Saving trims the
 * text if asked to, checks its length, runs the action and closes the dialog; a refused text
 * leaves it open.
 */
#include "ui/dialogs/ModalSetField.h"

#include "core/values/Formatting.h"
#include "data/tables/LocalizationLoader.h"
#include "engine/object/Register.h"
#include "engine/object/Waiting.h"
#include "engine/text/InputField.h"
#include "engine/ui/ScrollView.h"
#include "engine/value/Unicode.h"
#include "ui/dialogs/ModalMessage.h"
#include "ui/text/Localization.h"

using namespace engine;

struct ModalSetField::StateSingleLine : ParentState<ModalSetField> {
    void enter(const ValueMap &) override { _m->applyLimit(); }
};

struct ModalSetField::StateMultiLine : ParentState<ModalSetField> {
    // The caret goes to the end so that `textChanged`, called next by `make`, finds it there and
    // scrolls again once the text is laid out.
    void enter(const ValueMap &) override {
        _m->applyLimit();
        _m->input().setCaret(_m->input().length());
        _m->scrollToEnd();
    }
};

REGISTER(ModalSetField, MonoModal) {
    field("_inputSingle", &ModalSetField::_inputSingle).required();
    field("_inputMulti", &ModalSetField::_inputMulti).required();
    field("_inputMultiScrollView", &ModalSetField::_inputMultiScrollView).required();
    field("_titleBarText", &ModalSetField::_titleBarText).required();
    field("_characterLimitText", &ModalSetField::_characterLimitText).required();
    field("_characterLimitObject", &ModalSetField::_characterLimitObject).required();
    field("_emojiInput", &ModalSetField::_emojiInput);
    method("textChanged", &ModalSetField::textChanged);
    method("tapSave", &ModalSetField::tapSave);
    state<StateSingleLine>("StateSingleLine");
    state<StateMultiLine>("StateMultiLine");
}

Ref<ModalSetField> ModalSetField::Make(std::string_view value, std::string_view title, SaveAction saveAction,
                                       EditType editType, int characterLimit, int characterMin, bool trim) {
    const auto modal = create<ModalSetField>("modal/modalSetField", CanvasManager::Layer::Modal);
    // The settings have to be in place before `make`: `input` picks the field by `_editType`, and
    // the state it enters reads `_characterMax`.
    modal->_saveAction = std::move(saveAction);
    modal->_editType = editType;
    modal->_characterMax = characterLimit;
    modal->_characterMin = characterMin;
    modal->_trim = trim;
    modal->make(value, title);
    return modal;
}

void ModalSetField::make(std::string_view value, std::string_view title) {
    _titleBarText->setText(title);
    input().setTextSilently(std::string(value));
    if (_editType == EditType::MultiLine)
        toState<StateMultiLine>();
    else
        toState<StateSingleLine>();
    // The text was set silently, so the counter is brought up to date by hand here.
    textChanged();
}

// Code that touches the text should go through this, as only one of the two fields is in use for a
// given `_editType`.
InputField &ModalSetField::input() const {
    return _editType == EditType::MultiLine ? *_inputMulti : *_inputSingle;
}

// Without a limit the counter is hidden and the field keeps whatever limit it had.
void ModalSetField::applyLimit() {
    _characterLimitObject->setActive(_characterMax > 0);
    if (_characterMax > 0)
        input().setCharacterLimit(_characterMax);
}

void ModalSetField::scrollToEnd() {
    _inputMultiScrollView->setPosition({0, 0});
}

void ModalSetField::focus() {
    input().focus();
}

void ModalSetField::setEmojiEnabled(bool set) {
    for (const Object &button : _emojiInput)
        button->setActive(set);
}

// A frame later the field has laid its text out.
void ModalSetField::textChanged() {
    after(0, this, [this] {
        if (_characterMax > 0)
            countCharacters();
        // Follows the text only while the player types at its end; an edit in the middle doesn't
        // make the view jump.
        if (isIn<StateMultiLine>() && input().caret() == input().length())
            scrollToEnd();
    });
}

// Cuts first and counts after, so the number can't fall below 0. With a limit of 32, a text of 30
// shows 2, and a pasted one of 40 is cut to 32 and shows 0. The cut text is set silently, as this
// runs in answer to a change.
void ModalSetField::countCharacters() {
    input().setTextSilently(std::string(unicode::cut(input().text(), std::size_t(_characterMax))));
    _characterLimitText->setText(Helpers::Grouped(_characterMax - int(unicode::length(input().text()))));
}

// In a multi-line text the Return key doesn't save.
void ModalSetField::processReturnInput() {
    if (_editType == EditType::SingleLine)
        tapSave();
}

// The length is checked after trimming: with a minimum of 4, "Al" between two pairs of spaces
// counts as 2 and is refused, though the field holds 6 characters. The save action is kept then,
// so the player can correct the text and try again.
void ModalSetField::tapSave() {
    const std::string text(_trim ? unicode::trimmed(input().text()) : input().text());
    if (!acceptLength(int(unicode::length(text)))) {
        input().release();
        return;
    }
    doSaveAction(text);
    close();
}

void ModalSetField::doSaveAction(const std::string &text) {
    // The action is taken out before it runs, so it runs at most once, even if saving is triggered
    // again before the dialog is gone.
    if (const SaveAction save = std::exchange(_saveAction, nullptr))
        guarded([&] { save(text); });
}

// Tells the player why not.
bool ModalSetField::acceptLength(int length) const {
    const bool hasLimit = _characterMax > 0;
    // With a minimum of 4 and a limit of 32, lengths 4 to 32 pass, and 3 or 33 are refused with
    // the text that covers both bounds. Without a limit, only a text that is too short is refused.
    // A minimum of 0 or below accepts the empty text too.
    if (_characterMin <= 0 || (length >= _characterMin && (!hasLimit || length <= _characterMax)))
        return true;
    const auto why = hasLimit ? Localization::TEXT_LENGTH : Localization::TEXT_TOO_SHORT;
    ModalMessage::Make(LocalizationLoader::GetLocalized(why, {_characterMin, _characterMax}), nullptr, true);
    return false;
}
