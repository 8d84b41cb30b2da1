#pragma once

#include "ui/binding/IDispatchInterceptor.h"
#include "ui/controls/ToggleStateButton.h"
#include "ui/lists/MonoChicklet.h"

// One friend in `ModalFacebookFriendSelect`, with a box to tick. The picker keeps the choice; the cell only shows it.
class ChickletFacebookFriendSelect : public MonoChicklet, public IDispatchInterceptor {
    REGISTERED;

public:
    TieInDataSource process(TieInDataSource data) override;

    bool toggle() const { return _toggle->toggleState(); }
    void setToggle(bool chosen) { _toggle->toggleStateSilent(chosen); }
    auto &onToggled() { return _toggle->onToggleStateChanged; } // by the player

private:
    engine::Ref<ToggleStateButton> _toggle;
    std::string _id;
};
