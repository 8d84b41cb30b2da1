#include "game/round/ModalGameWait.h"

#include "engine/object/Register.h"

using namespace engine;

REGISTER(ModalGameWait, MonoModal) {
    method("tapLeave", &ModalGameWait::tapLeave);
}

Ref<ModalGameWait> ModalGameWait::Make(std::function<void()> leave) {
    const auto modal = open<ModalGameWait>("modal/modalGameWait");
    modal->_leave = std::move(leave);
    return modal;
}

void ModalGameWait::tapLeave() {
    if (const auto leave = std::exchange(_leave, nullptr))
        leave();
}
