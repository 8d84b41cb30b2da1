#pragma once

#include "ui/dialogs/ModalMessage.h"

// Tells what a pack of power-ups can hold.
// Stand-in: a message with its name and picture.
class ModalPowerUpDescription {
public:
    static engine::Ref<MonoModal> Make(std::string_view name, std::string_view sprite) {
        return ModalMessage::Make(name, nullptr, false, {}, sprite);
    }
};
