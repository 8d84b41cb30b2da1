#pragma once

#include "engine/object/Ref.h"
#include "server/requests/ServerRequest.h"

class MarrowenML;
class ModalItemReceived;
class MonoModal;

// Holds back what a command pays until the player has seen it, so that the counters change when the icons land and not
// before. All other answers pass, but for rows that the payment changes too. `CommandTraits` names the commands that
// pay; one line does it all:
//
//     ServerBase::ShopBuy(id, PayoutHold::Answer(item->getMML("payout"), true, Asking::successOrMessage(*this, …)));
//
// Where more happens on the way, construct one before the command is sent, and end it with one of its three methods.
// Copies are the same hold. After ten seconds it ends by itself, whatever has happened.
class PayoutHold {
public:
    using Payout = std::shared_ptr<MarrowenML>;

    // Begins a hold, and gives the callback for one command: a success presents the payout, or with null the one in
    // the answer's "payout"; anything else releases. Then `next` gets the answer.
    static ServerRequest::Callback Answer(Payout payout = nullptr, bool showFireworks = false,
                                          ServerRequest::Callback next = nullptr);

    // What the answer says was paid, or else what the player was shown: after a payment or a video nothing is refused,
    // and the tables may have changed meanwhile.
    static Payout Granted(const ServerRequest &answer, const Payout &shown);

    PayoutHold();

    // Opens the payout dialog, and holds until that has gone.
    engine::Ref<ModalItemReceived> present(const Payout &payout, bool showFireworks = false) const;
    // The same for another dialog that shows the payout, such as a message.
    void until(MonoModal &dialog) const;
    void release() const { _release(); }

private:
    std::function<void()> _release;
};
