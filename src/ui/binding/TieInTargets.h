#pragma once

#include "ui/binding/TieInReceiver.h"

#include <stdexcept>

// What each kind of `TieInReceiver` does with its value. A new kind is a member of `ApplyTo`, a function and a row of
// the table in the source.
namespace TieInTargets {

// A failure that has its own words for the log.
struct Mistake : std::runtime_error {
    using std::runtime_error::runtime_error;
};

// Throws, before anything has changed, when the value or the object doesn't fit.
void apply(TieInReceiver::ApplyTo kind, engine::SceneObject &object, const engine::Value &value);
// The class of the component that this kind writes into, if the object lacks it; else empty.
std::string_view missing(TieInReceiver::ApplyTo kind, const engine::SceneObject &object);

// Flags, numbers, and the words "true" and "false" in any letter case; nothing for any other value.
std::optional<bool> toFlag(const engine::Value &value);

} // namespace TieInTargets
