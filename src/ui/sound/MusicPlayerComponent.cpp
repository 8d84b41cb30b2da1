/*
 * Hands its play list over as it is created, in one of two ways. For its lifetime, the list goes
 * straight to the MusicPlayer, and destroyed() asks for the context's music again. As the main
 * track, it is stored in the context's MusicPlayList, where it stays after this object has gone.
 */
#include "ui/sound/MusicPlayerComponent.h"

#include "engine/object/Register.h"
#include "ui/sound/Music.h"
#include "ui/sound/MusicPlayList.h"
#include "ui/sound/MusicPlayer.h"

using namespace engine;

REGISTER(MusicPlayerComponent, Component) {
    field("playlist", &MusicPlayerComponent::playlist);
    field("playlistBehaviour", &MusicPlayerComponent::playlistBehaviour);
}

void MusicPlayerComponent::created() {
    if (!playlist || !MusicPlayer::SingletonExists())
        return;
    // Bypasses the context's MusicPlayList, whose own definition stays untouched for the return.
    if (playlistBehaviour == Behaviour::PlayDuringLifetime)
        return MusicPlayer::Singleton()->play(playlist);
    // As a part of a context's template it is created before that context is live.
    const Ref<MusicPlayList> above = object().componentAbove<MusicPlayList>();
    // The list above comes first, since OfContext() could still find that of the context before.
    if (const Ref<MusicPlayList> main = above ? above : MusicPlayList::OfContext())
        main->updatePlaylist(playlist);
}

void MusicPlayerComponent::destroyed() {
    if (playlistBehaviour == Behaviour::PlayDuringLifetime)
        Helpers::MusicRestartMain();
}
