#include "game/views/SharedDeckArea.h"

#include "contract/PowerupId.h"
#include "core/config/SettingId.h"
#include "core/config/Settings.h"
#include "core/contexts/Game.h"
#include "core/creation/Creation.h"
#include "data/tables/AnimationLength.h"
#include "engine/draw/CanvasGroup.h"
#include "engine/draw/Image.h"
#include "engine/object/Register.h"
#include "engine/object/Waiting.h"
#include "engine/text/Text.h"
#include "engine/ui/Button.h"
#include "game/cards/DrawPile.h"
#include "game/cards/NumSuit.h"
#include "game/cards/PlayPile.h"
#include "game/powerups/PowerupCounterController.h"
#include "game/powerups/PowerupManager.h"
#include "game/round/ModalWinStreakEnding.h"
#include "game/round/PlayState.h"
#include "game/round/SharedObjectManager.h"
#include "game/scoring/StreakManager.h"
#include "game/views/CardMotion.h"
#include "game/views/SharedCard.h"
#include "game/views/SharedDrawCard.h"
#include "game/views/SharedPlayPile.h"
#include "ui/canvas/CanvasManager.h"
#include "ui/input/TapPause.h"
#include "ui/sound/CardSounds.h"
#include "ui/sound/SoundPlayer.h"

using namespace engine;

struct SharedDeckArea::StateCards : ParentState<SharedDeckArea> {
    void enter(const ValueMap &) override { object().toBack(); }
};

struct SharedDeckArea::StateBuy : ParentState<SharedDeckArea> {
    void enter(const ValueMap &) override {
        object().toFront();
        _m->openBuyArea();
    }
};

REGISTER(SharedDeckArea, MonoStateMachine) {
    field("_stack", &SharedDeckArea::_stack).required();
    field("_drawButton", &SharedDeckArea::_drawButton).required();
    field("_faceDownText", &SharedDeckArea::_faceDownText).required();
    field("_cardCounter", &SharedDeckArea::_cardCounter).required();
    field("_pileXOffset", &SharedDeckArea::_pileXOffset);
    field("_pileYOffset", &SharedDeckArea::_pileYOffset);
    field("_buyArea", &SharedDeckArea::_buyArea).required();
    field("_extraCards", &SharedDeckArea::_extraCards);
    field("_extraCardsInitialTransform", &SharedDeckArea::_extraCardsInitialTransform);
    field("_extraCardsFinalTransform", &SharedDeckArea::_extraCardsFinalTransform);
    field("_extraCardsController", &SharedDeckArea::_extraCardsController).required();
    field("_extraCardsText", &SharedDeckArea::_extraCardsText).required();
    field("_buyMoreButton", &SharedDeckArea::_buyMoreButton).required();
    field("_leaveSign", &SharedDeckArea::_leaveSign).required();
    field("_leaveSignInitialRotation", &SharedDeckArea::_leaveSignInitialRotation).required();
    field("_leaveSignFinalRotation", &SharedDeckArea::_leaveSignFinalRotation).required();
    field("_leaveButton", &SharedDeckArea::_leaveButton).required();
    method("tapFaceDown", &SharedDeckArea::tapFaceDown);
    method("tapBuyCards", &SharedDeckArea::tapBuyCards);
    method("tapLeave", &SharedDeckArea::tapLeave);
    method("disableDrawButton", &SharedDeckArea::disableDrawButton);
    method("enableDrawButton", &SharedDeckArea::enableDrawButton);
    state<StateCards>("StateCards");
    state<StateBuy>("StateBuy");
    state<StateEmpty>("StateEmpty");
}

namespace {

constexpr std::size_t mostStacked = 9;
constexpr float restAfterTap = 0.5f;
constexpr int longStreak = 6;

Ref<SharedCard> makeBack(const Ref<SceneObject> &container) {
    const auto back = SharedCard::Make(Suit::Spades, 1, false);
    back->setContainer(container);
    return back;
}

void placeLike(SceneObject &object, const SceneObject &sibling) {
    object.transform().setLocalPosition(sibling.transform().localPosition());
    object.transform().setLocalScale(sibling.transform().localScale());
    object.transform().setAngle(sibling.transform().angle());
}

Sequence moveLike(SceneObject &object, const SceneObject &sibling, float seconds, Ease ease) {
    return Sequence::make()
        .append(moveLocal(object, sibling.transform().localPosition(), seconds).ease(ease))
        .join(scale(object, sibling.transform().localScale(), seconds).ease(ease))
        .join(rotate(object, sibling.transform().localAngles(), seconds).ease(ease));
}

} // namespace

