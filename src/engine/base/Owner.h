#pragma once

#include "engine/base/Handle.h"

#include <memory>
#include <type_traits>

namespace engine {

struct Nobody {};
// The owner of a callback that runs whatever has happened to the screen. Such a callback captures values, not `this`.
inline constexpr Nobody nobody;

template <class T>
concept Shared = requires(const T &object) {
    object.weak_from_this();
};

// Whose callback it is: an engine object, a shared plain object, or nobody. Once the owner is gone, the callback is
// dropped without a word.
class Owner {
public:
    Owner(Nobody) : _kind(Kind::Nobody) {}
    Owner(Handle handle) : _kind(Kind::Engine), _handle(handle) {}
    template <class T>
    requires requires(const T &object) { object.handle(); }
    Owner(const T *object) : Owner(object->handle()) {}
    template <Shared T> Owner(const T *object) : _kind(Kind::Plain), _plain(object->weak_from_this()) {}
    template <class T> Owner(const std::shared_ptr<T> &object) : _kind(Kind::Plain), _plain(object) {}

    bool exists() const {
        return _kind == Kind::Nobody || (_kind == Kind::Engine ? _handle.exists() : !_plain.expired());
    }

    // Keeps a plain owner alive while its callback runs.
    std::shared_ptr<const void> hold() const { return _plain.lock(); }

    // The engine object, or none.
    Handle handle() const { return _handle; }

private:
    enum class Kind : unsigned char { Nobody, Engine, Plain };

    Kind _kind;
    Handle _handle;
    std::weak_ptr<const void> _plain;
};

} // namespace engine
