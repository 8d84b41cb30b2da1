#pragma once

#include "ui/modals/MonoModal.h"

// A whole dialog, to copy from: it shows data, sends a command, and closes when the server has said yes. Its template
// is "dev/dialogs/gift"; the page dev/dialogs opens it.
class SampleGift : public MonoModal {
    REGISTERED;

public:
    static engine::Ref<SampleGift> Make(std::string_view sender, int amount);

    void tapTake();
};