Ref<SharedDeckArea> SharedDeckArea::Make() {
    const auto deck = Helpers::create<SharedDeckArea>("shared/sharedDeckArea");
    deck->make();
    return deck;
}

void SharedDeckArea::make() {
    _extraCardsController->init(PowerupId::ExtraCards);
    _extraCardsText->setKey("Source.EXTRA_CARD_COUNT", {Helpers::settingInt(SettingId::ExtraCardsBought)});
    toState<StateCards>();
    _streakManager = Game::Context<StreakManager>();
    TransformExtensions::SetCanvasLayer(object(), CanvasManager::Layer::UI);
    setupCards();
    for (const Object &holder : _extraCards)
        if (const auto back = makeBack(holder); holder == _extraCards.front())
            _buyMoreButton->setTarget(back->backImage());
}

void SharedDeckArea::addListeners() {
    const auto game = Game::Context<PlayState>();
    const auto drawPile = game->drawPile();
    _drawPile = drawPile;
    _sharedPlayPile = Game::Context<SharedObjectManager>()->sharedPlayPile();
    const auto follow = [this](auto &event, auto handler) { _listeners.push_back(event.add(this, handler)); };
    follow(game->onPostGameBegin, [this] { inPostGame(); });
    follow(_sharedPlayPile->onUpdatePlayPile, [this](const NumSuit &) { lookForWild(); });
    follow(drawPile->onDrawCard, [this](const auto &card) { cardDrawn(*card); });
    follow(drawPile->onPileSizeUpdated, [this] { updateCardCount(); });
    follow(game->playPile()->onUndoDrawCard, [this](const auto &) { retractLeaveArea(); });
    follow(Game::Context<PowerupManager>()->onWildUsed, [this] { lookForWild(); });
    follow(Game::Context<PowerupManager>()->onExtraCardPurchased, [this] { updateExtraCardDisplay(); });
}

// --- The stack ---

// All nine, also for a small pile: it may grow.
void SharedDeckArea::setupCards() {
    for (std::size_t place = 0; place < mostStacked; ++place) {
        SceneObject &card = makeBack(_stack)->object();
        const glm::vec2 offset = glm::vec2(_pileXOffset, _pileYOffset) * float(place);
        card.transform().setOffsets(offset, offset);
        card.setActive(false);
        _faceDownTransforms.push_back(&card);
    }
    _faceDownText->object().parent()->toFront();
}

MonoStateMachine::Object SharedDeckArea::faceDownTransform() const {
    return _faceDownTransforms[_pileIndex];
}

MonoStateMachine::Object SharedDeckArea::nextFaceDownTransform() const {
    const bool isEmpty = !faceDownTransform()->isShown();
    return _faceDownTransforms[isEmpty ? 0 : std::min(_pileIndex + 1, mostStacked - 1)];
}

void SharedDeckArea::updateCardCount() {
    const auto pile = _drawPile.lock();
    const int count = pile ? pile->pileSize() : 0;
    const std::size_t stacked = std::min(std::size_t(count), mostStacked);
    for (std::size_t place = 0; place < mostStacked; ++place)
        _faceDownTransforms[place]->setActive(place < stacked);
    _pileIndex = std::max<std::size_t>(stacked, 1) - 1;
    _faceDownText->setText(std::to_string(count));
    _faceDownText->object().parent()->transform().setAnchoredPosition(
        glm::vec2(_pileXOffset, _pileYOffset) * float(_pileIndex) + 1.0f);

    if (count > 0 && isIn<StateBuy>() && !postGame)
        toState<StateCards>();
    else if (count == 0 && isIn<StateCards>() && postGame)
        toState<StateEmpty>();
    else if (count == 0 && isIn<StateCards>())
        toState<StateBuy>();
}

void SharedDeckArea::addCardCounter() {
    _cardCounter->setActive(true);
}

void SharedDeckArea::playShakeAnimation() {
    if (_shaken) {
        _shake.kill();
        _shaken->transform().setAngle(0);
    }
    _shaken = faceDownTransform();
    _shake = CardMotion::shake(_shaken).onComplete(this, [this] { rotateBack(); });
}

void SharedDeckArea::rotateBack() {
    _shake = Sequence::make().append(CardMotion::straighten(_shaken));
}

// --- Drawing ---

void SharedDeckArea::tapFaceDown() {
    _justTapped = true;
    updateDrawButton();
    after(restAfterTap, this, [this] {
        _justTapped = false;
        updateDrawButton();
    });
    onFlipEvent.raise();
}

