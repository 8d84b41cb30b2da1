#pragma once

// The sounds of cards that are handled. Each comes in several takes, so that a row of cards doesn't rattle.
namespace CardSounds {

void playSlide();
void playPlace();

} // namespace CardSounds
