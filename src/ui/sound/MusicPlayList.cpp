/*
 * Decides whether the context's play list replaces the one the MusicPlayer has. That decision lies
 * in play(); the other two methods change the mode or the list first and then go through it.
 */
#include "ui/sound/MusicPlayList.h"

#include "core/contexts/Game.h"
#include "core/reporting/Logging.h"
#include "engine/object/Register.h"
#include "ui/sound/MusicPlayer.h"

using namespace engine;

REGISTER(MusicPlayList, Component) {
    field("playListDefinition", &MusicPlayList::playListDefinition);
    field("onContextStart", &MusicPlayList::onContextStart);
    method("play", &MusicPlayList::play);
    method("startIfNotPlaying", &MusicPlayList::startIfNotPlaying);
    method("updatePlaylist", &MusicPlayList::updatePlaylist);
}

Ref<MusicPlayList> MusicPlayList::OfContext() {
    const Ref<SceneObject> context = Game::Context();
    return context ? context->componentBelow<MusicPlayList>() : nullptr;
}

void MusicPlayList::play() {
    const Ref<MusicPlayer> player = MusicPlayer::Singleton();
    if (!player)
        return;
    // Null lets the current track run out with none after it, instead of cutting it off.
    if (onContextStart == OnContextStart::NoMusic)
        return player->play(nullptr);
    if (!playListDefinition)
        return Helpers::Log("Play list not defined in context module");
    // This is the list last given to the player, even if it is silenced now. Without one, any
    // remaining mode starts the music. If the lobby's list is current and is also this one,
    // PlayIfOtherPlaylistPlaying leaves it running; a dialog's list would be replaced.
    // PlayIfNothingElsePlaying leaves both alone.
    const MusicPlayer::PlayList current = player->currentPlaylist();
    if (!current || onContextStart == OnContextStart::AlwaysPlay ||
        (onContextStart == OnContextStart::PlayIfOtherPlaylistPlaying && current != playListDefinition))
        player->play(playListDefinition);
}

void MusicPlayList::startIfNotPlaying() {
    onContextStart = OnContextStart::PlayIfOtherPlaylistPlaying;
    play();
}

void MusicPlayList::updatePlaylist(const Ref<MusicPlayListDefinition> &definition) {
    // Stored before the start, because play() compares the current list with this field.
    playListDefinition = definition;
    startIfNotPlaying();
}
