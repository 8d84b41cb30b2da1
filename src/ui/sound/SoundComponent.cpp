/*
 * Turns authored fields into calls of `SoundPlayer`. A `SoundEventData` picks one of its clips at
 * random, and the component plays one such event when it starts, one on a tap or when a toggle
 * goes on, and one when it is destroyed. Listeners are added only if there is a click sound to
 * play.
 */
#include "ui/sound/SoundComponent.h"

#include "core/contexts/Game.h"
#include "engine/object/Register.h"
#include "engine/ui/Button.h"
#include "engine/ui/Toggle.h"
#include "engine/value/Random.h"
#include "ui/sound/SoundPlayer.h"

using namespace engine;

REGISTER(SoundComponent::SoundEventData, Registered) {
    field("clips", &SoundEventData::clips);
    field("volumes", &SoundEventData::volumes);
    field("required", &SoundEventData::required);
}

REGISTER(SoundComponent, Component) {
    field("startSound", &SoundComponent::startSound);
    field("clickSound", &SoundComponent::clickSound);
    field("destroySound", &SoundComponent::destroySound);
}

void SoundComponent::SoundEventData::play() const {
    if (!isWanted())
        return;
    const auto index = std::size_t(Random::global().whole(0, std::ssize(clips)));
    // With three clips and the volumes 1 and 0.8, the third clip plays at 1.
    SoundPlayer::PlaySoundClip(clips[index], index < volumes.size() ? volumes[index] : 1);
}

void SoundComponent::created() {
    if (!clickSound.isWanted())
        return;
    // Nobody's, since what the tap does first may be to close the dialog.
    if (const auto button = object().component<Button>())
        button->click.listen(nobody, [sound = clickSound] { sound.play(); });
    if (const auto toggle = object().component<Toggle>())
        toggle->change.listen(nobody, [sound = clickSound](bool on) {
            if (on)
                sound.play();
        });
}

void SoundComponent::started() {
    // The sound is copied, since the component may be gone a frame later.
    if (startSound.isWanted())
        Game::WaitOneFrame([sound = startSound] { sound.play(); });
}

void SoundComponent::destroyed() {
    destroySound.play();
}
