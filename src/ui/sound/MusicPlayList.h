#pragma once

#include "engine/object/Component.h"

class MusicPlayListDefinition;

// The music of a context, which starts with it and comes back after a dialog's own:
//
//     <MusicPlayList playListDefinition="lobby" onContextStart="playIfOtherPlaylistPlaying"/>
class MusicPlayList : public engine::Component {
    REGISTERED;

public:
    enum class OnContextStart { AlwaysPlay, PlayIfNothingElsePlaying, PlayIfOtherPlaylistPlaying, NoMusic };

    // That of the live context; null when it has none.
    static engine::Ref<MusicPlayList> OfContext();

    // As `onContextStart` says.
    void play();
    // Both leave it at `PlayIfOtherPlaylistPlaying`.
    void startIfNotPlaying();
    void updatePlaylist(const engine::Ref<MusicPlayListDefinition> &definition);

    void created() override { play(); }

private:
    engine::Ref<MusicPlayListDefinition> playListDefinition;
    OnContextStart onContextStart = OnContextStart::AlwaysPlay;
};
