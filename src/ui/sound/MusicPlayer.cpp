/*
 * Keeps one current list and track and drives a single audio source with them. A new list goes
 * through play(), which starts it directly or waits for a fade-out and then calls fadeIn(). Both
 * ways lead to playCurrentTrack(), which either starts the clip or waits for TrackReady(). Lists
 * of several tracks go on through a timer set in startPlayback(). Whatever changes the course
 * cancels the pending waits first, so that an old timer or download can't interfere.
 */
#include "ui/sound/MusicPlayer.h"

#include "engine/base/Static.h"
#include "engine/object/Register.h"
#include "engine/value/Random.h"
#include "ui/sound/MusicPlayList.h"
#include "ui/sound/OnlyPlayer.h"
#include "ui/sound/SoundSwitch.h"

using namespace engine;

namespace {

Static<Ref<MusicPlayer>> live;
constexpr SoundSwitch music{"musicMute", "MusicVolume"};

} // namespace

REGISTER(MusicPlayer, Component) {
    field("mixerGroup", &MusicPlayer::mixerGroup);
    property("Mute", &MusicPlayer::Mute, &MusicPlayer::setMute);
}

void MusicPlayer::created() {
    // A second player is being destroyed here and must not set up a source.
    if (!becomeOnlyPlayer(*this, *live))
        return;
    _musicSource = object().component<AudioSource>();
    if (!_musicSource)
        _musicSource = object().add<AudioSource>();
    _musicSource->group = mixerGroup;
    // Remembered because startPlayback() and play() overwrite the source's own flag.
    _loops = _musicSource->loop;
}

Ref<MusicPlayer> MusicPlayer::Singleton() {
    return *live;
}

bool MusicPlayer::IsPlaying() {
    return *live && (*live)->isPlaying();
}

bool MusicPlayer::Mute() {
    return music.isMuted();
}

void MusicPlayer::setMute(bool mute) {
    // Setting the same value again would otherwise restart the list through obeySwitches().
    if (mute == Mute())
        return;
    music.setMuted(mute);
    if (*live)
        (*live)->obeySwitches();
}

void MusicPlayer::setPause(bool pause) {
    if (!*live)
        return;
    (*live)->_isPaused = pause;
    (*live)->obeySwitches();
}

void MusicPlayer::obeySwitches() {
    music.setSilent(isSilenced());
    // Before either branch: a pending fade or next track would break the silence, or start a
    // second time beside fadeIn().
    cancelWaits();
    if (isSilenced())
        stopPlayback();
    else
        fadeIn();
}

void MusicPlayer::cancelWaits() {
    _fadeInWait.cancel();
    _playNextTrackWait.cancel();
    // The download itself isn't stopped; its answer is ignored.
    _awaitsDownload = false;
}

void MusicPlayer::play(const PlayList &playList) {
    _currentPlaylist = playList;
    _currentTrack = 0;
    cancelWaits();
    if (!playList) {
        // A lone track may be looping, and would then not come to its end.
        _musicSource->loop = false;
    } else if (_musicSource->clip) {
        // Index 0 of the new list already, so the new list's first track sets how long the old
        // music takes to fade.
        const float seconds = currentTrack().fadeOutTime;
        Mixer::toSnapshot("TransitionMusicOff", seconds);
        _fadeInWait = after(seconds, this, [this] { fadeIn(); });
    } else if (playList->shuffle) {
        playNextTrack();
    } else {
        playCurrentTrack();
    }
}

void MusicPlayer::fadeIn() {
    if (_currentPlaylist) {
        // One before the first, so that playNextTrack() arrives at (-1 + 1) % count = 0. It must
        // not be read as a track before that.
        _currentTrack = -1;
        Mixer::toSnapshot("TransitionMusicOff", 0); // the player's switch has left the music at its full volume
        playNextTrack();
        // After playNextTrack(), since with shuffle the track whose fade time counts is known just
        // then.
        Mixer::toSnapshot("TransitionMusicOn", currentTrack().fadeInTime);
    } else if (const Ref<MusicPlayList> ofContext = MusicPlayList::OfContext()) {
        ofContext->play();
    }
}

void MusicPlayer::playNextTrack() {
    if (!_currentPlaylist)
        return;
    const int count = _currentPlaylist->trackCount();
    // In order, the last of three tracks is followed by (2 + 1) % 3 = 0. A shuffled draw takes no
    // notice of the current track, so the same one may come twice.
    _currentTrack = _currentPlaylist->shuffle ? int(Random::global().whole(0, count)) : (_currentTrack + 1) % count;
    playCurrentTrack();
}

void MusicPlayer::playCurrentTrack() {
    stopPlayback(); // or the old music would fade in again while the new one is missing
    // Set before loadTrack(), as an answer that came during that call would otherwise be ignored.
    _awaitsDownload = currentTrack().loadable();
    if (_awaitsDownload)
        currentTrack().loadTrack();
    else
        startPlayback();
}

void MusicPlayer::TrackReady(const MusicPlayListDefinition::MusicTrack &track) {
    const Ref<MusicPlayer> player = *live;
    // Compared by address, so a late download of a track that is no longer current has no effect.
    // The flag is tested first: it is set just while there is a current list, which currentTrack()
    // needs.
    if (player && player->_awaitsDownload && &track == &player->currentTrack()) {
        player->_awaitsDownload = false;
        player->startPlayback();
    }
}

void MusicPlayer::startPlayback() {
    const MusicPlayListDefinition::MusicTrack &track = currentTrack();
    const Ref<AudioClip> clip = track.playableClip();
    if (!clip)
        return;
    if (_musicSource->clip && !_musicSource->clip->isPreloaded())
        _musicSource->clip->unload();
    _musicSource->clip = clip;
    // The clip is entered but not heard. When the sound returns, obeySwitches() begins the list
    // anew.
    if (isSilenced())
        return;
    const bool isAlone = _currentPlaylist->trackCount() == 1;
    // At pitch 1 this is the clip's length. A clip of 100 seconds at pitch 1.1 waits 90, close to
    // the 90.9 of 100 / 1.1. A lone track needs no timer, as it loops in the source.
    if (!isAlone)
        _playNextTrackWait = after((2 - track.pitchPercent) * clip->length(), this, [this] { playNextTrack(); });
    Mixer::setParameter("MusicPitch", track.pitchPercent);
    _musicSource->volume = track.volume;
    _musicSource->loop = _loops && isAlone;
    // A piece without an entry gets 0 from the map and so starts at its beginning.
    _musicSource->playFrom(isAlone && track.resumes ? _brokeOff[clip->origin().path] : 0);
}

void MusicPlayer::stopPlayback() {
    // The position has to be read before stop(), and while the source still holds the clip it
    // belongs to.
    if (_musicSource->isPlaying())
        _brokeOff[_musicSource->clip->origin().path] = _musicSource->position();
    _musicSource->stop();
}
