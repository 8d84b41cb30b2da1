#pragma once

#include "engine/base/Handle.h"

#include <concepts>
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

// The base of a shared plain object whose part is over before its memory goes: the state of a machine that was left, or
// the helper of a component that was destroyed. Its callbacks are dropped from that moment.
class Expiring {
public:
    virtual bool expired() const = 0;

protected:
    ~Expiring() = default;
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
    template <Shared T> Owner(const T *object) : Owner(object->weak_from_this(), object) {}
    template <class T> Owner(const std::shared_ptr<T> &object) : Owner(object, object.get()) {}

    bool exists() const {
        if (_kind == Kind::Plain)
            return !_plain.expired() && !(_expiring && _expiring->expired());
        return _kind == Kind::Nobody || _handle.exists();
    }

    // Keeps a plain owner alive while its callback runs.
    std::shared_ptr<const void> hold() const { return _plain.lock(); }

    // The engine object, or none.
    Handle handle() const { return _handle; }

private:
    enum class Kind : unsigned char { Nobody, Engine, Plain };

    template <class T> Owner(std::weak_ptr<const void> plain, const T *object)
        : _kind(Kind::Plain), _plain(std::move(plain)) {
        if constexpr (std::derived_from<T, Expiring>)
            _expiring = object;
    }

    Kind _kind;
    Handle _handle;
    std::weak_ptr<const void> _plain;
    const Expiring *_expiring = nullptr; // the same object
};

} // namespace engine
