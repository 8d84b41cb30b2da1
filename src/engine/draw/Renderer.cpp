#include "engine/draw/Renderer.h"

namespace engine {

void Renderer::draw() {}

} // namespace engine
