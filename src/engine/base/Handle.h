#pragma once

#include <cstddef>
#include <cstdint>
#include <functional>

namespace engine {

// The identity of an engine object. It outlives the object and tells at any time whether the object still exists.
class Handle {
public:
    Handle() = default;

    // Whether the object exists: false from the moment of its destruction.
    bool exists() const { return _slot && slots[_slot].generation == _generation; }

    // Whether the object may be used: also true while the callbacks of its own destruction run.
    bool usable() const { return exists() || (_slot && slots[_slot].closing == _generation); }

    // What stays the same for the object's whole life and after it; 0 for none.
    std::uint64_t identity() const { return (std::uint64_t(_slot) << 32) | _generation; }

    friend bool operator==(const Handle &, const Handle &) = default;

private:
    friend class Object;

    struct Slot {
        std::uint32_t generation;
        std::uint32_t closing;
    };

    static Handle take();
    void retire() const;  // from now on the object doesn't exist
    void reopen() const;  // its own destruction may use it
    void release() const; // its memory goes

    static Slot *slots;

    std::uint32_t _slot = 0;
    std::uint32_t _generation = 0;
};

} // namespace engine

template <> struct std::hash<engine::Handle> {
    std::size_t operator()(const engine::Handle &handle) const { return std::hash<std::uint64_t>()(handle.identity()); }
};
