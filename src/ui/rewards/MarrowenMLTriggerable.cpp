/*
 * Runs once over a table's rows when created and sorts them three ways: marked rows are skipped,
 * rows whose condition already holds trigger at once, and the rest get a listener. A listener that
 * later finds its condition met stops itself and goes through the same trigger step. The marks in
 * the player's row set are what components on the same table share.
 */
#include "ui/rewards/MarrowenMLTriggerable.h"

#include "core/contexts/Game.h"
#include "data/markup/MarrowenMLNode.h"
#include "data/player/User.h"
#include "data/tables/TypeSelect.h"
#include "engine/object/Register.h"
#include "engine/object/Template.h"

using namespace engine;

REGISTER(MarrowenMLTriggerable, Component) {
    field("_typeTableName", &MarrowenMLTriggerable::_typeTableName);
    field("_marrowenMLColumn", &MarrowenMLTriggerable::_marrowenMLColumn);
    field("_rowSetName", &MarrowenMLTriggerable::_rowSetName);
    field("_checkFrequency", &MarrowenMLTriggerable::_checkFrequency);
    field("_template", &MarrowenMLTriggerable::_template).required();
}

void MarrowenMLTriggerable::created() {
    const auto table = TypeSelect::Select(_typeTableName);
    if (!table)
        return log::error("MarrowenMLTriggerable: there is no table \"" + _typeTableName + "\"");
    // markOf uses the player and the row set without a test of its own, so both must exist before
    // any row is looked at.
    if (const auto player = Game::PreferredMe(); !player || !player->getRowSet(_rowSetName))
        return log::error("MarrowenMLTriggerable: the player has no row set \"" + _rowSetName + "\"");
    for (const auto &typeRow : table->rows())
        if (!alreadyTriggered(typeRow->id()))
            guarded([&] { watch(typeRow); });
}

void MarrowenMLTriggerable::watch(const std::shared_ptr<TypeRow> &typeRow) {
    const auto condition = MarrowenML::Make(typeRow->getJsonList(_marrowenMLColumn));
    if (condition->canAfford())
        return trigger(typeRow);
    // The callback keeps a reference to this element. A std::list leaves it valid as further rows
    // add theirs, which a vector would not.
    TriggerListener &listener = _listeners.emplace_back();
    const auto mlProgress = [this, &listener, typeRow] {
        if (!listener->canAfford())
            return;
        listener.stop();
        if (!alreadyTriggered(typeRow->id())) // by another component that watches the same table
            trigger(typeRow);
    };
    listener.follow(condition, this, mlProgress, _checkFrequency);
}

std::shared_ptr<MarrowenRow> MarrowenMLTriggerable::markOf(int id) const {
    return Game::PreferredMe()->getRowSet(_rowSetName)->getOrCreate({id});
}

bool MarrowenMLTriggerable::alreadyTriggered(int id) const {
    return markOf(id)->getInt("triggered") == 1;
}

void MarrowenMLTriggerable::trigger(const std::shared_ptr<TypeRow> &typeRow) {
    // The mark comes before the copy, so code that runs within make already finds the row
    // triggered.
    markOf(typeRow->id())->set("triggered", 1);
    _template->make()->component<IMarrowenMLTriggerable>()->make(typeRow);
}
