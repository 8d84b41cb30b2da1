/*
 * Builds the power-up panel and keeps it in step with the game. `make` creates the pocket cards
 * and counters and leaves the pockets invisible; `animateIn` slides the panel up, may offer to
 * fill empty pockets, and then has them shown. `addPreGameListeners` has to run before a card can
 * fly, since it looks up the manager, the play state and the pile. After that the manager's events
 * start the animations. A used pocket or wild card goes through `flyToPile`, which changes the
 * pile only when the card has landed.
 */
#include "game/powerups/SharedPowerupUI.h"

#include "core/config/Settings.h"
#include "core/contexts/Game.h"
#include "core/creation/Creation.h"
#include "core/values/Formatting.h"
#include "data/markup/MarrowenMLNode.h"
#include "data/player/FeatureUnlocker.h"
#include "data/player/PWConstants.h"
#include "data/player/Progress.h"
#include "data/tables/AnimationLength.h"
#include "data/tables/LocalizationLoader.h"
#include "data/tables/TypeSelect.h"
#include "engine/draw/CanvasGroup.h"
#include "engine/draw/Image.h"
#include "engine/object/Callbacks.h"
#include "engine/object/Register.h"
#include "engine/object/Waiting.h"
#include "engine/text/Text.h"
#include "engine/ui/Button.h"
#include "events/collections/SharedCollectionDistribute.h"
#include "game/cards/NumSuit.h"
#include "game/cards/PlayCard.h"
#include "game/cards/PlayPile.h"
#include "game/pocket/ChickletPocketUsedSlot.h"
#include "game/pocket/ModalFillPocket.h"
#include "game/powerups/PowerupCatalogue.h"
#include "game/powerups/PowerupCounterController.h"
#include "game/powerups/PowerupManager.h"
#include "game/round/PlayState.h"
#include "game/round/SharedObjectManager.h"
#include "game/scoring/ScoreManager.h"
#include "game/scoring/SharedTopGameBar.h"
#include "game/scoring/StreakManager.h"
#include "game/table/MoveHistory.h"
#include "game/table/PlayArea.h"
#include "game/views/SharedCard.h"
#include "game/views/SharedDrawCard.h"
#include "game/views/SharedPlayPile.h"
#include "postgame/experience/SharedXp.h"
#include "ui/animation/ABAnimation.h"
#include "ui/canvas/CanvasManager.h"
#include "ui/lists/MonoTray.h"
#include "ui/popups/SharedPopupText.h"
#include "ui/sound/SoundPlayer.h"

#include <ranges>

using namespace engine;

REGISTER(SharedPowerupUI, Component) {
    field("_pocketCardArea", &SharedPowerupUI::_pocketCardArea).required();
    field("_pocketCardGroup", &SharedPowerupUI::_pocketCardGroup).required();
    field("_pocketCards", &SharedPowerupUI::_pocketCards).required();
    field("_pocketFeatureUnlocker", &SharedPowerupUI::_pocketFeatureUnlocker).required();
    field("_pocketTogglesTray", &SharedPowerupUI::_pocketTogglesTray).required();
    field("_wildCard", &SharedPowerupUI::_wildCard).required();
    field("_wildCardButton", &SharedPowerupUI::_wildCardButton).required();
    field("_wildCardController", &SharedPowerupUI::_wildCardController).required();
    field("_undoButton", &SharedPowerupUI::_undoButton).required();
    field("_undoController", &SharedPowerupUI::_undoController).required();
    field("_wildAndUndo", &SharedPowerupUI::_wildAndUndo).required();
    field("_ember", &SharedPowerupUI::_ember).required();
    field("_powerupButton", &SharedPowerupUI::_powerupButton).required();
    field("_powerupProgess", &SharedPowerupUI::_powerupProgess).required();
    field("_powerupUnselected", &SharedPowerupUI::_powerupUnselected).required();
    field("_powerupIconArea", &SharedPowerupUI::_powerupIconArea).required();
    field("_powerupIcon", &SharedPowerupUI::_powerupIcon).required();
    field("_powerupBurstIcon", &SharedPowerupUI::_powerupBurstIcon).required();
    field("_noInventoryArea", &SharedPowerupUI::_noInventoryArea).required();
    field("_extraCardArea", &SharedPowerupUI::_extraCardArea).required();
    field("_extraCardImage", &SharedPowerupUI::_extraCardImage).required();
    field("_extraCardCountText", &SharedPowerupUI::_extraCardCountText).required();
    field("_quickDrawTray", &SharedPowerupUI::_quickDrawTray).required();
    field("_quickDrawProgress", &SharedPowerupUI::_quickDrawProgress).required();
    method("tapWild", &SharedPowerupUI::tapWild);
    method("tapUndo", &SharedPowerupUI::tapUndo);
    method("tapPocket", &SharedPowerupUI::tapPocket);
    method("tapAvailablePowerup", &SharedPowerupUI::tapAvailablePowerup);
}

