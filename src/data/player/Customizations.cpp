/*
 * Combines a player's own rows with the game tables to tell what is equipped and unlocked. The
 * player's rows are looked up by type, which is a slot's id in "customization_slots" and a
 * customization's id in "customizations". Where the player has no entry, the slot's default from
 * the game table decides.
 */
#include "data/player/Customizations.h"

#include "core/contexts/Game.h"
#include "data/player/User.h"
#include "data/tables/TypeSelect.h"
#include "engine/value/Convert.h"

using namespace engine;

namespace {

// A number of the player's first row of that type; 0 without one.
int ownNumber(const Customizations::Who &who, std::string_view rowSet, int type, std::string_view column) {
    const auto player = who ? who : Game::Me();
    const auto rows = player ? player->getRowSet(rowSet) : nullptr;
    const auto row = rows ? rows->where("type", MarrowenRowSet::Equals, type)->first() : nullptr;
    return row ? row->getInt(column) : 0;
}

// A customization's "group" is the id of its slot.
int slotOf(int customizationId) {
    const auto customization = TypeSelect::Select("customizations", customizationId);
    return customization ? customization->getInt("group") : 0;
}

int defaultOf(int slotId) {
    const auto slot = TypeSelect::Select("customization_slots", slotId);
    return slot ? slot->getInt("default_customization") : 0;
}

} // namespace

std::shared_ptr<TypeRow> Customizations::getCustomization(int slotId, const Who &who) {
    const int equipped = ownNumber(who, "customization_slots", slotId, "equipped");
    // Nothing equipped gives 0, and ids begin above it, so the slot's default is taken.
    return TypeSelect::Select("customizations", equipped > 0 ? equipped : defaultOf(slotId));
}

bool Customizations::customizationEquipped(int customizationId, const Who &who) {
    const int slotId = slotOf(customizationId);
    const int equipped = ownNumber(who, "customization_slots", slotId, "equipped");
    return customizationId == (equipped != 0 ? equipped : defaultOf(slotId));
}

bool Customizations::customizationUnlocked(int customizationId, const Who &who) {
    const int unlocked = ownNumber(who, "customizations", customizationId, "unlocked");
    // 0 means that the player's rows say nothing, and then just the slot's default is open. Any
    // other number decides by its sign: 1 opens, -1 locks even the default.
    return unlocked != 0 ? unlocked > 0 : customizationId == defaultOf(slotOf(customizationId));
}

std::shared_ptr<TypeRow> Customizations::geSlotDisplayContent(int slotId) {
    return TypeSelect::Select("customizations", slotId);
}

std::string Customizations::getSlotActiveTemplate(int slotId, std::string_view entry, const Who &who) {
    const auto customization = getCustomization(slotId, who);
    return customization ? convert::toText(customization->getJsonDictionary("display_content")[entry]) : std::string();
}
