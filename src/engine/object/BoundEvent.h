#pragma once

#include "engine/base/Event.h"
#include "engine/object/Ref.h"
#include "engine/value/Value.h"

#include <string>

namespace engine {

class Method;

// A listener that a template names: a method of an object, called with nothing, with a fixed value, or with the
// event's own value.
struct Binding {
    Ref<Object> target;
    const Method *method = nullptr;
    Value argument;
    bool passesEvent = false;

    void call(const Value &event) const;
};

// An event whose listeners can also be authored, as `click="#shop.tapBuy(3)"` or `change="#music.setVolume($)"`;
// several are separated by ";". Authored listeners run first.
template <class... Arguments> class BoundEvent : public Event<Arguments...> {
public:
    void raise(const Arguments &...arguments) const {
        if (!bindings.empty()) {
            Value event;
            if constexpr (sizeof...(Arguments) > 0)
                event = Value(std::get<0>(std::tie(arguments...)));
            const auto snapshot = bindings;
            for (const Binding &binding : snapshot)
                guarded([&] { binding.call(event); });
        }
        Event<Arguments...>::raise(arguments...);
    }

    bool hasHandlers() const { return !bindings.empty() || Event<Arguments...>::hasHandlers(); }

    std::vector<Binding> bindings;
};

} // namespace engine
