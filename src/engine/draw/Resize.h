#pragma once

#include "engine/draw/Texture.h"

namespace engine {

// The picture at another size, on any thread. Each new pixel is the average of the old ones that it covers.
Pixels resize(const Pixels &from, int width, int height);

} // namespace engine
