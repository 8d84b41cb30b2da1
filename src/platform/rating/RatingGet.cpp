#include "platform/rating/RatingGet.h"

#include "engine/object/Register.h"

using namespace engine;

REGISTER(RatingGet, Component) {}
