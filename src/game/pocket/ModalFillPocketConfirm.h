#pragma once

#include "ui/modals/MonoModal.h"

class ChickletMLToken;

namespace engine {
class Text;
}

// Asks a player who leaves the refill dialog with empty pockets whether to fill them after all: every one, or as many
// as the player can afford. It buys nothing itself. The back key closes it without either action.
class ModalFillPocketConfirm : public MonoModal {
    REGISTERED;

public:
    using Action = std::function<void()>;

    // With nothing to offer, the cancel action runs at once, and the result is null.
    static engine::Ref<ModalFillPocketConfirm> Make(Action fillAction, Action cancelAction);

    void tapFill() { closeWith(_fillAction); }
    void tapCancel() { closeWith(_cancelAction); }

private:
    void closeWith(Action action);

    engine::Ref<ChickletMLToken> _priceToken;
    engine::Ref<engine::Text> _fillText;
    Action _fillAction;
    Action _cancelAction;
};
