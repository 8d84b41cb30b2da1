#pragma once

#include "engine/base/Handle.h"
#include "engine/object/Registered.h"

namespace engine {

// What `Ref` can refer to: scene objects, components and assets. Ends by `destroy`, never by `delete`.
class Object : public Registered {
public:
    Object() : _handle(Handle::take()) {}
    Object(const Object &) = delete;
    Object &operator=(const Object &) = delete;
    ~Object() override;

    Handle handle() const { return _handle; }

protected:
    // From now on all references to this object read as none.
    void retire() const { _handle.retire(); }
    // The callbacks of its own destruction may still use it.
    void reopen() const { _handle.reopen(); }

private:
    Handle _handle;
};

} // namespace engine
