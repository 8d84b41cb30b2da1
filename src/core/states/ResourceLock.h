#pragma once

#include "engine/base/Event.h"

#include <functional>
#include <memory>
#include <vector>

// Hands out a limited number of keys to something shared. A request takes a key away from the least important holder,
// unless all are more important; then it waits for one to be released.
class ResourceLock : public std::enable_shared_from_this<ResourceLock> {
public:
    class Key;
    using KeyRef = std::shared_ptr<Key>;
    struct KeyWaiter {
        engine::Owner owner;
        float priority;
        std::function<void(const KeyRef &)> callback;
    };
    using Waiter = std::shared_ptr<const KeyWaiter>;

    explicit ResourceLock(int maxKeys) : _maxKeys(maxKeys) {}

    KeyRef obtainImmediate(float priority); // none when all are more important
    // Now or later. What waits is returned, for `stopWaiting`.
    Waiter obtain(engine::Owner owner, std::function<void(const KeyRef &)> callback, float priority);
    void stopWaiting(const Waiter &waiter);
    bool acceptsKey(const KeyRef &key) const; // whether it is still held

private:
    bool hasRoom() const { return int(_keys.size()) < _maxKeys; }
    KeyRef handOut(float priority);
    void release(const Key &key);

    int _maxKeys;
    std::vector<KeyRef> _keys;
    std::vector<Waiter> _waiters;
};

class ResourceLock::Key {
public:
    Key(std::weak_ptr<ResourceLock> lock, float priority) : _lock(std::move(lock)), _priority(priority) {}

    float priority() const { return _priority; }
    void release();

    engine::Event<> onInvalidated; // somebody more important has taken it

private:
    std::weak_ptr<ResourceLock> _lock;
    float _priority;
};
