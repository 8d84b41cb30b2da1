/*
 * Plays the shakes, flights, pop-ups and layer changes for the deck, the pile and the pocket
 * cards. Views are fetched from the owner's object at each use, and `owned` silences callbacks
 * once the owner has gone. `blockUI` and `unblockUI` are a pair that restacks the same views
 * around a blocker. So are `announcePocketPower`, which may hold the pile and mark the tutorial
 * active, and `explainPocketPower`, which ends both.
 */
#include "game/table/screen/TableOnScreen.h"

#include "contract/PowerupId.h"
#include "core/contexts/Game.h"
#include "data/player/User.h"
#include "data/rows/MarrowenRow.h"
#include "data/tables/LocalizationLoader.h"
#include "game/cards/NumSuit.h"
#include "game/powerups/PowerupManager.h"
#include "game/powerups/SharedPowerupUI.h"
#include "game/round/PlayState.h"
#include "game/round/SharedObjectManager.h"
#include "game/scoring/SharedTopGameBar.h"
#include "game/stampede/SharedFireModeCard.h"
#include "game/views/SharedDeckArea.h"
#include "game/views/SharedDrawCard.h"
#include "game/views/SharedPlayArea.h"
#include "game/views/SharedPlayPile.h"
#include "server/commands/catalogue/GameCommands.h"
#include "tutorial/guides/TableHold.h"
#include "tutorial/playback/Tutorials.h"
#include "ui/canvas/CanvasManager.h"
#include "ui/dialogs/ModalMessage.h"
#include "ui/input/SharedBlocker.h"
#include "ui/popups/SharedBlockingText.h"
#include "ui/popups/SharedNotAllowedPopup.h"
#include "ui/popups/SharedPopupText.h"
#include "ui/sound/SoundPlayer.h"

using engine::Component;
using engine::Ref;

namespace {

constexpr const char *pocketTutorial = "tutorial_pocket_power";

// Asked afresh by both pocket power methods, so the two answers may differ.
bool pocketTutorialIsDue() {
    return Game::Me()->personal()->getInt("seen_pocket") == 0 && Helpers::TutorialAvailable(pocketTutorial, "");
}

// Each view is moved to the front in turn, so the last of the list ends on top.
void stackBackToFront(std::initializer_list<Ref<Component>> views) {
    for (const Ref<Component> &view : views) {
        TransformExtensions::SetCanvasLayer(view->object(), CanvasManager::Layer::UI);
        view->object().toFront();
    }
}

} // namespace

SharedObjectManager &TableOnScreen::views() const {
    return *_owner.object().component<SharedObjectManager>();
}

// An empty callback is wrapped too and would throw when called, so callers must pass a real one.
TableShow::Callback TableOnScreen::owned(Callback callback) const {
    return [owner = Ref(&_owner), callback = std::move(callback)] {
        if (owner)
            callback();
    };
}

// --- The piles ---

void TableOnScreen::shakeDeck() {
    views().sharedDeckArea()->playShakeAnimation();
}

void TableOnScreen::shakePocket(int rank) {
    Game::Context<PowerupManager>()->shakePocket(rank);
}

void TableOnScreen::shakeWild() {
    Game::Context<PowerupManager>()->shakeWild();
}

// A small mark at first; who tries again while it is up gets the rule in words.
void TableOnScreen::refusePocketCard(int rank) {
    // Sets the flag and tests its former value in one step: the first refusal finds false and
    // shows the mark, the next finds true and gets the message. `popUpDeleted` clears it when the
    // mark goes.
    if (std::exchange(_pocketCardPopUpMessage, true)) {
        ModalMessage::Make(LocalizationLoader::GetLocalized("Source.POCKET_CARD_RULE"), nullptr, true);
        return;
    }
    // The first pocket card has index 0, the next 1. The rank must be that of a pocket card, or
    // `at` throws.
    const Object &slot = views().sharedPowerupUI()->pocketCards().at(std::size_t(rank - PowerupId::FirstPocketCard));
    SharedNotAllowedPopup::Make(slot->transform().worldPosition(), 2, owned([this] { popUpDeleted(); }));
}

void TableOnScreen::returnToDeck(const NumSuit &card, Callback landed) {
    SharedDrawCard::Make(
        card.cardNum(), views().sharedPlayPile()->faceUpTransform(), views().sharedDeckArea()->nextFaceDownTransform(),
        CardAnimation::FrontToBack, [landed = owned(landed)](const NumSuit &) { landed(); }, card.suit());
}

