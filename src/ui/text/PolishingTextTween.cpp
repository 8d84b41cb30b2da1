#include "ui/text/PolishingTextTween.h"

#include "engine/object/Register.h"

using namespace engine;

REGISTER(PolishingTextTween, Component) {}
