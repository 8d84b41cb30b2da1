#pragma once

#include "ui/modals/StackableModal.h"

class User;

// Stand-in: it never opens.
class ModalPlayerCard : public StackableModal {
    REGISTERED;

public:
    static engine::Ref<ModalPlayerCard> Make(const std::string &userId, bool isFacebook, bool closeButton);
    static engine::Ref<ModalPlayerCard> Make(const std::shared_ptr<User> &who, bool isFacebook, bool closeButton);
};
