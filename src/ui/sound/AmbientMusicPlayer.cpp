/*
 * Finds or adds an audio source as the component is created and starts the clip on it, unless the
 * music is muted at that moment.
 */
#include "ui/sound/AmbientMusicPlayer.h"

#include "engine/object/Register.h"
#include "ui/sound/MusicPlayer.h"

using namespace engine;

REGISTER(AmbientMusicPlayer, Component) {
    field("ambientMusic", &AmbientMusicPlayer::ambientMusic);
    field("volume", &AmbientMusicPlayer::volume);
    field("source", &AmbientMusicPlayer::source);
}

void AmbientMusicPlayer::created() {
    if (MusicPlayer::Mute())
        return;
    if (!source)
        source = object().component<AudioSource>();
    if (!source)
        source = object().add<AudioSource>();
    // The loop flag isn't among the values written, so it stays as the source was authored.
    source->group = MixerGroup::Ambience;
    source->clip = ambientMusic;
    source->volume = volume;
    source->play();
}
