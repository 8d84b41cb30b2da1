#include "events/panels/SharedDoublePointsEvent.h"

#include "engine/object/Register.h"
#include "engine/text/Text.h"

REGISTER(SharedDoublePointsEvent, EventPanel) {
    field("_eventTitle", &SharedDoublePointsEvent::_eventTitle).required();
}
