#pragma once

#include "ui/modals/MonoModal.h"

// The server no longer knows this version of the game: the player has to get the new one.
class ModalOldVersion : public MonoModal {
    REGISTERED;

public:
    static engine::Ref<ModalOldVersion> Make(); // there is one at a time
    void tapUpdate();
    void close() override {} // there is no way past it
};