void SharedDeckArea::cardDrawn(const NumSuit &card) {
    if (_streakManager->streak() >= longStreak)
        SoundPlayer::PlaySound("Core/badDraw");
    CardSounds::playPlace();
    const Object top = faceDownTransform();
    updateCardCount(); // first, since the buy area comes to the front and the card shall fly over it
    SharedDrawCard::Make(
        card.cardNum(), top, _sharedPlayPile->faceUpTransform(), CardAnimation::BackToFront,
        [pile = _sharedPlayPile](const NumSuit &landed) { pile->updatePlayPile(landed); }, card.suit());
}

// On the pile itself: the picture of the card is late.
void SharedDeckArea::lookForWild() {
    const auto top = Game::Context<PlayState>()->playPile()->activeCard();
    _wildOnPile = top && top->suit() == Suit::Wild;
    updateDrawButton();
}

void SharedDeckArea::disableDrawButton() {
    _heldBack = true;
    updateDrawButton();
}

void SharedDeckArea::enableDrawButton() {
    _heldBack = false;
    updateDrawButton();
}

void SharedDeckArea::updateDrawButton() {
    _drawButton->setInteractable(!_justTapped && !_wildOnPile && !_heldBack);
}

// --- The empty pile ---

void SharedDeckArea::openBuyArea() {
    _buyAreaMoves.kill();
    _buyArea->setAlpha(0);
    _buyArea->setBlocksTaps(false);
    // A quick player still taps the stack that was there, and means neither to buy nor to leave.
    constexpr float fadeSeconds = 0.3f;
    _buyAreaMoves = Sequence::make()
                        .append(fade(_buyArea, 1, fadeSeconds).ease(Ease::InQuad))
                        .wait(TapPause::costly - fadeSeconds)
                        .call(this, [this] { _buyArea->setBlocksTaps(true); });
    TapPause::UntilRest(_buyMoreButton->object());
    fanExtraCards();
    popLeaveSign();
}

void SharedDeckArea::fanExtraCards() {
    for (std::size_t i = 0; i < _extraCards.size(); ++i) {
        placeLike(*_extraCards[i], *_extraCardsInitialTransform.at(i));
        _buyAreaMoves.insert(0, moveLike(*_extraCards[i], *_extraCardsFinalTransform.at(i), 1, Ease::OutBack));
    }
}

void SharedDeckArea::popLeaveSign() {
    placeLike(*_leaveSign, *_leaveSignInitialRotation);
    _buyAreaMoves.insert(0, moveLike(*_leaveSign, *_leaveSignFinalRotation, 1, Ease::OutBounce));
}

// It has faded by the time that the first new card lands and the stack takes its place.
void SharedDeckArea::retractLeaveArea() {
    if (!isIn<StateBuy>())
        return;
    _buyAreaMoves.kill();
    _buyArea->setBlocksTaps(false);
    _buyAreaMoves = Sequence::make().append(fade(_buyArea, 0, 0.3f).ease(Ease::InQuad));
    for (std::size_t i = 0; i < _extraCards.size(); ++i)
        _buyAreaMoves.insert(0, moveLike(*_extraCards[i], *_extraCardsInitialTransform.at(i), 0.5f, Ease::OutQuad));
    _buyAreaMoves.insert(0, moveLike(*_leaveSign, *_leaveSignInitialRotation, 0.5f, Ease::OutQuad));
}

void SharedDeckArea::updateExtraCardDisplay() {
    _extraCardsController->updatePayout();
    if (Game::Context<PowerupManager>()->canPurchaseExtraCards())
        return;
    _buyMoreButton->setInteractable(false);
    _extraCardsController->object().setActive(false);
    _extraCardsText->setKey("Source.NO_EXTRA_CARDS");
}

void SharedDeckArea::tapLeave() {
    ModalWinStreakEnding::Make();
}

// --- Coming and going ---

void SharedDeckArea::inPostGame() {
    _leaveButton->setInteractable(false);
    _buyMoreButton->setInteractable(false);
    postGame = true;
    if (isIn<StateBuy>())
        animateOut([this] { toState<StateEmpty>(); });
}

void SharedDeckArea::animateIn(std::function<void()> callback) {
    Tween slide = moveAnchoredY(this, 32, Helpers::animationLength("deck_slide_in_time")).ease(Ease::OutBack);
    if (callback)
        slide.onComplete(this, std::move(callback));
}

void SharedDeckArea::animateOut(std::function<void()> callback) {
    Tween slide = moveWorldY(this, -500, Helpers::animationLength("deck_slide_out_time")).ease(Ease::InBack);
    if (callback)
        slide.onComplete(this, std::move(callback));
}
