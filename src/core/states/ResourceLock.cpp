/*
 * Keeps held keys and waiters in two lists, both in order of arrival. `obtain` tries
 * `obtainImmediate` and queues the request only when that gives nothing; `release` then serves the
 * queue while there is room. Taking a key from a holder frees no room, so waiters gain only from a
 * release.
 */
#include "core/states/ResourceLock.h"

#include <algorithm>

ResourceLock::KeyRef ResourceLock::handOut(float priority) {
    return _keys.emplace_back(std::make_shared<Key>(weak_from_this(), priority));
}

ResourceLock::KeyRef ResourceLock::obtainImmediate(float priority) {
    if (hasRoom())
        return handOut(priority);
    const auto least = std::ranges::min_element(_keys, {}, &Key::priority); // of equal ones the oldest
    // An equal priority is enough: with one key held at 2, a request of 2 takes it and one of 1
    // gets none.
    if (least == _keys.end() || (*least)->priority() > priority)
        return nullptr;
    // The copy keeps the old key alive past the erase. Its event comes last, so a handler finds
    // the new key already in place.
    const KeyRef victim = *least;
    _keys.erase(least);
    const KeyRef key = handOut(priority);
    victim->onInvalidated.raise();
    return key;
}

ResourceLock::Waiter ResourceLock::obtain(engine::Owner owner, std::function<void(const KeyRef &)> callback,
                                          float priority) {
    if (const KeyRef key = obtainImmediate(priority)) {
        callback(key);
        return nullptr;
    }
    return _waiters.emplace_back(
        std::make_shared<KeyWaiter>(KeyWaiter{std::move(owner), priority, std::move(callback)}));
}

void ResourceLock::stopWaiting(const Waiter &waiter) {
    std::erase(_waiters, waiter);
}

bool ResourceLock::acceptsKey(const KeyRef &key) const {
    return std::ranges::find(_keys, key) != _keys.end();
}

void ResourceLock::release(const Key &key) {
    std::erase_if(_keys, [&](const KeyRef &held) { return held.get() == &key; });
    // Done before the hand-out, or a free key could go to a waiter whose owner has gone.
    std::erase_if(_waiters, [](const Waiter &waiter) { return !waiter->owner.exists(); });
    while (hasRoom() && !_waiters.empty()) {
        const auto first = std::ranges::max_element(_waiters, {}, &KeyWaiter::priority); // of equal ones the oldest
        // Gone before it hears of its key, which it may release at once.
        const Waiter waiter = *first;
        _waiters.erase(first);
        const auto held = waiter->owner.hold();
        waiter->callback(handOut(waiter->priority));
    }
}

void ResourceLock::Key::release() {
    if (const auto lock = _lock.lock())
        lock->release(*this);
}
