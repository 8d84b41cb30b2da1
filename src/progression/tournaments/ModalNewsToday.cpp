/*
 * Shows the running solo tournament by joining three sources: the event from the schedule, its
 * theme row, and the payout of its first reward tier. Make opens the dialog and enters the loading
 * state, which passes straight on to the loaded one; that state gathers the data and then renews
 * the countdown each frame.
 */
#include "progression/tournaments/ModalNewsToday.h"

#include "core/values/Formatting.h"
#include "data/markup/MarrowenMLNode.h"
#include "data/tables/TypeSelect.h"
#include "engine/object/Register.h"
#include "engine/object/Waiting.h"
#include "engine/text/Text.h"
#include "events/schedule/EventSync.h"
#include "ui/binding/TieInDispatcher.h"

using namespace engine;

// The best tier is the one with the lowest "cohort_min" in the tournament's reward group. Null
// when the table is missing or the group has no rows.
static std::shared_ptr<TypeRow> firstTierOf(const EventSync::Event &tournament) {
    const auto table = TypeSelect::Select("tiered_rewards");
    if (!table)
        return nullptr;
    const auto tiers = table->where("group_id", "=", tournament.type()->getInt("reward_id"))->sort("cohort_min");
    return tiers.empty() ? nullptr : tiers.front();
}

struct ModalNewsToday::StateLoaded : ParentState<ModalNewsToday> {
    void enter(const ValueMap &) override {
        _event = EventSync::Current(EventType::SoloTournament);
        const auto tier = _event ? firstTierOf(*_event) : nullptr;
        if (!tier) {
            // This runs inside Make, so the closing waits until Make has returned the dialog to
            // its caller.
            after(0, _m.get(), [dialog = _m] { dialog->close(); });
            return;
        }
        // The theme's row is the base, and the payout is added to it, so that one dispatch fills
        // the whole dialog.
        TieInDataSource news(TypeSelect::Select("solo_themes", _event->subType()));
        news.set("payout", tier->getMML("payout"));
        dispatcher()->dispatch(news);
        // Sets the time along with the rest, before the first regular frame.
        onFrame();
    }
    // Frames may still come between a missing event and the closing, hence the check.
    void onFrame() override {
        if (_event)
            _m->_timeLeft->setText(Helpers::TimeToHuman(_event->timeLeft(), 2, true));
    }

    EventSync::EventRef _event;
};

// The schedule is always at hand, so there is nothing to wait for.
struct ModalNewsToday::StateLoading : MonoState {
    void enter(const ValueMap &) override { toState<StateLoaded>(); }
};

REGISTER(ModalNewsToday, MonoModal) {
    field("_timeLeft", &ModalNewsToday::_timeLeft).required();
    method("Make", &ModalNewsToday::Make);
    method("tapJoin", &ModalNewsToday::tapJoin);
    state<StateLoading>("StateLoading");
    state<StateLoaded>("StateLoaded");
}

Ref<ModalNewsToday> ModalNewsToday::Make() {
    const auto dialog = open<ModalNewsToday>("modal/modalNewsToday");
    // Opening may give null, which is passed on to the caller.
    if (dialog)
        dialog->toState<StateLoading>();
    return dialog;
}
