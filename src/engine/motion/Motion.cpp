#include "engine/motion/Motion.h"

namespace engine {

void motion::step() {}

void motion::sceneEnds() {}

} // namespace engine
