#include "ui/animation/QuickTweenComponent.h"

#include "engine/object/Register.h"

REGISTER(QuickTweenComponent, engine::AuthoredTween) {}
