#pragma once

#include "ui/modals/StackableModal.h"

class MonoTray;
class PolishingTransition;

// The page of the maker's other games, as the cross-promotion service lists them. Without an answer it is empty.
class ModalMoreGames : public StackableModal {
    REGISTERED;

public:
    static engine::Ref<ModalMoreGames> Make();

    void toBackground() override;
    void toTop() override;
    void stackClose() override;

private:
    struct StateLoading : MonoState {};
    struct StateLoaded : MonoState {};

    void download();
    void show(const engine::ValueMap &products);

    engine::Ref<PolishingTransition> _transition;
    engine::Ref<MonoTray> _tray;
    bool _isInBackground = false;
};
