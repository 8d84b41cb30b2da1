#pragma once

// Everything that moves by itself: tweens, sequences, clips. For the frame loop and scene loads alone.
namespace engine::motion {

void step();
// Ends, without callbacks, what belongs to the old scene.
void sceneEnds();

} // namespace engine::motion
