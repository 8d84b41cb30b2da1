#include "ui/lists/ChickletHeader.h"

#include "engine/object/Register.h"

REGISTER(ChickletHeader, MonoChicklet) {}