void TableOnScreen::announceExtraCards(bool deckWasEmpty) {
    if (deckWasEmpty)
        views().sharedDeckArea()->retractLeaveArea();
    SoundPlayer::PlaySound("Core/powerUps/buyMoreCards");
}

void TableOnScreen::flyExtraCard(const Object &origin, Callback landed) {
    const Object deck = views().sharedDeckArea()->nextFaceDownTransform();
    // With no origin the card starts where it ends, so that `landed` still comes in the same way.
    // Rank and suit are fixed and say nothing of the card that is added.
    const auto card = SharedDrawCard::Make(
        Rank::Ace, origin ? origin : deck, deck, CardAnimation::SlideBack,
        [landed = owned(landed)](const NumSuit &) { landed(); }, Suit::Diamonds);
    TransformExtensions::SetCanvasLayer(card->object(), CanvasManager::Layer::TopMost, true);
}

// --- The table ---

void TableOnScreen::blockUI() {
    // A second call while the blocker is up makes no new one and only restores the order.
    if (!_sharedBlocker) {
        _sharedBlocker = SharedBlocker::Make();
        _blockingText = SharedBlockingText::Make(LocalizationLoader::GetLocalized("Source.TAKE_YOUR_SHOT"));
        _blockingText->show();
    }
    const SharedObjectManager &all = views();
    // What stands before the blocker in this list lies behind it and gets no taps; the pile, the
    // table and the text stay in front.
    stackBackToFront({all.sharedDeckArea(), all.sharedTopGameBar(), all.sharedPowerupUI(), _sharedBlocker,
                      all.sharedPlayPile(), all.sharedPlayArea(), _blockingText});
}

void TableOnScreen::unblockUI() {
    // Makes an unblock without a block harmless, as neither the blocker nor the text would exist.
    if (!_sharedBlocker)
        return;
    _sharedBlocker->close();
    _blockingText->hide();
    const SharedObjectManager &all = views();
    // The table goes back behind the top bar and the powerups. The hidden text is still stacked,
    // so it must not be gone yet.
    stackBackToFront({all.sharedDeckArea(), all.sharedPlayArea(), all.sharedTopGameBar(), all.sharedPowerupUI(),
                      all.sharedPlayPile(), _blockingText});
}

void TableOnScreen::forbidLeaving() {
    views().sharedTopGameBar()->setLeaveButtonInteractable(false);
}

void TableOnScreen::showFireModeCard(Callback played) {
    SharedFireModeCard::Make({}, 0, owned(played))->animateIn();
}

// The tutorial speaks of the card that lies on the pile now.
void TableOnScreen::holdPile(bool held) {
    held ? views().sharedDeckArea()->disableDrawButton() : views().sharedDeckArea()->enableDrawButton();
    views().sharedPowerupUI()->holdPocketCards(held);
}

void TableOnScreen::announcePocketPower(Callback announced) {
    const Ref<PlayState> game = Game::Context<PlayState>();
    // The hold is set before the pop-up appears, so the pile cannot change while the player reads.
    if (pocketTutorialIsDue()) {
        game->setTutorialActive(true);
        holdPile(true);
    }
    // The round may be decided or gone when the pop-up calls back; `announced` is then dropped, so
    // nobody may count on it.
    const auto unlessOver = [game, announced] {
        if (game && !game->isDecided())
            announced();
    };
    SharedPopupText::Make(LocalizationLoader::GetLocalized("Source.POCKET_POWER"), unlessOver, -1, true);
    SoundPlayer::PlaySound("Core/powerUps/pocketPower");
    Server::StatsLog("pocket_power_used", 1, nullptr);
}

void TableOnScreen::explainPocketPower() {
    // Ignores its argument, so it serves both as the tutorial's callback and for the direct call
    // when no tutorial is due.
    const auto setTutorialFalse = [playState = Game::Context<PlayState>()](bool /*result*/) {
        if (playState)
            playState->setTutorialActive(false);
    };
    if (pocketTutorialIsDue())
        Vostrand::Tutorial::TableHold::UntilStartOf(PWUtils::PlayTutorial(pocketTutorial, setTutorialFalse));
    else
        setTutorialFalse(false);
    // Released on both paths, even if nothing was held, so that a hold cannot stay when the
    // tutorial is no longer due.
    holdPile(false);
}
