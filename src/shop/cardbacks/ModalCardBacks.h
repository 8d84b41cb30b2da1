#pragma once

#include "ui/modals/StackableModal.h"

class MonoTray;

// The page of all card backs: the one in use, those newly earned, the player's own, those seen and not bought, and last
// those still to be earned. Its cells do the buying and choosing; see `ChickletCardBacks`.
class ModalCardBacks : public StackableModal {
    REGISTERED;

public:
    // The caller pushes it.
    static engine::Ref<ModalCardBacks> Make();

    void stackClose() override;

private:
    engine::Ref<MonoTray> _grid;
};
