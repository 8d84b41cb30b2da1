#include "progression/tournaments/ModalPastResults.h"

#include "engine/object/Register.h"

using namespace engine;

REGISTER(ModalPastResults, MonoModal) {}

Ref<ModalPastResults> ModalPastResults::Make(const std::shared_ptr<MarrowenRow> &, std::function<void()> callback) {
    callback();
    return nullptr;
}
