/*
 * Every change builds a new list of entries and swaps it in, while a raise that is under way walks
 * the old one through its own shared pointer. A subscription and its entry share one flag: its
 * address finds the entry for removal, and its value tells a raise whether to skip the entry. The
 * subscription holds the list weakly, so it may outlive the event.
 */
#include "engine/base/Event.h"

#include <algorithm>

namespace engine {

HandlerList::HandlerList() : _entries(std::make_shared<Entries>()) {}

HandlerList::~HandlerList() = default;

void HandlerList::add(Entry entry) {
    auto next = std::make_shared<Entries>();
    next->reserve(_entries->size() + 1);
    // Entries whose owner has gone are left behind here, so dead handlers don't pile up under
    // repeated adding.
    for (const Entry &old : *_entries)
        if (old.owner.exists())
            next->push_back(old);
    next->push_back(std::move(entry));
    _entries = std::move(next);
}

void HandlerList::remove(const bool *wanted) {
    auto next = std::make_shared<Entries>(*_entries);
    std::erase_if(*next, [&](const Entry &entry) { return entry.wanted.get() == wanted; });
    _entries = std::move(next);
}

bool HandlerList::hasHandlers() const {
    return std::ranges::any_of(*_entries, [](const Entry &entry) { return entry.owner.exists(); });
}

Subscription Subscription::begin(std::shared_ptr<HandlerList> &list, Owner owner, std::shared_ptr<const void> handler) {
    if (!list)
        list = std::make_shared<HandlerList>();
    Subscription subscription;
    subscription._list = list;
    subscription._wanted = std::make_shared<bool>(true);
    list->add({std::move(owner), std::move(handler), subscription._wanted});
    return subscription;
}

Subscription &Subscription::operator=(Subscription &&other) noexcept {
    if (this != &other) {
        drop();
        _list = std::move(other._list);
        _wanted = std::move(other._wanted);
    }
    return *this;
}

Subscription::~Subscription() {
    drop();
}

void Subscription::end() {
    if (const auto list = _list.lock(); list && _wanted)
        list->remove(_wanted.get());
    // With the flag gone, a second call finds nothing to remove.
    _wanted.reset();
}

// Whoever held the subscription is going: its handler must not run any more, not even in a raise under way.
void Subscription::drop() {
    // This comes before `end`, which lets go of the flag. A running raise still has the entry in
    // its snapshot, so taking it off the list wouldn't stop it there.
    if (_wanted)
        *_wanted = false;
    end();
}

} // namespace engine
