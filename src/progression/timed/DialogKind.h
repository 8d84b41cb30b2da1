#pragma once

#include "engine/object/Ref.h"
#include "engine/value/Value.h"

#include <vector>

class MonoModal;

// Dialogs that a table names by their class, which registers a static method "Make".
namespace DialogKind {

// Calls the "Make" that has as many parameters. Null when there is none, or when it fails or returns no dialog.
engine::Ref<MonoModal> Make(std::string_view name, const std::vector<engine::Value> &arguments = {});

} // namespace DialogKind
