#pragma once

#include "ui/modals/StackableModal.h"

class User;

// Stand-in: it never opens.
class ModalMessageCompose : public StackableModal {
    REGISTERED;

public:
    static engine::Ref<ModalMessageCompose> Make(const std::string &prefillRecipient = {},
                                                 const std::string &prefillBody = {}, std::optional<int> replyTo = {});
};
