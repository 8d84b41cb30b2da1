/*
 * Fills a cell from its table row and shows the count as "3/5", in an owned or a missing state.
 * `process` sets the count, which `updateAmount` and `resetChicklet` then change without new data.
 */
#include "events/collections/ChickletCollectionItem.h"

#include "core/creation/Content.h"
#include "data/tables/TypeSelect.h"
#include "engine/motion/Tween.h"
#include "engine/object/Register.h"
#include "engine/text/Text.h"

using namespace engine;
using Self = ChickletCollectionItem;

static constexpr float fadeSeconds = 0.2f;

REGISTER(ChickletCollectionItem, MonoChicklet) {
    field("_missingSprite", &Self::_missingSprite).required();
    field("_obtainedSprite", &Self::_obtainedSprite).required();
    field("_amount", &Self::_amount).required();
    state<StateMissing>("StateMissing");
    state<StateOwned>("StateOwned");
}

TieInDataSource Self::DataOf(const TypeRow &item, int amount) {
    // `process` reads "id" and "amount" back from this map, so the keys must stay the same in
    // both.
    return ValueMap{{"icon", item.getString("sprite")}, {"amount", amount}, {"id", item.id()}};
}

TieInDataSource Self::process(TieInDataSource data) {
    if (const auto item = TypeSelect::Select("collection_items", data.getInt("id"))) {
        _amountRequired = item->getInt("amount_required");
        object().setName(item->getString("name"));
        Helpers::SetContent(_obtainedSprite, item->getString("sprite"));
        Helpers::SetContent(_missingSprite, item->getString("sprite"));
    }
    _currentAmount = data.getInt("amount");
    showAmount();
    // One piece is enough for the owned state, even when more are required.
    if (_currentAmount > 0) {
        toState<StateOwned>();
        ownedState = find("StateOwned");
    } else {
        toState<StateMissing>();
    }
    return data;
}

void Self::showAmount() {
    _amount->setText(std::to_string(_currentAmount) + "/" + std::to_string(_amountRequired));
}

void Self::updateAmount(int amount) {
    // An addition, not a new total: 2 and an `amount` of 1 show 3.
    _currentAmount += amount;
    showAmount();
    toState<StateOwned>();
}

Ref<Image> Self::background() const {
    return object().componentBelow<Image>();
}

void Self::hideAmount() {
    fade(_amount, 0, fadeSeconds);
}

void Self::fadeBackground() {
    // Zero seconds, unlike the other fades: the background goes at once.
    fade(background(), 0, 0);
}

void Self::fadeItem() {
    fade(_obtainedSprite, 0, fadeSeconds);
}

void Self::resetChicklet() {
    // What exceeds the requirement is kept: 7 of 5 becomes 2 of 5. The fades below undo those of
    // the turn-in.
    _currentAmount -= _amountRequired;
    showAmount();
    if (ownedState)
        ownedState->transform().setScale(1);
    fade(background(), 1, fadeSeconds);
    fade(_obtainedSprite, 1, fadeSeconds);
    fade(_amount, 1, fadeSeconds);
}
