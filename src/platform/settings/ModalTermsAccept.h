#pragma once

#include "engine/input/PointerEvent.h"
#include "ui/modals/MonoModal.h"

namespace engine {
class Button;
class Text;
} // namespace engine

// Asks the player to accept the terms of service and the privacy policy. There is no way to decline: it stays until the
// server has recorded the acceptance, then runs the callback and closes.
class ModalTermsAccept : public MonoModal, public engine::IPointerClick {
    REGISTERED;

public:
    static engine::Ref<ModalTermsAccept> Make(std::function<void()> acceptCallback);

    void tapAccept();
    void tapTOS();
    void tapPP();

    void pointerClick(engine::PointerEvent &event) override;
    void processInput() override {} // the back key

private:
    void accepted();

    engine::Ref<engine::Button> _acceptButton;
    engine::Ref<engine::Text> _linkText; // with the links "tos" and "pp"
    std::function<void()> _callback;
};
