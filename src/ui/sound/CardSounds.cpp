/*
 * Each function names four takes of one sound and leaves the choice among them to SoundPlayer.
 */
#include "ui/sound/CardSounds.h"

#include "ui/sound/SoundPlayer.h"

void CardSounds::playSlide() {
    SoundPlayer::PlayRandomSound(
        {"Core/cards/cardSlide1", "Core/cards/cardSlide2", "Core/cards/cardSlide3", "Core/cards/cardSlide4"});
}

void CardSounds::playPlace() {
    SoundPlayer::PlayRandomSound(
        {"Core/cards/cardPlace1", "Core/cards/cardPlace2", "Core/cards/cardPlace3", "Core/cards/cardPlace4"});
}
