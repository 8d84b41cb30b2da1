#pragma once

#include "ui/modals/StackableModal.h"

class User;

namespace engine {
class Button;
class InputField;
class Text;
} // namespace engine

// The screen on which the player writes a letter to another. The caller pushes it on the `ModalStack`.
class ModalMessageCompose : public StackableModal {
    REGISTERED;

public:
    // Without a recipient's id the player picks one among the friends. `replyTo` is the id of a letter in the inbox.
    static engine::Ref<ModalMessageCompose> Make(const std::string &prefillRecipient = {},
                                                 const std::string &prefillBody = {}, std::optional<int> replyTo = {});

    void updateLength();
    void tapSelect();
    void tapSend();

private:
    void fill(const std::string &prefillRecipient, const std::string &prefillBody, std::optional<int> replyTo);
    void quote(std::optional<int> replyTo);
    void setRecipient(const std::string &userId);
    void showRecipient();

    engine::Ref<engine::Button> _buttonSelect;
    engine::Ref<engine::Text> _replyText;
    engine::Ref<engine::Button> _buttonSend;
    engine::Ref<engine::Text> _charCount;
    engine::Ref<engine::InputField> _textInput;

    std::shared_ptr<User> _recipient;
    int _maxLength = 0;
    std::optional<int> _replyTo;
};
