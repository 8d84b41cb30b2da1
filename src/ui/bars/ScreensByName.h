#pragma once

#include "ui/modals/StackableModal.h"

// Dialogs and screens by the names of their classes, each of which has registered a static `Make`: for tables that name
// one, and for the foundation, which knows no features.

// Whether there is such a class.
bool hasDialog(std::string_view className);
// Calls the `Make` that takes so many arguments. Null when there is none, and when it fails or declines.
engine::Ref<MonoModal> makeDialog(std::string_view className, const std::vector<engine::Value> &arguments = {});
// For a full screen of the game's own, which must exist: throws when it doesn't.
engine::Ref<StackableModal> makeScreen(std::string_view className, const std::vector<engine::Value> &arguments = {});
