#pragma once

#include "ui/modals/MonoModal.h"

// The rules of the weekly club event.
// Stand-in: it never opens.
class ModalClubEventHelp : public MonoModal {
public:
    static engine::Ref<ModalClubEventHelp> Make() { return nullptr; }
};
