#include "engine/base/Handle.h"

#include <vector>

namespace engine {

namespace {
// Never freed: objects with static lifetime give their slots back at the very end of the process.
std::vector<std::uint32_t> &freeSlots() {
    static auto *list = new std::vector<std::uint32_t>;
    return *list;
}
} // namespace

Handle::Slot *Handle::slots = nullptr;

// Slot 0 stands for none. A slot's generation grows with every use, so an old handle never meets a new object.
Handle Handle::take() {
    static auto *all = new std::vector<Slot>(1);
    auto &free = freeSlots();
    Handle handle;
    if (free.empty()) {
        handle._slot = std::uint32_t(all->size());
        all->push_back({1, 0});
        slots = all->data();
    } else {
        handle._slot = free.back();
        free.pop_back();
    }
    handle._generation = slots[handle._slot].generation;
    return handle;
}

void Handle::retire() const {
    if (exists())
        ++slots[_slot].generation;
}

void Handle::reopen() const {
    slots[_slot].closing = _generation;
}

void Handle::release() const {
    retire();
    slots[_slot].closing = 0;
    freeSlots().push_back(_slot);
}

} // namespace engine