namespace {

constexpr float pointsIconSize = 169;

// A feature without a row gets an empty list as its condition, so the callers needn't check for a
// missing row.
std::shared_ptr<MarrowenML> conditionOf(int feature) {
    const auto row = TypeSelect::Select("feature_unlocks", feature);
    return row ? row->getMML("req_ml") : MarrowenML::Make("[]");
}

// One of the pockets, by its rank.
struct Slot {
    // The slots lie in the order of the ranks, so the first pocket rank has index 0. A rank
    // outside the pockets makes `at` throw.
    Slot(const std::vector<Ref<SceneObject>> &slots, int rank)
        : object(slots.at(std::size_t(rank - PowerupId::FirstPocketCard))) {}
    // Card and marker are found by their place among the children, so the order in the prefab
    // matters: the card is the slot's first child, the marker the third child of the slot's
    // parent.
    Ref<SharedCard> card() const { return object->child(0)->component<SharedCard>(); }
    Ref<SceneObject> marker() const { return object->parent()->child(2); }

    Ref<SceneObject> object;
};

// `iota` leaves out its end, so the 1 is added to include the last rank.
constexpr auto pocketRanks = std::views::iota(int(PowerupId::FirstPocketCard), PowerupId::LastPocketCard + 1);

// The shake may end at a slight angle, so the picture is then turned back upright within half a
// second.
void shake(const Ref<SceneObject> &picture) {
    shakeRotation(picture, 1, {0, 0, 10}).onComplete(picture.handle(), [picture] { rotate(picture, {}, 0.5f); });
}

} // namespace

// --- The game's course ---

Ref<SharedPowerupUI> SharedPowerupUI::Make() {
    const auto panel = Helpers::create<SharedPowerupUI>("shared/sharedPowerupUI");
    panel->make();
    return panel;
}

void SharedPowerupUI::make() {
    // At once, so that the entrance and all that is made later know where the panel is.
    TransformExtensions::SetCanvasLayer(object(), CanvasManager::Layer::UI);
    // Invisible but still active. `activatePocketCards` raises the alpha when the entrance is
    // over.
    _pocketCardGroup->setAlpha(0);
    _wildCardController->init(PowerupId::WildCard);
    _undoController->init(PowerupId::Undo);
    // Off until the move history reports through `onSetUndoButton` that there is something to
    // undo.
    _undoButton->setInteractable(false);
    createPocketCards();
    makeBar();
    // Read once for the whole life of the panel. Meeting the condition during a game doesn't
    // change it.
    _powerupsUnlocked = conditionOf(Feature::PowerupBar)->canAfford();
}

// If the player doesn't yet meet the condition for buying pocket cards, the panel keeps the
// condition and follows its progress, so that buying can open during the game.
void SharedPowerupUI::started() {
    const auto condition = conditionOf(Feature::BuyingPocketCards);
    if (condition->canAfford())
        return;
    _canBuyPocket = false;
    _buyPocketMl = condition;
    // The listener is in place before the events are activated, so that no progress is missed.
    listen(_buyPocketMl->onProgress, [this](const auto &) { mlProgress(); });
    _buyPocketMl->activateEvents(0);
}

void SharedPowerupUI::mlProgress() {
    if (!_buyPocketMl || !_buyPocketMl->canAfford())
        return;
    // The field is emptied first. A further progress event then returns at the check above, and
    // `destroyed` doesn't dispose of the condition a second time.
    std::exchange(_buyPocketMl, nullptr)->dispose();
    _canBuyPocket = true;
}

// Only a condition that was never met is still held here.
void SharedPowerupUI::destroyed() {
    if (_buyPocketMl)
        _buyPocketMl->dispose();
}

