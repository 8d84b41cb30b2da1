/*
 * Adds sounds and changes of layer to a sequence as calls that run when it gets there.
 */
#include "core/effects/SequenceSteps.h"

#include "ui/sound/SoundPlayer.h"

using namespace engine;

void Helpers::AppendSound(Sequence &sequence, const std::string &path, float volume, float pitch, bool forcePlay) {
    // The step holds copies of its arguments, since it runs after this function has returned.
    sequence.call(nobody, [=] { SoundPlayer::PlaySound(path, volume, pitch, forcePlay); });
}

void Helpers::AppendSound(Sequence &sequence, const Ref<AudioClip> &clip, float volume, float pitch, bool forcePlay) {
    sequence.call(nobody, [=] { SoundPlayer::PlaySoundClip(clip, volume, pitch, forcePlay); });
}

void Helpers::AppendLayer(Sequence &sequence, const Ref<SceneObject> &object, CanvasManager::Layer layer) {
    // This step belongs to the object it moves, the sounds to nobody.
    sequence.call(object.get(), [object, layer] { TransformExtensions::SetCanvasLayer(*object, layer, true); });
}
