/*
 * Makes the mark at the end of a stretch a required field.
 */
#include "postgame/minigames/ChickletQuickDrawNotch.h"

#include "engine/object/Register.h"

REGISTER(ChickletQuickDrawNotch, MonoChicklet) {
    field("_notch", &ChickletQuickDrawNotch::_notch).required();
}
