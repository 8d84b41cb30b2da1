#pragma once

#include "ui/modals/StackableModal.h"

namespace engine {
class Button;
class Text;
} // namespace engine
class Alliance;
class MonoTray;

// What everybody may see of a club: its description, standing, members and trophies. A player without a club can join
// an open one from here.
class ModalAllianceCard : public StackableModal {
    REGISTERED;

public:
    static engine::Ref<StackableModal> Make(const std::string &clubId);

    void tapJoinClub();

private:
    struct StateLoading;
    struct StateActive;

    void show(const engine::Value &standing);
    bool takesThePlayer() const;

    engine::Ref<engine::Text> _clubDescriptionText;
    engine::Ref<MonoTray> _membersTray;
    engine::Ref<MonoTray> _gridTrophies;
    Object _buttonJoinClub;
    engine::Ref<engine::Button> _joinClub;

    std::string _clubId;
    std::shared_ptr<Alliance> _club;
};
