#pragma once

#include "ui/modals/MonoModal.h"

// How a tournament has ended for the player, with its prize to collect.
class ModalPastResults : public MonoModal {
    REGISTERED;

public:
    // For a letter of the folder of results. The callback runs exactly once, whichever way the dialog ends.
    static engine::Ref<ModalPastResults> Make(const std::shared_ptr<MarrowenRow> &message,
                                              std::function<void()> callback);
};
