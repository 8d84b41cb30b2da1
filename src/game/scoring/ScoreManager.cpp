#include "game/scoring/ScoreManager.h"

#include "engine/object/Register.h"

using namespace engine;

REGISTER(ScoreManager, Component) {}
