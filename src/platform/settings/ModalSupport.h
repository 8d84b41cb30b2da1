#pragma once

#include "ui/modals/StackableModal.h"

namespace engine {
class DropDown;
class InputField;
class ScrollView;
class Text;
} // namespace engine

// The form in which a player writes to support; it becomes a ticket on the game server. Push it on the modal stack. The
// loading screen opens it too, before there is a stack, a player or a table: it then has a close button of its own.
class ModalSupport : public StackableModal {
    REGISTERED;

public:
    static engine::Ref<ModalSupport> Make();

    void tapIssueDropdown(int index) { _issueId = index + 1; }
    void messageEdited();
    void tapSend();
    void tapFAQ();
    void tapClose() { leave(); }

private:
    static constexpr int noIssue = -1;

    void fillForm();
    void sendTicket();

    engine::Ref<engine::InputField> _email;
    engine::Ref<engine::InputField> _subject;
    engine::Ref<engine::DropDown> _issue;
    engine::Ref<engine::InputField> _message;
    engine::Ref<engine::ScrollView> _messageScroll;
    engine::Ref<engine::Text> _charactersRemaining;
    Object _closeButton;
    int _issueId = 1; // a place in the table "support_categories", from 1
    int _minSubjectLength = 1;
    int _minMessageLength = 1;
    bool _buttonLock = false; // a ticket is on its way
};
