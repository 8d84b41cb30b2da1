/*
 * Ties two switches and the choice of a piece to the global sound and music players. The players
 * hold the mute flags, which read the opposite way: a switch that is on means not muted.
 */
#include "dev/SoundPage.h"

#include "engine/object/Register.h"
#include "engine/object/Resources.h"
#include "ui/controls/ToggleStateButton.h"
#include "ui/sound/MusicPlayer.h"
#include "ui/sound/SoundPlayer.h"

using namespace engine;

REGISTER(SoundPage, Component) {
    field("_soundSwitch", &SoundPage::_soundSwitch).required();
    field("_musicSwitch", &SoundPage::_musicSwitch).required();
    method("tapPiece", &SoundPage::tapPiece);
    method("switchSound", &SoundPage::switchSound);
    method("switchMusic", &SoundPage::switchMusic);
}

void SoundPage::started() {
    // This only shows what the players already hold, hence the silent form.
    _soundSwitch->toggleStateSilent(!SoundPlayer::Mute());
    _musicSwitch->toggleStateSilent(!MusicPlayer::Mute());
}

void SoundPage::tapPiece(std::string playList) {
    _piece = std::move(playList);
    MusicPlayer::Singleton()->play(Resources::load<MusicPlayListDefinition>(_piece));
}

void SoundPage::switchSound(bool on) {
    SoundPlayer::setMute(!on);
}

void SoundPage::switchMusic(bool on) {
    MusicPlayer::setMute(!on);
}

// The name is the last piece tapped here, or "lobby" before that.
std::string SoundPage::inWords() const {
    return _piece + (MusicPlayer::IsPlaying() ? " playing" : " silent");
}
