#pragma once

#include "ui/modals/StackableModal.h"

namespace engine {
class InputField;
}
class ListLoader;

// Where a player without a club looks for one, by its name or passcode, or goes on to found one. It opens with the
// server's suggestions.
class ModalAllianceSearch : public StackableModal {
    REGISTERED;

public:
    static engine::Ref<StackableModal> Make();

    void tapSearch();
    void tapCreate();
    // The screen takes no input while a join is under way.
    void joiningClub(bool joining);

private:
    void search(const std::string &query);
    void onResults(const engine::Value &answer);

    engine::Ref<ListLoader> _tray;
    engine::Ref<engine::InputField> _input;
    std::function<void()> _endPause;
};
