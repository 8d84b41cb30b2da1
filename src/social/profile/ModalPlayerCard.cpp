#include "social/profile/ModalPlayerCard.h"

#include "engine/object/Register.h"

using namespace engine;

REGISTER(ModalPlayerCard, StackableModal) {}

Ref<ModalPlayerCard> ModalPlayerCard::Make(const std::string &, bool, bool) {
    return nullptr;
}

Ref<ModalPlayerCard> ModalPlayerCard::Make(const std::shared_ptr<User> &, bool, bool) {
    return nullptr;
}
