#include "engine/audio/Audio.h"

namespace engine {

void Audio::step() {}

} // namespace engine
