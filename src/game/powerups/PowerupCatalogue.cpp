#include "game/powerups/PowerupCatalogue.h"

#include "core/config/Settings.h"
#include "core/contexts/Game.h"
#include "data/markup/MarrowenMLNode.h"
#include "data/player/User.h"
#include "data/tables/TypeSelect.h"

#include <algorithm>

namespace PowerupCatalogue {

std::shared_ptr<MarrowenRow> stock(int id) {
    return (*Game::Me())["power_ups"]->getOrCreate({id});
}

int owned(int id) {
    return stock(id)->getInt("amount");
}

std::shared_ptr<MarrowenMLNode> price(int id, int level) {
    const auto row = TypeSelect::Select("power_ups", id);
    return row ? row->getMML("in_game_cost", level) : MarrowenML::Make("[]");
}

std::vector<std::shared_ptr<TypeRow>> barRows() {
    return TypeSelect::Select("power_ups")->where("draw_weight", ">", 0)->rows();
}

bool runsLow() {
    const int low = Helpers::settingInt("low_powerup_count");
    return std::ranges::any_of(barRows(), [low](const auto &row) { return owned(row->id()) <= low; });
}

} // namespace PowerupCatalogue
