#pragma once

#include "ui/modals/MonoModal.h"

class MonoTray;

// A club's name, description and members in a window: lighter than its card, and on no stack.
class ModalAllianceQuickView : public MonoModal {
    REGISTERED;

public:
    static engine::Ref<ModalAllianceQuickView> Make(const std::string &allianceId);

private:
    struct StateLoading;
    struct StateLoaded;

    std::string _allianceId;
    engine::Ref<MonoTray> _grid;
};
