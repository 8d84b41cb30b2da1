/*
 * Starts particle systems, and counts the calls under way for each so that only the last to end
 * stops the emission.
 */
#include "core/effects/Particles.h"

#include "core/contexts/Game.h"
#include "engine/base/Static.h"
#include "engine/object/Waiting.h"

#include <unordered_map>

using namespace engine;

static Static<std::unordered_map<Ref<ParticleSystem>, int>> emissions; // that are under way

void Helpers::EmitFor(const Ref<ParticleSystem> &system, float duration) {
    ++(*emissions)[system];
    system->setEmits(true);
    system->play();
    // Calls of 3 seconds made at 0 and 1 end at 3, leaving a count of 1, and at 4, when emission
    // stops.
    const auto end = [system] {
        if (--(*emissions)[system] > 0)
            return;
        emissions->erase(system);
        if (system)
            system->setEmits(false);
    };
    after(duration, nobody, end);
}

void Helpers::PlayParticles(const std::vector<Ref<ParticleSystem>> &systems) {
    for (const auto &system : systems)
        system->stop();
    for (const auto &system : systems)
        system->play();
}
