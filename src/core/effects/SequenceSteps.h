#pragma once

#include "engine/audio/AudioClip.h"
#include "engine/motion/Sequence.h"
#include "engine/motion/Tween.h"
#include "ui/canvas/CanvasManager.h"

#include <string>

// Steps that the game's animations share, appended at the sequence's present end.
namespace Helpers {

void AppendSound(engine::Sequence &sequence, const std::string &path, float volume = 1, float pitch = 1,
                 bool forcePlay = false);
void AppendSound(engine::Sequence &sequence, const engine::Ref<engine::AudioClip> &clip, float volume = 1,
                 float pitch = 1, bool forcePlay = false);
inline void AppendCallback(engine::Sequence &sequence, engine::Owner owner, std::function<void()> callback) {
    sequence.call(std::move(owner), std::move(callback));
}
// The object moves onto the layer and stays where it is on the screen.
void AppendLayer(engine::Sequence &sequence, const engine::Ref<engine::SceneObject> &object,
                 CanvasManager::Layer layer);

// Grows or shrinks a rectangle in its place.
inline engine::Tween DOSizeDeltaFixed(const engine::Movable &target, glm::vec2 size, float duration) {
    return engine::resize(target, size, duration);
}

} // namespace Helpers