void SharedPowerupUI::addPreGameListeners() {
    _powerupManager = Game::Context<PowerupManager>();
    _sharedPlayPile = Game::Context<SharedObjectManager>()->sharedPlayPile();
    _playState = Game::Context<PlayState>();

    // Two kinds of subscription are made below. Those made with `follow` end in
    // `removePostGameListeners`; those made with `listen` aren't in that list and outlast it, so
    // pocket shakes, the bar and the pile are still heard after the game.
    const auto follow = [this](auto &event, auto handler) { _listeners.push_back(event.add(this, handler)); };
    follow(_powerupManager->onWildUsed, [this] { wildCardUsed(); });
    follow(_powerupManager->onPocketUsed, [this](int card) { pocketCardUsed(card); });
    follow(_powerupManager->onWildShake, [this] { wildCardShake(); });
    follow(_powerupManager->onUndoUsed, [this] { undoUsed(); });
    follow(_powerupManager->onDoubleXpUsed, [this] { doubleXpUsed(); });
    follow(_powerupManager->onRevealUsed, [this] { revealAllUsed(); });
    follow(_powerupManager->onWildPurchased, [this] { _wildCardController->updatePayout(); });
    follow(_powerupManager->onUndoPurchased, [this] { _undoController->updatePayout(); });
    // Using a wild card also changes its price, which depends on the number owned, so the price is
    // refreshed here as well as after a purchase.
    follow(_powerupManager->onWildUsed, [this] { _wildCardController->updatePayout(); });
    follow(_playState->playArea()->onCardMissed, [this] { playUndoJumpAnimation(); });
    follow(_playState->moveHistory()->onSetUndoButton, [this](bool enabled) { setUndoButton(enabled); });

    listen(_powerupManager->onPocketShake, [this](int card) { pocketCardShake(card); });
    listen(_powerupManager->onPowerupChosen,
           [this](const auto &powerup, const Callback &callback) { powerupCycleAnimation(powerup, callback); });
    listen(_powerupManager->onPowerupProgressUpdated, [this](float progress) { updatePowerupProgress(progress); });
    listen(_sharedPlayPile->onUpdatePlayPile, [this](const NumSuit &card) { onCardPlayed(card); });
}

void SharedPowerupUI::removePostGameListeners() {
    _listeners.clear();
}

// With pocket cards switched off by the setting, their area is hidden and the callback follows the
// slide directly. Otherwise `checkPocket` comes in between and passes the callback on.
void SharedPowerupUI::animateIn(Callback callback) {
    if (Helpers::settingBool(PWConstants::DISABLE_POCKET_CARDS, false)) {
        _pocketCardArea->setActive(false);
        slideUpUI(std::move(callback));
    } else {
        slideUpUI([this, callback] { checkPocket(callback); });
    }
}

void SharedPowerupUI::slideUpUI(Callback callback) {
    moveAnchoredY(this, 0, Helpers::animationLength("powerup_ui_slide_in_time")).onComplete(this, std::move(callback));
}

void SharedPowerupUI::checkPocket(Callback callback) {
    const auto isEmpty = [](int rank) { return PowerupCatalogue::owned(rank) == 0; };
    const bool areOpen = showsPocketCards() && _pocketFeatureUnlocker->featureUnlocked();
    // A single empty pocket is enough for the offer, but only if the pockets are there, unlocked
    // and open for buying. In the other cases the cards are shown at once and the callback runs.
    if (areOpen && _canBuyPocket && std::ranges::any_of(pocketRanks, isEmpty))
        return animatePocketBuy(std::move(callback));
    activatePocketCards();
    callback();
}

void SharedPowerupUI::animatePocketBuy(Callback callback) {
    // The dialog is handed both the caller's callback and the showing of the cards. The latter is
    // left out if the panel has gone in the meantime.
    ModalFillPocket::Make(inTurn(std::move(callback), [self = Ref(this)] {
        if (self)
            self->activatePocketCards();
    }));
}

void SharedPowerupUI::disableInteractables() {
    // Works on the canvas group of the whole panel and leaves the buttons' own settings alone,
    // such as the one from `setUndoButton`.
    object().component<CanvasGroup>()->setInteractable(false);
}

// --- Pocket cards ---

void SharedPowerupUI::createPocketCards() {
    // Each card has to be in its slot before the update below, which reaches it as the slot's
    // first child.
    for (const int rank : pocketRanks)
        SharedCard::Make(Suit::Pocket, rank, true)->setContainer(Slot(_pocketCards, rank).object);
    updatePocketCards();
}

// An empty pocket keeps its card, greyed out, and shows the marker.
void SharedPowerupUI::updatePocketCard(int pocket) {
    const Slot slot(_pocketCards, pocket);
    const bool isEmpty = PowerupCatalogue::owned(pocket) <= 0;
    slot.marker()->setActive(isEmpty);
    slot.card()->setGreyedOut(isEmpty);
}

void SharedPowerupUI::updatePocketCards() {
    for (const int rank : pocketRanks)
        updatePocketCard(rank);
}

