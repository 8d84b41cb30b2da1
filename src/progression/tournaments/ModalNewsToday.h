#pragma once

#include "ui/modals/MonoModal.h"

namespace engine {
class Text;
}

// Announces today's tournament with its theme, its best prize and the time that is left. Without a running tournament
// or without prizes it closes in the next frame.
class ModalNewsToday : public MonoModal {
    REGISTERED;

public:
    static engine::Ref<ModalNewsToday> Make();

    void tapJoin() { close(); }

private:
    struct StateLoading;
    struct StateLoaded;

    engine::Ref<engine::Text> _timeLeft;
};
