#pragma once

#include "engine/base/Log.h"
#include "engine/base/Owner.h"

#include <functional>
#include <memory>
#include <vector>

namespace engine {

// The handlers of one event, in the order of adding. Replaced as a whole at every change, so that a raise keeps walking
// the entries it began with. The same for all events, whatever they pass on: that keeps the sources quick to compile.
class HandlerList {
public:
    struct Entry {
        Owner owner;
        std::shared_ptr<const void> handler;
        std::shared_ptr<bool> wanted;
    };
    using Entries = std::vector<Entry>;

    HandlerList();
    ~HandlerList();

    const std::shared_ptr<const Entries> &entries() const { return _entries; }
    void add(Entry entry);
    void remove(const bool *wanted);
    bool hasHandlers() const;

private:
    std::shared_ptr<const Entries> _entries;
};

// One handler's stay with an event. It ends with this object, unless it is released.
class [[nodiscard]] Subscription {
public:
    Subscription() = default;
    // The list is made for its first handler.
    static Subscription begin(std::shared_ptr<HandlerList> &list, Owner owner, std::shared_ptr<const void> handler);
    Subscription(Subscription &&) noexcept = default;
    Subscription &operator=(Subscription &&other) noexcept;
    ~Subscription();

    // Takes the handler away. In a raise that is under way it still has its turn.
    void end();

    // The handler stays for as long as the event, or its owner.
    void release() { _wanted.reset(); }

    explicit operator bool() const { return _wanted && !_list.expired(); }

private:
    void drop();

    std::weak_ptr<HandlerList> _list;
    std::shared_ptr<bool> _wanted;
};

// Something that happens, and who wants to know. Handlers run in the order of adding; each may add and remove
// handlers, or destroy anything, while the event is raised: a raise reaches those who were there when it began.
template <class... Arguments> class Event {
public:
    using Handler = std::function<void(Arguments...)>;

    Event() = default;
    // Handlers belong to one event: a copied screen object starts without them.
    Event(const Event &) {}
    Event &operator=(const Event &) { return *this; }

    // For a handler that can be taken away again.
    Subscription add(Owner owner, Handler handler) {
        return Subscription::begin(_list, std::move(owner), std::make_shared<const Handler>(std::move(handler)));
    }

    // For a handler that stays until its owner has gone.
    void listen(Owner owner, Handler handler) { add(std::move(owner), std::move(handler)).release(); }

    void raise(const Arguments &...arguments) const {
        if (!_list || _list->entries()->empty())
            return;
        const auto snapshot = _list->entries();
        for (const HandlerList::Entry &entry : *snapshot)
            if (*entry.wanted && entry.owner.exists()) {
                const auto held = entry.owner.hold();
                guarded([&] { (*static_cast<const Handler *>(entry.handler.get()))(arguments...); });
            }
    }

    bool hasHandlers() const { return _list && _list->hasHandlers(); }

    void clear() { _list.reset(); }

private:
    std::shared_ptr<HandlerList> _list;
};

} // namespace engine
