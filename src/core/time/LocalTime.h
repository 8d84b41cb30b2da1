#pragma once

#include "core/time/AnchoredClock.h"
#include "engine/base/Time.h"

// The time since the game started, counted on from the moment at which the device's player signed in. Changing the
// device's clock doesn't touch it.
class LocalTime : public AnchoredClock<engine::Time::sinceStart> {};
