/*
 * Releases an object's handle when the object itself is destroyed.
 */
#include "engine/object/Object.h"

namespace engine {

Object::~Object() {
    _handle.release();
}

} // namespace engine
