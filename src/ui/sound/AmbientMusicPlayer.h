#pragma once

#include "engine/audio/AudioSource.h"

// Plays a clip beside the music, such as wind or crickets, until its object goes. The music's switch silences it; the
// music's fades don't. To repeat the clip, give the object an `<AudioSource loop="true"/>`.
class AmbientMusicPlayer : public engine::Component {
    REGISTERED;

public:
    void created() override;

private:
    engine::Ref<engine::AudioClip> ambientMusic;
    float volume = 1;
    engine::Ref<engine::AudioSource> source; // by default that of its object, which gets one if it has none
};
