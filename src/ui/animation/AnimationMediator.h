#pragma once

#include "engine/base/Event.h"

#include <string>

// Brings the `QuickAnimation`s of a group into step.
namespace AnimationMediator {

// They restart together in the next frame, once however often they were asked.
void DispatchSyncronizeAnimations(const std::string &group);
engine::Event<std::string> &OnSyncronizeAnimations();

} // namespace AnimationMediator
