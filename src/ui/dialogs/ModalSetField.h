#pragma once

#include "ui/modals/MonoModal.h"

namespace engine {
class InputField;
class ScrollView;
class Text;
} // namespace engine

// Lets the player edit one text, such as a name or a club's news. The save action runs only for a text of an allowed
// length; closing the dialog drops the changes.
//
//     ModalSetField::Make(name, title, [](const std::string &text) { … }, EditType::SingleLine, 32, 4, true)->focus();
class ModalSetField : public MonoModal {
    REGISTERED;

public:
    enum class EditType { SingleLine, MultiLine };
    using SaveAction = std::function<void(const std::string &)>;

    // A limit or minimum of 0 or below means none.
    static engine::Ref<ModalSetField> Make(std::string_view value, std::string_view title, SaveAction saveAction,
                                           EditType editType = EditType::SingleLine, int characterLimit = -1,
                                           int characterMin = -1, bool trim = false);

    void focus(); // opens the keyboard
    void setEmojiEnabled(bool set);

    void textChanged();
    void tapSave();
    void processReturnInput() override;

private:
    struct StateSingleLine;
    struct StateMultiLine;

    void make(std::string_view value, std::string_view title);
    engine::InputField &input() const;
    void applyLimit();
    void countCharacters();
    void scrollToEnd();
    void doSaveAction(const std::string &text);
    bool acceptLength(int length) const;

    engine::Ref<engine::InputField> _inputSingle;
    engine::Ref<engine::InputField> _inputMulti;
    engine::Ref<engine::ScrollView> _inputMultiScrollView;
    engine::Ref<engine::Text> _titleBarText;
    engine::Ref<engine::Text> _characterLimitText;
    Object _characterLimitObject;
    std::vector<Object> _emojiInput;
    SaveAction _saveAction;
    int _characterMax = 0;
    int _characterMin = 0;
    EditType _editType = EditType::SingleLine;
    bool _trim = false;
};
