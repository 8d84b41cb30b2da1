#include "postgame/prizes/FreePrize.h"

#include "core/contexts/Game.h"
#include "data/markup/Expressions.h"
#include "data/markup/MarrowenMLNode.h"
#include "data/player/User.h"
#include "engine/object/Register.h"
#include "postgame/payouts/ModalItemReceived.h"
#include "postgame/payouts/PayoutHold.h"
#include "ui/dialogs/Asking.h"

using namespace engine;

REGISTER(FreePrize, MonoStateMachine) {
    method("tapCollect", &FreePrize::tapCollect);
    state<StateNotReady>("StateNotReady");
    state<StateReady>("StateReady");
    state<StateCollecting>("StateCollecting");
}

void FreePrize::started() {
    // The row comes late when somebody else holds the answers back too.
    listen(Game::Me()->personal()->onUpdate, [this](const auto &) {
        if (!isIn<StateCollecting>())
            detectState();
    });
    detectState();
}

void FreePrize::detectState() {
    if (isReady()) {
        if (!isIn<StateReady>())
            toState<StateReady>();
    } else {
        toState<StateNotReady>();
        showCountdown();
    }
}

void FreePrize::tapCollect() {
    if (!isIn<StateReady>())
        return;
    toState<StateCollecting>();
    const auto answered = [self = Ref(this), hold = PayoutHold()](const ServerRequest::Ref &request) {
        if (self && request->succeeded()) {
            hold.present(Helpers::GetMML(request->parsed()["payout"]))->then(self.get(), [self] {
                self->detectState();
            });
            return;
        }
        if (self)
            self->refused();
        hold.release();
        if (self)
            self->detectState();
    };
    collect(Asking::orMessage(answered));
}
