#pragma once

#include "core/start/BootStrapLayer.h"

// What the start-up does, one function for each operation. `end` is called once, whatever the data or a service says.
void startOperation(BootStrapLayer::Operation operation, std::function<void()> end);
