#include "social/inbox/ModalMessageCompose.h"

#include "engine/object/Register.h"

using namespace engine;

REGISTER(ModalMessageCompose, StackableModal) {}

Ref<ModalMessageCompose> ModalMessageCompose::Make(const std::string &, const std::string &, std::optional<int>) {
    return nullptr;
}
