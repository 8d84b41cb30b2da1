#pragma once

#include "engine/base/Static.h"
#include "engine/object/Waiting.h"

#include <functional>
#include <memory>
#include <utility>

// The services that a phone, a store or a network offers to the game. Each is one narrow class. Used as it is, it
// stands in for the service on a device that has none: it always answers, in a later frame, with what its public
// fields say, and notes what it was asked. A phone's build derives the real one from it and puts it in its place.
namespace engine {

// Where the game finds a service: `Service<VideoAds>::get().show(…)`.
template <class T> class Service {
public:
    static T &get() {
        if (!*_current)
            *_current = std::make_unique<T>();
        return **_current;
    }
    static void use(std::unique_ptr<T> service) { *_current = std::move(service); }

private:
    static inline Static<std::unique_ptr<T>> _current;
};

// What a stand-in says, as late as a real service would.
template <class... Arguments, class... Values>
void answerLater(Owner owner, std::function<void(Arguments...)> callback, Values... values) {
    if (callback)
        after(0, std::move(owner),
              [callback = std::move(callback), ... values = std::move(values)] { callback(values...); });
}

} // namespace engine
