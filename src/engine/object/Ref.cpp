/*
 * Defines the exception thrown when a reference is used whose object is gone.
 */
#include "engine/object/Ref.h"

namespace engine {

NullReference::NullReference() : std::runtime_error("NullReferenceException: the object doesn't exist (any more)") {}

NullReference::~NullReference() = default;

void NullReference::raise() {
    throw NullReference();
}

} // namespace engine
