#include "game/round/PlayState.h"

#include "engine/object/Register.h"

using namespace engine;

REGISTER(PlayState, MonoStateMachine) {}

int PlayState::minStreak() const {
    return -1;
}
int PlayState::highestZindex() const {
    return 0;
}
int PlayState::getRemainingCardCount() const {
    return 0;
}
void PlayState::onQuit() {}
void PlayState::quitConfirmed() {}
void PlayState::toPostGame() {}
bool PlayState::isRoundActive() const {
    return false;
}
