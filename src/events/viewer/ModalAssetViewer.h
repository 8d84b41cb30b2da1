#pragma once

#include "ui/modals/MonoModal.h"

namespace engine {
class DropDown;
}
class MonoTray;

// A developers' dialog for looking over the pictures that the tables name for events and collections. One list chooses
// the table, another an entry of it. It changes nothing.
class ModalAssetViewer : public MonoModal {
    REGISTERED;

public:
    static engine::Ref<ModalAssetViewer> Make();

    void typeTableDropdownChanged(int index);
    void typeRowDropdownChanged(int index) { drawAssets(_selectedTypeTable, index + 1); }
    void populateSubTable(std::string_view typeTable);
    // The entry counts from 1. It is a row's id, but of "collections" a place among those that have items.
    void drawAssets(std::string_view typeTable, int subType);

private:
    void draw(const TypeRow &row, std::string_view column);

    engine::Ref<engine::DropDown> _typeTableDropdown;
    engine::Ref<engine::DropDown> _typeRowDropdown;
    engine::Ref<MonoTray> _assetTray;
    std::vector<std::string> _typeTables{"collection_groups", "club_collections", "collections", "event_themes"};
    std::string _selectedTypeTable;
};