// Tells whether the group is active, not whether it can be seen: it is true even while the alpha
// is still 0, which `checkPocket` relies on before the cards appear.
bool SharedPowerupUI::showsPocketCards() const {
    return _pocketCardGroup->isActive();
}

void SharedPowerupUI::activatePocketCards() {
    updatePocketCards();
    _pocketCardGroup->setAlpha(1);
}

// Held cards stay as visible as they were, but taps pass through them.
void SharedPowerupUI::holdPocketCards(bool held) {
    _pocketCardGroup->setBlocksTaps(!held);
}

void SharedPowerupUI::onCardPlayed(const NumSuit &) {
    updatePocketCards();
    if (Helpers::settingInt("pocket_cards_bridge_only") == 1)
        animateShrinkPocketCards();
}

void SharedPowerupUI::animateShrinkPocketCards() {
    // There may be no game or no card on the pile yet, and then there is no rank to compare with.
    if (!_playState || !_playState->playPile() || !_playState->playPile()->activeCard())
        return;
    const int top = _playState->playPile()->topRank();
    for (const int rank : pocketRanks) {
        const Slot slot(_pocketCards, rank);
        const auto card = slot.card();
        // Full size is for owned cards one rank above or below the top card. With a 7 on top, an
        // owned 6 or 8 stays large, while a 7, a 9 or an empty pocket shrinks.
        const bool shrunk = std::abs(rank - top) != 1 || PowerupCatalogue::owned(rank) <= 0;
        card->setScale(shrunk);
        // The marker takes over the card's scale and speed, so that both change as one.
        scale(slot.marker(), shrunk ? card->shrinkScale() : 1, card->shrinkSpeed());
    }
}

void SharedPowerupUI::pocketCardUsed(int card) {
    SoundPlayer::PlaySound("Core/powerups/pocketCard");
    flyToPile({card, Suit::Pocket}, Slot(_pocketCards, card).object, CardAnimation::SlideFront);
    // The pocket is refreshed while the card is still in the air, so its last card greys out on
    // use and not on landing.
    updatePocketCards();
}

void SharedPowerupUI::pocketCardShake(int index) {
    shake(Slot(_pocketCards, index).object->child(0));
}

void SharedPowerupUI::createPocketToggles(int count) {
    for (int i = 0; i < count; ++i)
        _pocketTogglesTray->addDefaultChicklet();
}

void SharedPowerupUI::setPocketUsedToggles(int count) {
    // Counts down along the row: with a count of 2, the first two toggles are on and all others
    // off. A count of 0 turns every toggle off.
    for (const auto &toggle : _pocketTogglesTray->cellParent().componentsBelow<ChickletPocketUsedSlot>(true))
        toggle->setToggleActive(count-- > 0);
}

// The pocket power deals more cards than there may be toggles: the rest come from the last one.
glm::vec3 SharedPowerupUI::togglePosition(int i, bool turnToggleOff) {
    const auto toggles = _pocketTogglesTray->cellParent().componentsBelow<ChickletPocketUsedSlot>(true);
    // Without toggles the tray itself is the starting point. This check also has to come before
    // `size() - 1`, which would wrap around for an empty list.
    if (toggles.empty())
        return ScreenPosition(_pocketTogglesTray).position();
    // With three toggles, card 1 starts from the second one, and card 4 is held to index 2, the
    // last one.
    const auto &toggle = toggles[std::min(std::size_t(i), toggles.size() - 1)];
    if (turnToggleOff)
        toggle->setToggleActive(false);
    return toggle->object().transform().worldPosition();
}

// --- Wild card ---

void SharedPowerupUI::wildCardUsed() {
    SoundPlayer::PlaySound("Core/powerUps/wildCard");
    flyToPile({Rank::Wild, Suit::Wild}, _wildCard, CardAnimation::BackToFront);
    updateWildCounter();
}

void SharedPowerupUI::wildCardShake() {
    shake(_wildCard->child(0));
}

void SharedPowerupUI::updateWildCounter() {
    _wildCardController->updateCount();
}

void SharedPowerupUI::flyToPile(const NumSuit &card, const Object &from, CardAnimation animation) {
    // The pile takes the new card from the callback on landing, not from here. The panel may be
    // gone by then, so it is checked first.
    SharedDrawCard::Make(
        card.cardNum(), from, _sharedPlayPile->faceUpTransform(), animation,
        [self = Ref(this)](const NumSuit &landed) {
            if (self)
                self->updatePlayPile(landed);
        },
        card.suit());
    // The streak hears of the card after the panel.
    after(0, this, [this, from] { fireEmber(from); });
}

