#pragma once

#include "engine/audio/AudioClip.h"
#include "engine/audio/Mixer.h"
#include "engine/object/Component.h"

namespace engine {

class Voice;

// Plays one clip at a time, and keeps it after the end. The end comes when the clip's length has passed in the game's
// time, whether or not anybody hears it: also when it is muted, missing, or on a device without sound.
class AudioSource final : public Component {
    REGISTERED;

public:
    AudioSource();
    ~AudioSource() override;

    // From the beginning.
    void play();
    // From the middle of a long clip.
    void playFrom(float seconds);
    void stop();
    bool isPlaying() const { return _isPlaying; }
    float position() const { return _position; } // in the clip, in seconds

    Ref<AudioClip> clip;
    float volume = 1; // 0 to 1; more counts as 1
    float pitch = 1;  // the factor of speed and height
    bool loop = false;
    MixerGroup group = MixerGroup::Effects;

    // The clip has played to its end. A stopped or endless one never does.
    Event<> onEnd;

    void disabled() override { stop(); }

private:
    friend class Audio;

    void step(float seconds);
    void sound();
    float speed() const;

    Ref<AudioClip> _playing;
    std::unique_ptr<Voice> _voice; // none while the device isn't open, or when it has no place left
    float _position = 0;
    bool _isPlaying = false;
    bool _isKnown = false; // to Audio
};

} // namespace engine
