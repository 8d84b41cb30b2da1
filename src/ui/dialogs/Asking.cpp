/*
 * Builds the callbacks that screens hand to questions and server commands. A callback holds a
 * `Ref` to its asker or button and tests it when the answer comes, since either may be gone by
 * then. Refusals are turned into text by `refusalOf` and shown in a `ModalMessage`. Two tables
 * outlast the single call: the refusal box that is open now, and the claims that still wait for
 * their answer.
 */
#include "ui/dialogs/Asking.h"

#include "contract/AnswerCode.h"
#include "engine/base/Static.h"
#include "engine/text/Translations.h"
#include "engine/ui/Control.h"
#include "server/commands/PriceCheck.h"
#include "ui/controls/ToggleStateButton.h"
#include "ui/dialogs/ModalConfirm.h"
#include "ui/dialogs/ModalMessage.h"

#include <map>

using namespace engine;

static Static<Ref<ModalMessage>> toldRefusal;                               // by `orMessage`, while it is open
static Static<std::map<std::string, std::vector<Asking::Answer>>> underWay; // by `once`

// `ModalMessage::Make` picks the layer without knowing the dialog. A dialog in the topmost layer
// would cover a message in a lower one, so the message is then moved up there.
static void tellInFrontOf(const Ref<MonoModal> &dialog, std::string_view text) {
    constexpr auto topMost = CanvasManager::Layer::TopMost;
    const auto message = ModalMessage::Make(text);
    if (dialog && dialog->object().isBelow(*CanvasManager::GetLayerQuiet(topMost)))
        TransformExtensions::SetCanvasLayer(message->object(), topMost);
}

void Asking::confirm(Component &asker, std::string_view question, std::function<void()> yes) {
    // No callback is given for a no, so that answer just closes the question.
    ModalConfirm::Make(question, nullptr, [asker = Ref(&asker), yes = std::move(yes)] {
        if (asker)
            yes();
    });
}

// The pause begins when this is called, not when the command is sent, so the returned callback has
// to be called for the dialog to take input again.
Asking::Answer Asking::successOrMessage(Component &asker, Answer succeeded, Answer refused, std::string refusalKey) {
    const auto dialog = asker.object().componentAbove<MonoModal>();
    const auto resume = dialog ? dialog->interactabilityPause() : nullptr;
    return [=, asker = Ref(&asker)](const ServerRequest::Ref &request) {
        // Comes before the test of the asker: the dialog must be released even if the cell that
        // asked is gone.
        if (resume)
            resume();
        if (!request->succeeded())
            tellInFrontOf(dialog, refusalOf(*request, refusalKey));
        if (const Answer &next = request->succeeded() ? succeeded : refused; next && asker)
            next(request);
    };
}

// A claimed prize has its own text, which goes before any key that the caller passed.
std::string Asking::refusalOf(const ServerRequest &request, std::string_view usualKey) {
    const bool isClaimed = request.parsed()["code"].integer() == AnswerCode::Claimed;
    return Translations::words(isClaimed ? "Source.CLAIMED" : PriceCheck::refusalKey(request, usualKey));
}

Asking::Answer Asking::orMessage(Answer answered) {
    return [answered = std::move(answered)](const ServerRequest::Ref &request) {
        if (answered)
            answered(request);
        // Two refusals in a row give one box: the second finds the first still open and is
        // dropped. Once that box is gone, the next refusal is told again.
        if (!request->succeeded() && !*toldRefusal)
            *toldRefusal = ModalMessage::Make(refusalOf(*request));
    };
}

// Two calls with "puzzle 7" before the answer send one command, and its answer goes to both in the
// order of the calls. They are called without a test for empty, so `answered` must be set, unlike
// in `orMessage`.
void Asking::once(const std::string &claim, Answer answered, const std::function<void(Answer)> &send) {
    std::vector<Answer> &waiting = (*underWay)[claim];
    waiting.push_back(std::move(answered));
    if (waiting.size() > 1)
        return;
    send([claim](const ServerRequest::Ref &request) {
        // The entry is taken out before the callbacks run, so that one of them may start the same
        // claim afresh and have it sent.
        const auto asked = underWay->extract(claim);
        for (const Answer &each : asked.mapped())
            each(request);
    });
}

// The button must already show its new value, as the old one is worked out as the opposite. Just
// switched on, it gives a `before` of false, and a refusal turns it off. That is done silently, or
// the listener would send another command.
Asking::Answer Asking::orSwitchBack(ToggleStateButton &button) {
    button.object().component<Control>()->setInteractable(false);
    return orMessage([button = Ref(&button), before = !button.toggleState()](const ServerRequest::Ref &request) {
        if (!button)
            return;
        button->object().component<Control>()->setInteractable(true);
        if (!request->succeeded())
            button->toggleStateSilent(before);
    });
}

void Asking::confirmAndSend(Component &asker, std::string_view question, std::function<void(Answer)> send,
                            Answer succeeded) {
    // The callback is made only after the yes, so the dialog isn't paused while the question is
    // open, and a no leaves nothing to resume. `confirm` has tested the asker by then, so `*asker`
    // is valid.
    confirm(asker, question, [=, asker = Ref(&asker)] { send(successOrMessage(*asker, succeeded)); });
}