void SharedPowerupUI::updatePlayPile(const NumSuit &card) {
    _sharedPlayPile->updatePlayPile(card);
}

void SharedPowerupUI::fireEmber(const Object &location) {
    const auto streaks = Game::Context<StreakManager>();
    // The template stays where it is, and each flight gets its own copy, so several embers can be
    // under way at once.
    const Object ember = SceneObject::copy(_ember, _ember->parent());
    TransformExtensions::SetCanvasLayer(*ember, CanvasManager::Layer::TopMost, true);
    ember->transform().setSize({128, 128});
    ember->transform().setWorldPosition(location->transform().worldPosition());
    ember->setActive(true);
    // Both streak values are read now, at the start of the flight, and kept for its end. Cards
    // played in the meantime don't alter what this ember reports. The copy is destroyed before the
    // streak manager is told.
    ABAnimation::Anim_CurveUp(Sequence::make(), ember, "barMinStreakText", 0.5f)
        .onComplete(this, [=, one = streaks->streakOneProgress(), two = streaks->streakTwoProgress()] {
            ember->destroy();
            streaks->onStreakAnimationComplete(one, two);
        });
}

// --- Undo ---

void SharedPowerupUI::undoUsed() {
    SoundPlayer::PlaySound("Core/powerUps/undo");
    _undoController->updateCount();
}

void SharedPowerupUI::setUndoButton(bool enabled) {
    _undoButton->setInteractable(enabled);
}

void SharedPowerupUI::playUndoJumpAnimation() {
    // Further missed cards are ignored while the button still jumps, so the movements don't pile
    // up.
    if (std::exchange(_undoJumping, true))
        return;
    // The punch takes 1.5 seconds, and a move of 0.2 seconds then puts the button back at its
    // local origin. Only after both may it jump again.
    Sequence::make()
        .append(punchPosition(_undoButton, {0, 30, 0}, 1.5f, 5, 1))
        .append(moveLocal(_undoButton, glm::vec3(0), 0.2f))
        .onComplete(this, [this] { _undoJumping = false; });
}

// --- What the bar's power-ups send flying ---

void SharedPowerupUI::revealAllUsed() {
    SoundPlayer::PlaySound("Core/powerups/reveal", 0.75f);
    const std::string points = Helpers::Grouped(Helpers::settingInt(SettingId::PointsOfReveal));
    SharedPopupText::Make(LocalizationLoader::GetLocalized("Source.ADD_POINTS", {points}), nullptr, -1, true, true);
    const auto topBar = Game::Context<SharedObjectManager>()->sharedTopGameBar();
    // The text has already been shown at this point. Without a score area there is just no target
    // for the flying points.
    if (!topBar || !topBar->scoreArea())
        return;
    const auto landed = ScoreManager::Landing(Helpers::settingInt(SettingId::PointsOfReveal));
    SharedXp::Make(_powerupIconArea->transform().worldPosition(), topBar->scoreArea(), false, 0, landed,
                   PostXPAnimation::Destroy, CanvasManager::Layer::UI, pointsIconSize);
}

void SharedPowerupUI::doubleXpUsed() {
    // The choice with `true` goes first. Only if it yields no card is the one with `false` tried,
    // and with an empty table nothing flies at all.
    auto cards = _playState->playArea()->getRandomPlayCards(true);
    if (cards.empty())
        cards = _playState->playArea()->getRandomPlayCards(false);
    if (cards.empty())
        return;
    const auto card = cards.front();
    // The card gets the flying icon at the start of the flight, so it already has it when
    // `doubleXpReachedCard` is called. Unlike the points of the reveal, the icon isn't destroyed
    // on arrival. The callback holds the card until then.
    card->setDoubleXPCard(SharedXp::Make(
        _powerupIconArea->transform().worldPosition(),
        card->cardSceneObject()->transform().worldPosition() + glm::vec3(20, 20, 0), true, 0,
        [card] { card->doubleXpReachedCard(); }, PostXPAnimation::AnimateRemain, CanvasManager::Layer::UI,
        pointsIconSize));
}

SharedPowerupUI::Object SharedPowerupUI::extraCardTransform() const {
    // Gives the image's object instead of a fixed position, so the place can be read at the moment
    // it is needed.
    return &_extraCardImage->object();
}

void SharedPowerupUI::spawnCollectionItem(int itemID, const std::shared_ptr<PlayCard> &card) {
    SharedCollectionDistribute::Make(itemID, card, &_powerupIcon->object());
}
