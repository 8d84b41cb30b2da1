/*
 * Starts a dialog's play list on the MusicPlayer directly and returns to the context's through its
 * MusicPlayList, which compares the two before it restarts anything.
 */
#include "ui/sound/Music.h"

#include "core/creation/Creation.h"
#include "ui/sound/MusicPlayList.h"
#include "ui/sound/MusicPlayer.h"

using namespace engine;

void Helpers::MusicStartNew(const Ref<MusicPlayListDefinition> &definition) {
    // While muted, the request is dropped and not stored, so the player keeps the list it had.
    if (definition && MusicPlayer::SingletonExists() && !MusicPlayer::Mute())
        MusicPlayer::Singleton()->play(definition);
}

void Helpers::MusicStartNew(std::string_view path) {
    if (path.empty())
        return;
    // The shared list and no copy of it: lists are told apart by identity.
    if (const auto definition = ResourceLoad<MusicPlayListDefinition>(path))
        MusicStartNew(definition);
    else
        log::warning("there is no play list " + std::string(path));
}

void Helpers::MusicRestartMain() {
    if (const Ref<MusicPlayList> main = MusicPlayList::OfContext())
        main->startIfNotPlaying();
}
