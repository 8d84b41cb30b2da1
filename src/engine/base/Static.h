#pragma once

#include <new>

namespace engine {

// One piece of process-wide state in the list that `resetAll` walks.
class StaticState {
public:
    StaticState(const StaticState &) = delete;
    StaticState &operator=(const StaticState &) = delete;

    // Puts all process-wide state back to the first moment of the process.
    static void resetAll();

protected:
    StaticState();
    ~StaticState() = default;

private:
    virtual void reset() = 0;

    StaticState *_next;
};

// Process-wide state that a test can put back to its first moment. Made on first use, so that it may be used while
// other sources still initialise theirs.
template <class T> class Static final : StaticState {
public:
    explicit Static(T (*make)() = [] { return T(); }) : _make(make) {}

    T &operator*() {
        if (!_made) {
            new (_storage) T(_make());
            _made = true;
        }
        return *std::launder(reinterpret_cast<T *>(_storage));
    }
    T *operator->() { return &**this; }

private:
    void reset() override {
        if (_made) {
            _made = false;
            std::launder(reinterpret_cast<T *>(_storage))->~T();
        }
    }

    T (*_make)();
    bool _made = false;
    alignas(T) unsigned char _storage[sizeof(T)];
};

} // namespace engine
