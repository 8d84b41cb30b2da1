/*
 * Offers the last ways on when the draw pile has run out and passes each choice to the part of the
 * game that carries it out. Make refuses once the game can't be left any more and returns a dialog
 * that is already open instead of stacking a second. onMake sets up the counters, the price button
 * and the card backs. The tap methods close the dialog and then call the power-up UI, the deck
 * area or PlayState.
 */
#include "game/round/ModalWinStreakEnding.h"

#include "contract/PowerupId.h"
#include "core/config/SettingId.h"
#include "core/config/Settings.h"
#include "core/contexts/Game.h"
#include "data/player/User.h"
#include "data/tables/TypeRow.h"
#include "engine/draw/Image.h"
#include "engine/object/Register.h"
#include "engine/text/Text.h"
#include "engine/ui/Button.h"
#include "game/powerups/PowerupCounterController.h"
#include "game/powerups/PowerupManager.h"
#include "game/powerups/SharedPowerupUI.h"
#include "game/round/PlayState.h"
#include "game/round/SharedObjectManager.h"
#include "game/views/SharedDeckArea.h"
#include "ui/text/Localization.h"

using namespace engine;

static constexpr std::string_view EXTRA_CARD_COUNT_FORMATTER = "+{0}";

REGISTER(ModalWinStreakEnding, MonoModal) {
    field("_wildCardController", &ModalWinStreakEnding::_wildCardController).required();
    field("_extraCardsCounter", &ModalWinStreakEnding::_extraCardsCounter).required();
    field("_extraCardButton", &ModalWinStreakEnding::_extraCardButton).required();
    field("_extraCardCountLabel", &ModalWinStreakEnding::_extraCardCountLabel).required();
    field("_cardBacks", &ModalWinStreakEnding::_cardBacks);
    method("tapWildCard", &ModalWinStreakEnding::tapWildCard);
    method("tapExtraCards", &ModalWinStreakEnding::tapExtraCards);
    method("tapLeaveGame", &ModalWinStreakEnding::tapLeaveGame);
}

Ref<ModalWinStreakEnding> ModalWinStreakEnding::Make() {
    // Callers must expect null here: a decided game, or a last table that is already cleared, has
    // no use for these choices.
    if (!Game::Context<PlayState>()->canLeave())
        return nullptr;
    // PlayState::onQuit can ask for the dialog repeatedly, so one that is open is handed out
    // again.
    for (const Ref<MonoModal> &modal : OpenModals())
        if (const auto shown = modal.as<ModalWinStreakEnding>())
            return shown;
    return open<ModalWinStreakEnding>("modal/modalWinStreakEnding");
}

void ModalWinStreakEnding::onMake() {
    _wildCardController->init(PowerupId::WildCard);
    _extraCardsCounter->init(PowerupId::ExtraCards);
    // The label takes its number from the settings: 5 cards bought at a time read as +5.
    _extraCardCountLabel->setText(
        Localization::Localize(EXTRA_CARD_COUNT_FORMATTER, {Helpers::settingInt(SettingId::ExtraCardsBought)}));
    // When no more cards can be bought, the button stays visible but is disabled, and its counter
    // is hidden. This is settled once, when the dialog is made.
    const bool forSale = Game::Context<PowerupManager>()->canPurchaseExtraCards();
    _extraCardButton->setInteractable(forSale);
    _extraCardsCounter->object().setActive(forSale);
    // A player without a card back of his own keeps the pictures of the template.
    if (const auto cardBack = Game::Me()->cardBack())
        for (const Ref<Image> &back : _cardBacks)
            back->setSprite(cardBack->getSprite("sprite"));
}

// The dialog closes first: what can't be afforded opens it again.
void ModalWinStreakEnding::tapWildCard() {
    close();
    Game::Context<SharedObjectManager>()->sharedPowerupUI()->tapWild();
}

void ModalWinStreakEnding::tapExtraCards() {
    close();
    Game::Context<SharedObjectManager>()->sharedDeckArea()->tapBuyCards();
}

void ModalWinStreakEnding::tapLeaveGame() {
    close();
    // toPostGame checks canLeave once more, so a game decided in the meantime is not ended twice.
    // It counts the game as lost.
    Game::Context<PlayState>()->toPostGame();
}
