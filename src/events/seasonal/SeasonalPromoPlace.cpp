/*
 * Keeps the lobby's promo in step with the event that runs. It looks once for each second of the
 * server's clock and builds a new promo only when the event's id changes. The advent calendar goes
 * before the rescue.
 */
#include "events/seasonal/SeasonalPromoPlace.h"

#include "core/time/ServerTime.h"
#include "engine/object/Register.h"
#include "events/seasonal/SeasonProgress.h"
#include "events/seasonal/SharedAdventPromo.h"
#include "events/seasonal/SharedCupidPromo.h"

using namespace engine;

REGISTER(SeasonalPromoPlace, Component) {}

// Null for a player who comes when the calendar has no day left: there is no tree to show.
static EventSync::EventRef adventOfPlayer() {
    const auto advent = EventSync::Current(EventType::SeasonalCalendar);
    // Without a calendar the subtype 0 only fills the gap, as the result is null on either way.
    const SeasonProgress progress(advent ? advent->subType() : 0);
    return progress.hasEnded() && progress.startTime() == 0 ? nullptr : advent;
}

void SeasonalPromoPlace::update() {
    if (const int now = ServerTime::Now(); std::exchange(_checkedAt, now) == now)
        return;
    const auto advent = adventOfPlayer();
    const auto event = advent ? advent : EventSync::Current(EventType::Rescue);
    // No event counts as id 0, which is also the initial value, so an empty place is left alone.
    if (const int id = event ? event->id() : 0; std::exchange(_eventId, id) == id)
        return;
    if (_promo)
        _promo->object().destroy();
    if (!event)
        return;
    if (advent)
        _promo = SharedAdventPromo::Make();
    else
        _promo = SharedCupidPromo::Make();
    _promo->object().setParent(&object(), false);
}
