#include "engine/input/Input.h"

namespace engine {

void Input::dispatch() {}

} // namespace engine
