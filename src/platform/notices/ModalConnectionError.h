#pragma once

#include "ui/modals/MonoModal.h"

// The game can't reach its server. The player decides when it tries again.
class ModalConnectionError : public MonoModal {
    REGISTERED;

public:
    static engine::Ref<ModalConnectionError> Make(std::function<void()> retry);
    void tapRetry();

private:
    std::function<void()> _retry;
};
