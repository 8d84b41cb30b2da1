/*
 * Shows the result of a past tournament from a letter to the player and lets its prize be
 * collected. The letter's metadata names the event, and the winners are fetched while the dialog
 * is loading; then everything is filled in at once. Collecting opens the attachment on the server,
 * and the answer replaces this dialog with the prize or with the reason for a refusal.
 */
#include "progression/tournaments/ModalPastResults.h"

#include "core/states/WhileIn.h"
#include "core/values/Formatting.h"
#include "data/markup/MarrowenMLNode.h"
#include "data/rows/MarrowenRow.h"
#include "data/tables/LocalizationLoader.h"
#include "engine/object/Register.h"
#include "engine/value/Convert.h"
#include "engine/value/Json.h"
#include "engine/value/Unicode.h"
#include "postgame/payouts/ModalItemReceived.h"
#include "postgame/payouts/PayoutHold.h"
#include "progression/tournaments/TierStanding.h"
#include "server/commands/catalogue/EventCommands.h"
#include "server/commands/catalogue/SocialCommands.h"
#include "ui/binding/TieInDispatcher.h"
#include "ui/dialogs/Asking.h"
#include "ui/dialogs/ModalMessage.h"
#include "ui/lists/MonoTray.h"
#include "ui/modals/GiveWay.h"
#include "ui/rewards/MLDisplay.h"

using namespace engine;

static constexpr int winnersShown = 3;
static constexpr int hour = 3600; // the letter is sent when the tournament's day is over

struct ModalPastResults::StateLoaded : ParentState<ModalPastResults> {
    void enter(const ValueMap &leaders) override {
        // The player's own result comes from the letter, the podium from the server's answer.
        dispatcher()->dispatch(_m->describe());
        _m->_gridWinners->fillWith(leaders["scores"].list());
        _m->_rewardDisplay->show(_m->_message->getMML("attachment"));
    }
};

struct ModalPastResults::StateLoading : ParentState<ModalPastResults> {
    void enter(const ValueMap &) override {
        // The answer counts only while this state lasts, so one that comes after the dialog has
        // moved on doesn't load it.
        const auto answered = whileIn(
            *this, [this](const ServerRequest::Ref &request) { toState<StateLoaded>(request->parsed().map()); });
        ServerBase::EventLeaders(convert::toInt32(_m->_meta["eventId"]), answered, 0, winnersShown, true, false);
    }
};

REGISTER(ModalPastResults, MonoModal) {
    field("_gridWinners", &ModalPastResults::_gridWinners).required();
    field("_rewardDisplay", &ModalPastResults::_rewardDisplay).required();
    method("tapCollect", &ModalPastResults::tapCollect);
    state<StateLoading>("StateLoading");
    state<StateLoaded>("StateLoaded");
}

Ref<ModalPastResults> ModalPastResults::Make(const std::shared_ptr<MarrowenRow> &message,
                                             std::function<void()> callback) {
    const auto dialog = open<ModalPastResults>("modal/modalPastResults");
    // The callback still runs when the dialog can't be opened, or a caller that waits for it would
    // never go on.
    if (!dialog) {
        callback();
        return nullptr;
    }
    dialog->then(nobody, std::move(callback));
    // The letter and its metadata must be in place before the loading state, which reads the
    // event's id as it enters.
    dialog->_message = message;
    dialog->_meta = json::decode(message->getString("metadata"));
    dialog->toState<StateLoading>();
    return dialog;
}

// Needs no server answer, since tier, score and rank were written into the metadata. The hour
// taken off the date moves a letter sent at ten past midnight to 23:10, and so to the day on which
// the tournament was played.
TieInDataSource ModalPastResults::describe() const {
    const TierStanding::Tier tier{.id = convert::toInt32(_meta["prize"])};
    return ValueMap{
        {"tierImage", tier.sprite()},
        {"tierName", tier.name()},
        {"score", Helpers::Grouped(convert::toInt64(_meta["score"]))},
        {"rank", Helpers::Grouped(convert::toInt64(_meta["rank"]))},
        {"date", unicode::upperFirst(Helpers::DateToHuman(_message->getDouble("send_time") - hour,
                                                          LocalizationLoader::GetLocalized("Source.WEEKDAY_DATE")))}};
}

void ModalPastResults::tapCollect() {
    // Before the loaded state the prize isn't on display yet, and a paused dialog is already
    // collecting.
    if (!isIn<StateLoaded>() || isPaused())
        return;
    // Paused before the command goes out, so that a second tap doesn't ask for the same attachment
    // again.
    interactabilityPause();
    const int id = _message->getInt("id");
    // The id and the prize are taken along as values, because the dialog and its letter may be
    // gone when the answer comes. The hold is made before the command is sent, and the answer
    // either presents the prize through it or releases it.
    const auto answered = [dialog = Ref(this), id, prize = _message->getMML("attachment"),
                           hold = PayoutHold()](const ServerRequest::Ref &request) {
        Ref<MonoModal> outcome;
        if (request->succeeded()) {
            outcome = hold.present(prize);
            // The letter is deleted only after its attachment was opened; after a refusal it
            // stays, and the prize with it.
            ServerBase::MessageDelete(id, nullptr);
        } else {
            hold.release();
            outcome = ModalMessage::Make(Asking::refusalOf(*request));
        }
        // The outcome is made even if this dialog has closed meanwhile; only the handing over
        // needs both.
        if (dialog)
            giveWay(*dialog, *outcome);
    };
    ServerBase::MessageOpenAttachment(id, answered);
}
