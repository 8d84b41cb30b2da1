#include "social/gifts/ChickletFacebookGifts.h"

#include "core/contexts/Game.h"
#include "core/states/WhileIn.h"
#include "data/markup/MarrowenMLNode.h"
#include "data/tables/TypeSelect.h"
#include "engine/object/Register.h"
#include "engine/text/Text.h"
#include "server/commands/catalogue/SocialCommands.h"
#include "social/gifts/ModalFacebookGifts.h"
#include "social/network/SocialGraph.h"
#include "social/profile/ModalPlayerCard.h"
#include "ui/binding/TieInDispatcher.h"
#include "ui/modals/ModalStack.h"
#include "ui/rewards/MLDisplay.h"

using namespace engine;

struct ChickletFacebookGifts::StateAccepted : MonoState {
    void enter(const ValueMap &parameters) override {
        const auto gift = TypeSelect::Select("facebook_gifts", parameters["reward_id"]);
        if (!gift)
            return;
        stateDispatcher()->dispatch(ValueMap{{"payout", Value::of(gift->getMML("payout"))}});
        Game::WaitOneFrame(
            whileIn(*this, [this] { stateObject()->componentBelow<MLDisplay>()->aToB(nullptr, 1, 0, false); }));
    }
};

REGISTER(ChickletFacebookGifts, MonoChicklet) {
    field("_failedText", &ChickletFacebookGifts::_failedText).required();
    method("tapAcceptNC", &ChickletFacebookGifts::tapAcceptNC);
    method("tapName", &ChickletFacebookGifts::tapName);
    state<StateAccept>("StateAccept");
    state<StateAccepting>("StateAccepting");
    state<StateAccepted>("StateAccepted");
    state<StateFailed>("StateFailed");
}

TieInDataSource ChickletFacebookGifts::process(TieInDataSource data) {
    fbId = data.getString("sender_facebook_id");
    toState<StateAccept>();
    return data;
}

void ChickletFacebookGifts::tapAccept(std::function<void()> callback) {
    if (!isIn<StateAccept>()) {
        if (callback)
            callback();
        return;
    }
    toState<StateAccepting>();
    const std::string id = lastDataSource()->getString("id");
    ServerBase::FacebookGiftAccept(id, [self = Ref(this), id, callback](const ServerRequest::Ref &request) {
        // Also when the screen has gone: a gift that was paid isn't offered again.
        if (const auto code = request->parsed()["code"].integer();
            code == AnswerCode::Done || code == AnswerCode::NetworkGiftAccepted)
            SocialGraph::remove(id);
        if (self)
            self->showAnswer(request->parsed());
        if (callback)
            callback();
    });
}

void ChickletFacebookGifts::showAnswer(const Value &answer) {
    if (const auto dialog = object().componentAbove<ModalFacebookGifts>())
        dialog->addIdToGiftReturn(fbId);
    const auto code = answer["code"].integer();
    if (code == AnswerCode::Done) {
        toState<StateAccepted>({{"reward_id", answer["reward_id"]}});
        return;
    }
    _failedText->setKey(code == AnswerCode::NetworkGiftsEnough    ? "Source.TOO_MANY_GIFTS"
                        : code == AnswerCode::NetworkGiftAccepted ? "Source.NETWORK_GIFTS_OPENED_EARLIER"
                                                                  : "Source.GIFT_ERROR");
    toState<StateFailed>();
}

void ChickletFacebookGifts::tapName() {
    ModalStack::Show(ModalPlayerCard::Make(fbId, true, false));
}
