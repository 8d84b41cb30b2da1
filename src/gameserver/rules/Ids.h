#pragma once

#include "contract/AdPlacementId.h"
#include "contract/Currency.h"
#include "contract/EventType.h"
#include "contract/Letters.h"
#include "contract/PowerupId.h"
#include "contract/Rarity.h"

#include <string>
#include <type_traits>

namespace gameserver {

// The server's rules take the ids as types, so that none stands for another.
using AdPlacementId = ::AdPlacementId::Id;
using Currency = ::Currency::Id;
using EventType = ::EventType::Id;
using LetterFolder = ::LetterFolder::Id;
using LetterText = ::LetterText::Id;
using PowerupId = ::PowerupId::Id;
using Rarity = ::Rarity::Id;

// The key of the row, in the game table and among the player's rows.
template <class Id>
requires std::is_enum_v<Id> std::string keyOf(Id id) {
    return std::to_string(int(id));
}

} // namespace gameserver
