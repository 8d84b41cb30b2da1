#pragma once

#include "data/markup/MarrowenMLNode.h"

class MarrowenRow;
class TypeRow;

// The table "referral_rewards": what a player who was brought can reach, and what the one who brought them gets for it.
namespace ReferralGoals {

std::vector<std::shared_ptr<TypeRow>> all();
// For one player who reaches them all.
MarrowenML::Node totalPayout();
// The ids in a column that lists goals as JSON; none for anything that is no list, such as "0".
std::vector<int> listedIn(const MarrowenRow &row, std::string_view column);

} // namespace ReferralGoals
