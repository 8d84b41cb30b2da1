#pragma once

#include "engine/value/Value.h"

// A component that takes a bound value itself: beside it stands `<TieInReceiver _applyTo="ITieInReceiver"/>`. It may
// throw on a value that it can't use; the receiver logs that.
class ITieInReceiver {
public:
    virtual void process(const engine::Value &value) = 0;

protected:
    ~ITieInReceiver() = default;
};
