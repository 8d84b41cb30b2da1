#pragma once

#include "ui/modals/MonoModal.h"

// Shows the club's latest news.
// Stand-in: it never opens.
class ModalClubNewsUpdated : public MonoModal {
public:
    static engine::Ref<ModalClubNewsUpdated> Make() { return nullptr; }
};
