#include "ui/bars/PlayerSign.h"

#include "core/contexts/Game.h"
#include "data/player/User.h"
#include "data/tables/Currency.h"
#include "engine/object/Register.h"
#include "engine/value/Convert.h"

using namespace engine;

REGISTER(PlayerSign, Component) {
    field("_name", &PlayerSign::_name).required();
    field("_number", &PlayerSign::_number).required();
    field("_level", &PlayerSign::_level).required();
    field("_coins", &PlayerSign::_coins).required();
}

void PlayerSign::started() {
    if (const auto me = Game::Me())
        for (const char *rows : {"users", "currencies"})
            if (const auto rowSet = me->getRowSet(rows))
                listen(rowSet->OnFrameAfterChange, [this] { refresh(); });
    refresh();
}

void PlayerSign::refresh() {
    const auto me = Game::Me();
    object().setActive(bool(me));
    if (!me)
        return;
    const std::string name = me->name();
    const auto currencies = me->getRowSet("currencies");
    const auto purse = currencies ? currencies->get({Currency::Coins}) : nullptr;
    if (name.empty() || name == "0")
        _name->setKey("PARTNER");
    else
        _name->setText(name);
    _number->setKey("PLAYER_NUMBER", {me->id()});
    _level->setKey("LEVEL", {me->level()});
    _coins->setText(convert::decimals(purse ? purse->getDouble("amount") : 0, 0, true));
}
