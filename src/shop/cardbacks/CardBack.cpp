/*
 * Works out how the player stands with one card back from the back the user has chosen, the
 * player's own row for it, and the achievement that its type row names.
 */
#include "shop/cardbacks/CardBack.h"

#include "core/contexts/Game.h"
#include "data/markup/MarrowenMLNode.h"
#include "data/player/User.h"
#include "data/rows/MarrowenRow.h"
#include "data/rows/MarrowenRowSet.h"
#include "data/tables/TypeSelect.h"

bool CardBack::isInUse() const {
    const auto used = Game::Me()->cardBack();
    return used && used->id() == _type->id();
}

bool CardBack::isEarned() const {
    const auto asked = condition();
    return asked && asked->canAfford();
}

std::shared_ptr<MarrowenMLNode> CardBack::condition() const {
    const auto goal = achievement();
    return goal ? goal->getMML("requires") : nullptr;
}

std::string CardBack::requirement() const {
    const auto goal = achievement();
    return goal ? goal->getString("description") : "";
}

bool CardBack::isMarked(const char *column) const {
    const auto backs = Game::Me()->getRowSet("card_backs");
    const auto mine = backs ? backs->get({_type->id()}) : nullptr;
    // The player may have no such row set, or no row for this back yet; both count as not marked.
    return mine && mine->getBool(column);
}

std::shared_ptr<TypeRow> CardBack::achievement() const {
    return TypeSelect::Select("achievements", _type->getInt("achievement"));
}
