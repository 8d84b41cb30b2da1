#pragma once

#include "engine/object/Object.h"

#include <concepts>
#include <stdexcept>

namespace engine {

// Somebody used an object that doesn't exist, or no longer does.
class NullReference : public std::runtime_error {
public:
    NullReference();
    ~NullReference() override;
    [[noreturn]] static void raise();
};

// A checked reference to a scene object, component or asset. It reads as none from the moment the object is destroyed;
// using it then throws NullReference. Cheap to copy, and good as a key.
template <class T> class Ref {
public:
    Ref() = default;
    Ref(std::nullptr_t) {}
    Ref(T *object) : _object(object), _handle(object ? object->handle() : Handle()) {}
    // For an interface of an object: the object's handle comes with it.
    Ref(T *object, Handle handle) : _object(object), _handle(handle) {}
    template <std::derived_from<T> Derived> Ref(const Ref<Derived> &other)
        : _object(other._object), _handle(other._handle) {}

    bool exists() const { return _handle.exists(); }
    explicit operator bool() const { return exists(); }

    T *operator->() const { return &**this; }
    T &operator*() const {
        if (!_handle.usable()) [[unlikely]]
            NullReference::raise();
        return *_object;
    }
    // None when the object doesn't exist. For the call at hand only: no raw pointer is kept across frames.
    T *get() const { return exists() ? _object : nullptr; }

    Handle handle() const { return _handle; }

    template <class Other> Ref<Other> as() const {
        return exists() ? Ref<Other>(dynamic_cast<Other *>(_object)) : nullptr;
    }

    friend bool operator==(const Ref &left, const Ref &right) {
        return left._handle == right._handle || (!left.exists() && !right.exists());
    }
    friend bool operator==(const Ref &ref, std::nullptr_t) { return !ref.exists(); }

private:
    template <class> friend class Ref;

    T *_object = nullptr;
    Handle _handle;
};

} // namespace engine

template <class T> struct std::hash<engine::Ref<T>> {
    std::size_t operator()(const engine::Ref<T> &ref) const { return std::hash<engine::Handle>()(ref.handle()); }
};
