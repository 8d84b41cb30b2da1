#pragma once

#include <string>
#include <string_view>

namespace gameserver {

class Tables;

// The answer of the cross-promotion service, for anybody who asks: the private table "other_games" as JSON, with the
// descriptions in that language where it has them.
std::string otherGames(const Tables &tables, std::string_view language);

} // namespace gameserver
