#include "events/seasonal/SeasonalPromoPlace.h"

#include "core/time/ServerTime.h"
#include "engine/object/Register.h"
#include "events/seasonal/SharedAdventPromo.h"
#include "events/seasonal/SharedCupidPromo.h"

using namespace engine;

REGISTER(SeasonalPromoPlace, Component) {}

void SeasonalPromoPlace::update() {
    if (const int now = ServerTime::Now(); std::exchange(_checkedAt, now) == now)
        return;
    const auto advent = EventSync::Current(EventType::SeasonalCalendar);
    const auto event = advent ? advent : EventSync::Current(EventType::Rescue);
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
