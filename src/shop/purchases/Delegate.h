#pragma once

#include "engine/base/Log.h"
#include "engine/base/Owner.h"

#include <concepts>

// Who is told how a purchase goes, which may take minutes. A component passes `this`, and hears nothing once it has
// gone. A plain object passes its `shared_ptr`, and is kept until the purchase is over.
template <class Interface> class Delegate {
public:
    Delegate() = default;
    template <std::derived_from<Interface> T> Delegate(T *component) : _target(component), _owner(component) {}
    template <std::derived_from<Interface> T> Delegate(std::shared_ptr<T> object)
        : _target(object.get()), _kept(std::move(object)) {}
    template <std::derived_from<Interface> T> Delegate(const Delegate<T> &other)
        : _target(other._target), _owner(other._owner), _kept(other._kept) {}

    explicit operator bool() const { return _target && _owner.exists(); }

    // `tell(&IIAPDelegate::onTransactionFailed, reason)`. What the call throws is logged, and the purchase goes on.
    template <class Call, class... Arguments> void tell(Call call, const Arguments &...arguments) const {
        if (const Delegate held = *this)
            engine::guarded([&] { (held._target->*call)(arguments...); });
    }

private:
    template <class> friend class Delegate;

    Interface *_target = nullptr;
    engine::Owner _owner = engine::nobody;
    std::shared_ptr<Interface> _kept;
};
