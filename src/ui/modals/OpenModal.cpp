/*
 * Looks the authored key up in the table "prefabs" on a tap and makes the dialog only if a row is
 * found; otherwise it logs the key and the object's name.
 */
#include "ui/modals/OpenModal.h"

#include "core/reporting/Logging.h"
#include "data/tables/TypeSelect.h"
#include "engine/object/Register.h"
#include "ui/modals/MonoModal.h"

using namespace engine;

REGISTER(OpenModal, Component) {
    field("_modalKey", &OpenModal::_modalKey);
    method("tapOpenModal", &OpenModal::tapOpenModal);
}

std::shared_ptr<TypeRow> OpenModal::Find(std::string_view key) {
    // `Select` can yield null, and a missing table then counts as an unknown key.
    const auto prefabs = TypeSelect::Select("prefabs");
    return prefabs ? prefabs->where("key", "=", key)->first() : nullptr;
}

void OpenModal::tapOpenModal() {
    if (Find(_modalKey))
        MonoModal::Make(_modalKey);
    else
        Helpers::LogError("Invalid Modal Key\nYou entered... " + _modalKey + "\nOn a gameObject called " +
                          std::string(object().name()));
}
