#pragma once

#include "ui/modals/StackableModal.h"

// Makes a feature's screen through the static `Make` that its class has registered, so that the bars need not know the
// features. Null when the screen declines to open; throws when there is no such class.
engine::Ref<StackableModal> makeScreen(std::string_view className, const std::vector<engine::Value> &arguments = {});
