#pragma once

#include "ui/modals/ModalStack.h"

class SharedTopGameStackBar;

// The stack over a running game, on the layer `TopMost`. It begins empty; its bar shows while it holds a screen.
class ModalStackGame : public ModalStack {
    REGISTERED;

public:
    void created() override;
    void started() override;

private:
    engine::Ref<SharedTopGameStackBar> _topBar;
};
