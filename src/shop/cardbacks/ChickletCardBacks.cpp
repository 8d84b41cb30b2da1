/*
 * Runs one card back's cell in the shop as a state machine. Filling the cell picks the state from
 * how the player stands with the back, and taps lead to the states that send a command, whose
 * answer moves the cell on. A refusal leads back to the state in which the tap was made. The
 * active state watches the user's rows, as the choice of another back reaches this cell only that
 * way.
 */
#include "shop/cardbacks/ChickletCardBacks.h"

#include "core/contexts/Game.h"
#include "data/markup/MarrowenMLNode.h"
#include "data/markup/ResolveML.h"
#include "data/player/User.h"
#include "data/rows/MarrowenRowSet.h"
#include "data/tables/TypeSelect.h"
#include "engine/draw/Image.h"
#include "engine/object/Register.h"
#include "engine/text/Text.h"
#include "server/commands/PriceCheck.h"
#include "server/commands/catalogue/GameCommands.h"
#include "shop/cardbacks/CardBack.h"
#include "ui/dialogs/Asking.h"
#include "ui/rewards/GoalText.h"
#include "ui/rewards/MLDisplay.h"
#include "ui/sound/SoundPlayer.h"

using namespace engine;

struct ChickletCardBacks::StateActive : ParentState<ChickletCardBacks> {
    void enter(const ValueMap &) override {
        Game::Me()->getRowSet("users")->onUpdate.listen(this, [this](const auto &) {
            if (!_m->cardBack().isInUse())
                toState<StateOwned>();
        });
    }
};

struct ChickletCardBacks::StateBuyable : ParentState<ChickletCardBacks> {
    void enter(const ValueMap &) override {
        if (_m->cardBack().isSeen())
            return;
        _m->_newArea->setActive(true);
        // The badge stays on after this. Only process() or a purchase hides it, and once the back
        // is marked as seen, entering this state no longer shows it.
        Server::CardBackSeen(_m->_typeId, nullptr);
    }
};

struct ChickletCardBacks::StateInProgress : ParentState<ChickletCardBacks> {
    void enter(const ValueMap &) override {
        const auto goal = _m->cardBack().condition();
        _m->_progressBar->setFillAmount(goal ? goal->progressPercentHuman() : 0);
        _m->_progressText->setText(goal ? goalText(*goal) : "");
    }
};

struct ChickletCardBacks::StateSelecting : ParentState<ChickletCardBacks> {
    void enter(const ValueMap &) override {
        const auto selected = [cell = _m](const auto &) { cell->toState<StateActive>(); };
        const auto refused = [cell = _m](const auto &) { cell->toState<StateOwned>(); };
        Server::CardBackSet(_m->_typeId, Asking::successOrMessage(*_m, selected, refused));
    }
};

struct ChickletCardBacks::StateBuying : ParentState<ChickletCardBacks> {
    void enter(const ValueMap &) override { _m->buy(); }
};

REGISTER(ChickletCardBacks, MonoChicklet) {
    field("_newArea", &ChickletCardBacks::_newArea).required();
    field("_progressBar", &ChickletCardBacks::_progressBar).required();
    field("_progressText", &ChickletCardBacks::_progressText).required();
    field("_priceDisplay", &ChickletCardBacks::_priceDisplay).required();
    method("tapUse", &ChickletCardBacks::tapUse);
    method("tapBuy", &ChickletCardBacks::tapBuy);
    state<StateActive>("StateActive");
    state<StateOwned>("StateOwned");
    state<StateBuyable>("StateBuyable");
    state<StateInProgress>("StateInProgress");
    state<StateSelecting>("StateSelecting");
    state<StateBuying>("StateBuying");
}

TieInDataSource ChickletCardBacks::process(TieInDataSource data) {
    // Must come before a state is chosen, since StateBuyable may switch the badge on.
    _newArea->setActive(false);
    _typeId = data.getInt("id");
    _cost = data.getMML("cost");
    _priceDisplay->show(_cost);
    const CardBack back = cardBack();
    data.set("requirement", back.requirement());
    // The first match wins, so the order matters: a back in use may be owned and earned as well.
    // Ownership is asked before earning because a back that was given can be owned without being
    // earned.
    if (back.isInUse())
        toState<StateActive>();
    else if (back.isOwned())
        toState<StateOwned>();
    else if (back.isEarned())
        toState<StateBuyable>();
    else
        toState<StateInProgress>();
    return data;
}

CardBack ChickletCardBacks::cardBack() const {
    return CardBack(TypeSelect::Select("card_backs", _typeId));
}

void ChickletCardBacks::tapUse() {
    // The first tap leaves StateOwned, so a second one sends no further command. tapBuy() is
    // guarded in the same way.
    if (isIn<StateOwned>())
        toState<StateSelecting>();
}

void ChickletCardBacks::tapBuy() {
    if (isIn<StateBuyable>())
        toState<StateBuying>();
}

void ChickletCardBacks::buy() {
    if (!PriceCheck::canPay(_cost)) {
        // The cell may be gone by the time the player has decided, hence the checked reference.
        // Trying again goes through the whole of buy(), so the price is tested afresh; until then
        // the cell remains in StateBuying and ignores taps.
        const auto again = [cell = Ref(this)] {
            if (cell)
                cell->buy();
        };
        const auto giveUp = [cell = Ref(this)] {
            if (cell)
                cell->toState<StateBuyable>();
        };
        ResolveML(_cost, again, giveUp);
        return;
    }
    const auto bought = [this](const auto &) {
        SoundPlayer::PlaySound("Generic/storePurchase", 0.75f);
        _newArea->setActive(false);
        toState<StateActive>();
    };
    const auto refused = [this](const auto &) { toState<StateBuyable>(); };
    Server::CardBackUnlock(_typeId, Asking::successOrMessage(*this, bought, refused), true, _cost);
}
