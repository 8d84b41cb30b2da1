#include "postgame/payouts/PayoutHold.h"

#include "data/markup/Expressions.h"
#include "data/markup/MarrowenMLNode.h"
#include "engine/base/Log.h"
#include "postgame/payouts/ModalItemReceived.h"
#include "server/requests/CommandTraits.h"
#include "server/requests/HeldAnswers.h"

using namespace engine;

PayoutHold::PayoutHold() : _release(HeldAnswers::holdPayouts(10)) {}

ServerRequest::Callback PayoutHold::Answer(Payout payout, bool showFireworks, ServerRequest::Callback next) {
    return [=, hold = PayoutHold()](const ServerRequest::Ref &request) {
        const Payout granted = payout ? payout : Helpers::GetMML(request->parsed()["payout"]);
        if (!request->succeeded() || !granted || !guarded([&] { hold.present(granted, showFireworks); }))
            hold.release();
        if (next)
            next(request);
    };
}

PayoutHold::Payout PayoutHold::Granted(const ServerRequest &answer, const Payout &shown) {
    const Payout granted = Helpers::GetMML(answer.parsed()["payout"]);
    return granted ? granted : shown;
}

Ref<ModalItemReceived> PayoutHold::present(const Payout &payout, bool showFireworks) const {
    const auto dialog = ModalItemReceived::Make(payout, showFireworks);
    until(*dialog);
    return dialog;
}

void PayoutHold::until(MonoModal &dialog) const {
    if (const auto answered = ServerRequest::Answered(); answered && !CommandTraits::of(answered->method()).pays)
        log::error("the counters don't wait for this payout: CommandTraits must say that " + answered->method() +
                   " pays");
    dialog.then(nobody, _release);
}
