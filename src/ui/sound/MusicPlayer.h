#pragma once

#include "engine/audio/AudioSource.h"
#include "engine/object/Waiting.h"
#include "ui/sound/MusicPlayListDefinition.h"

// Plays one play list at a time, track after track, and fades from one list to the next. Screens seldom call it: a
// context has a `MusicPlayList`, a dialog its `_music`, any other object a `MusicPlayerComponent`. The player comes
// with the scene and outlives its loads, and so does the music. Without one, nothing is heard.
class MusicPlayer : public engine::Component {
    REGISTERED;

public:
    using PlayList = engine::Ref<MusicPlayListDefinition>;

    static engine::Ref<MusicPlayer> Singleton();
    static bool SingletonExists() { return Singleton().exists(); }
    static bool IsPlaying();

    // The player's switch, which the device remembers. Switched on again, the list begins anew.
    static bool Mute();
    static void setMute(bool mute);
    // The same for a while, such as that of an advertisement. It isn't remembered, and the switch stays as it is.
    static void setPause(bool pause);

    // A track has been downloaded; it plays if the music waits for it.
    static void TrackReady(const MusicPlayListDefinition::MusicTrack &track);

    // The first list starts at once, a later one when the music has faded out. With null, the track plays to its end
    // and none follows.
    void play(const PlayList &playList);
    const PlayList &currentPlaylist() const { return _currentPlaylist; }
    bool isPlaying() const { return _musicSource->isPlaying(); }

    void created() override;

private:
    MusicPlayListDefinition::MusicTrack &currentTrack() const { return (*_currentPlaylist)[_currentTrack]; }
    bool isSilenced() const { return _isPaused || Mute(); }
    void obeySwitches();
    void cancelWaits();
    void fadeIn();
    void playNextTrack();
    void playCurrentTrack();
    void startPlayback();
    void stopPlayback();

    engine::MixerGroup mixerGroup = engine::MixerGroup::Music;

    engine::Ref<engine::AudioSource> _musicSource; // on the same object
    bool _loops = false;                           // as the source was authored; holds for a list of one track
    PlayList _currentPlaylist;
    int _currentTrack = 0;
    bool _awaitsDownload = false;
    bool _isPaused = false;
    std::map<std::string, float> _brokeOff; // at so many seconds, by the piece's file
    engine::Delay _fadeInWait;
    engine::Delay _playNextTrackWait;
};
