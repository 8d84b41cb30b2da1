#pragma once

#include "engine/audio/AudioClip.h"

#include <string>
#include <vector>

// A list of pieces of music: an asset in assets/playlists/, shared by all who name it. One piece alone repeats without
// a gap.
//
//     {"tracks": [{"clip": "music/table", "volume": 0.6, "resumes": true}], "shuffle": false}
class MusicPlayListDefinition : public engine::Object {
    REGISTERED;

public:
    // One piece, which came with the game or is downloaded when its turn comes.
    class MusicTrack : public engine::Registered {
        REGISTERED;

    public:
        engine::Ref<engine::AudioClip> playableClip() const { return _loadedClip ? _loadedClip : clip; }
        bool loadable() const;
        // Tells the music player when the clip is there.
        void loadTrack();

        engine::Ref<engine::AudioClip> clip;
        std::string loadClipFrom; // as `RemoteAudioLoader` takes it
        float fadeInTime = 2;
        float fadeOutTime = 2; // of the music before it
        float pitchPercent = 1;
        float volume = 1;
        bool resumes = false; // where it broke off the last time; for a piece alone

    private:
        friend class MusicPlayListDefinition;

        engine::Ref<MusicPlayListDefinition> _list;
        engine::Ref<engine::AudioClip> _loadedClip;
    };

    int trackCount() const { return int(tracks.size()); } // at least 1
    MusicTrack &operator[](int index) { return tracks.at(std::size_t(index)); }

    void fieldsWritten() override;

    bool shuffle = false;

private:
    std::vector<MusicTrack> tracks{1};
};
