#pragma once

#include "engine/object/Ref.h"

#include <string>
#include <vector>

// Everything that moves by itself, as a whole: tweens, sequences and clips.
namespace engine::motion {

// Reaches the tweens on that very target and the sequences that were given it with `on`, but no sequence that merely
// has a step on it. Tweens of place, turn and size have the scene object as their target, those of looks the component.
void kill(const Ref<Object> &target);
void pause(const Ref<Object> &target);
void resume(const Ref<Object> &target);

// Stops what there is now; what begins later runs.
void pauseAll();
// What `pauseAll` stopped goes on.
void resumeAll();

// The tweens and sequences that run now, in the order of creation: "coin: WorldPosition, 40 %". For tests and reports.
std::vector<std::string> inWords();

// For the frame loop alone.
void step();
// For scene loads alone: ends, without callbacks, what belongs to the old scene.
void sceneEnds();

} // namespace engine::motion
