#pragma once

#include "engine/draw/ParticleSystem.h"

#include <vector>

namespace Helpers {

// Emits for that many seconds. Calls that overlap keep the system emitting until the last of them is over.
void EmitFor(const engine::Ref<engine::ParticleSystem> &system, float duration);

// From their beginning, all together.
void PlayParticles(const std::vector<engine::Ref<engine::ParticleSystem>> &systems);

} // namespace Helpers
