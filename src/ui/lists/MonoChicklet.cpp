#include "ui/lists/MonoChicklet.h"

#include "engine/object/Register.h"

REGISTER(MonoChicklet, MonoStateMachine) {}

MonoChicklet::~MonoChicklet() = default;
