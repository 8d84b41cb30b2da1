#pragma once

#include "engine/base/Log.h"
#include "engine/base/Owner.h"

#include <algorithm>
#include <functional>
#include <memory>
#include <vector>

namespace engine {

// The place in an event's list that a subscription gives back.
class SubscriptionList {
public:
    virtual ~SubscriptionList() = default;
    virtual void remove(const void *handler) = 0;
};

// One handler's stay with an event. It ends with this object, unless it is released.
class [[nodiscard]] Subscription {
public:
    Subscription() = default;
    Subscription(std::weak_ptr<SubscriptionList> list, std::shared_ptr<bool> wanted)
        : _list(std::move(list)), _wanted(std::move(wanted)) {}
    Subscription(Subscription &&) noexcept = default;
    Subscription &operator=(Subscription &&other) noexcept {
        if (this != &other) {
            drop();
            _list = std::move(other._list);
            _wanted = std::move(other._wanted);
        }
        return *this;
    }
    ~Subscription() { drop(); }

    // Takes the handler away. In a raise that is under way it still has its turn.
    void end() {
        if (const auto list = _list.lock(); list && _wanted)
            list->remove(_wanted.get());
        _wanted.reset();
    }

    // The handler stays for as long as the event, or its owner.
    void release() { _wanted.reset(); }

    explicit operator bool() const { return _wanted && !_list.expired(); }

private:
    // Whoever held the subscription is going: its handler must not run any more, not even in a raise under way.
    void drop() {
        if (_wanted)
            *_wanted = false;
        end();
    }

    std::weak_ptr<SubscriptionList> _list;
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
        auto wanted = std::make_shared<bool>(true);
        if (!_list)
            _list = std::make_shared<List>();
        _list->add({std::move(owner), std::move(handler), wanted});
        return Subscription(_list, std::move(wanted));
    }

    // For a handler that stays until its owner has gone.
    void listen(Owner owner, Handler handler) { add(std::move(owner), std::move(handler)).release(); }

    void raise(const Arguments &...arguments) const {
        if (!_list || _list->entries->empty())
            return;
        const auto snapshot = _list->entries;
        for (const Entry &entry : *snapshot)
            if (*entry.wanted && entry.owner.exists()) {
                const auto held = entry.owner.hold();
                guarded([&] { entry.handler(arguments...); });
            }
    }

    bool hasHandlers() const {
        return _list && std::any_of(_list->entries->begin(), _list->entries->end(),
                                    [](const Entry &entry) { return entry.owner.exists(); });
    }

    void clear() { _list.reset(); }

private:
    struct Entry {
        Owner owner;
        Handler handler;
        std::shared_ptr<bool> wanted;
    };

    // Replaced as a whole at every change, so that a raise keeps walking the list it began with.
    struct List final : SubscriptionList {
        std::shared_ptr<const std::vector<Entry>> entries = std::make_shared<std::vector<Entry>>();

        void add(Entry entry) {
            auto next = std::make_shared<std::vector<Entry>>();
            next->reserve(entries->size() + 1);
            for (const Entry &old : *entries)
                if (old.owner.exists())
                    next->push_back(old);
            next->push_back(std::move(entry));
            entries = std::move(next);
        }

        void remove(const void *handler) override {
            auto next = std::make_shared<std::vector<Entry>>(*entries);
            std::erase_if(*next, [&](const Entry &entry) { return entry.wanted.get() == handler; });
            entries = std::move(next);
        }
    };

    std::shared_ptr<List> _list;
};

} // namespace engine
