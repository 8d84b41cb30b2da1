#include "game/round/ModalWinStreakEnding.h"

#include "engine/object/Register.h"

using namespace engine;

REGISTER(ModalWinStreakEnding, MonoModal) {}

Ref<ModalWinStreakEnding> ModalWinStreakEnding::Make() {
    return nullptr;
}
