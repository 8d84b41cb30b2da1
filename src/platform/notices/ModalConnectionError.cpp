#include "platform/notices/ModalConnectionError.h"

#include "engine/object/Register.h"

using namespace engine;

REGISTER(ModalConnectionError, MonoModal) {
    method("tapRetry", &ModalConnectionError::tapRetry);
}

Ref<ModalConnectionError> ModalConnectionError::Make(std::function<void()> retry) {
    const auto modal = create<ModalConnectionError>("modal/modalConnectionError", CanvasManager::Layer::TopMost);
    modal->_retry = std::move(retry);
    return modal;
}

void ModalConnectionError::tapRetry() {
    if (const auto retry = std::exchange(_retry, nullptr)) // once, however fast the player taps
        retry();
    close();
}
