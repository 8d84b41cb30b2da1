#include "postgame/sequence/SharedPostGameAnimation.h"

#include "contract/AdPlacementId.h"
#include "core/config/Config.h"
#include "core/config/SettingId.h"
#include "core/config/Settings.h"
#include "core/contexts/Game.h"
#include "core/creation/Creation.h"
#include "data/player/Progress.h"
#include "engine/draw/CanvasGroup.h"
#include "engine/object/Register.h"
#include "engine/object/Waiting.h"
#include "events/collections/SharedCollectionRewards.h"
#include "game/cards/DrawPile.h"
#include "game/powerups/PowerupManager.h"
#include "game/round/PlayState.h"
#include "game/round/SharedObjectManager.h"
#include "game/scoring/ScoreManager.h"
#include "game/views/SharedCard.h"
#include "game/views/SharedDeckArea.h"
#include "postgame/experience/SharedOneUpText.h"
#include "postgame/minigames/SharedPostGameQuickDraw.h"
#include "postgame/panels/SharedPostGameStreakReward.h"
#include "postgame/panels/SharedPostGameTierProgress.h"
#include "postgame/panels/SharedPostGameWellDone.h"
#include "postgame/report/GameReport.h"
#include "postgame/report/RewardManager.h"
#include "postgame/sequence/ModalPostGameAdPlacement.h"
#include "postgame/sequence/ModalPostGameLevel.h"
#include "postgame/sequence/ModalPostGameNext.h"
#include "postgame/sequence/SharedPostGameLossPoints.h"
#include "shop/currencies/LocalCoinManager.h"
#include "ui/animation/ABAnimation.h"
#include "ui/bars/ModalStackMain.h"
#include "ui/canvas/CanvasManager.h"
#include "ui/sound/CardSounds.h"
#include "ui/text/PolishingTextTween.h"

using namespace engine;
using Self = SharedPostGameAnimation;

namespace {

void slideCardOff(const SharedDeckArea &deck, float seconds) {
    const float unit = CanvasManager::PixelsPerUnit();
    const auto card = SharedCard::Make(Suit{}, 1, false);
    TransformExtensions::SetCanvasLayer(card->object(), CanvasManager::Layer::UI);
    card->object().add<CanvasGroup>();
    Transform &place = card->object().transform();
    place.setAnchors(glm::vec2(0.5f), glm::vec2(0.5f));
    place.setSize({115, 155});
    place.setWorldPosition(deck.faceDownTransform()->transform().worldPosition() + glm::vec3(0, 150 * unit, 0));
    const glm::vec3 above = deck.object().transform().worldPosition() + glm::vec3(0, 300 * unit, 0);
    ABAnimation::Anim_SlideFade(Sequence::make(), card, above, seconds).onComplete(card.get(), [card] {
        card->object().destroy();
    });
}

} // namespace

REGISTER(SharedPostGameAnimation, PostGameSteps) {
    field("_shield", &Self::_shield).required();
    field("_burnCardSlideDuration", &Self::_burnCardSlideDuration);
    field("_burnCardPointsDuration", &Self::_burnCardPointsDuration);
}

Ref<SharedPostGameAnimation> SharedPostGameAnimation::Make(std::function<void(bool)> callback) {
    const auto made = Helpers::create<Self>("shared/sharedPostGameAnimation");
    made->_callback = std::move(callback);
    made->_doublePoints = made->setUp(AdPlacementId::DoublePoints);
    TransformExtensions::SetCanvasLayer(*made->_shield, CanvasManager::Layer::UI);
    made->_playState = Game::Context<PlayState>();
    made->_events = Game::Context<EventSync>()->events();
    ModalStackMain::ReadAhead(made.get());
    made->startWonOrLoss();
    return made;
}

void SharedPostGameAnimation::startWonOrLoss() {
    if (_playState->won())
        showQuickDrawGame();
    else
        SharedPostGameLossPoints::Make(step(&Self::endLossFlow));
}

void SharedPostGameAnimation::endLossFlow(const ServerRequest::Ref &req) {
    _req = req;
    showGameFinalAction();
}

// --- The celebration ---

void SharedPostGameAnimation::showQuickDrawGame() {
    if (Game::Context<PowerupManager>()->quickDrawBonus())
        after(1, this, step(&Self::playQuickDrawGame));
    else
        showWellDone();
}

void SharedPostGameAnimation::playQuickDrawGame() {
    SharedPostGameQuickDraw::Make(Game::Context<PowerupManager>()->quickDrawsUsed(), step(&Self::showWellDone));
}

void SharedPostGameAnimation::showWellDone() {
    SharedPostGameWellDone::Make(step(&Self::showInterstitial));
}

void SharedPostGameAnimation::showInterstitial() {
    if (Config::HardwarePlatform() == HardwarePlatform::WebGL)
        cashOurRemaingingCards();
    else
        playInterstitial(step(&Self::cashOurRemaingingCards));
}

// --- Points for the cards that are left ---

void SharedPostGameAnimation::cashOurRemaingingCards() {
    if (_playState->drawPile()->pileSize() == 0) {
        after(0.4f, this, step(&Self::checkflow));
        return;
    }
    burnCard(Game::Context<GameReport>()->pointsOfNextCards(1));
}

void SharedPostGameAnimation::burnCard(int value) {
    const auto deck = Game::Context<SharedObjectManager>()->sharedDeckArea();
    _playState->drawPile()->burnCard();
    slideCardOff(*deck, _burnCardSlideDuration);
    const auto risen = [self = Ref(this), value] {
        if (self)
            self->afterBurnOneUp(value);
    };
    _burnOneUp = SharedOneUpText::Make(&deck->object(), {0, 100}, value, risen, 0, true,
                                       SharedOneUpText::PostAnimationHandler::Leave, _burnCardPointsDuration, true);
    CardSounds::playSlide();
}

void SharedPostGameAnimation::afterBurnOneUp(int value) {
    Game::Context<ScoreManager>()->givePoints(value);
    Game::Context<GameReport>()->countCashedCard();
    ABAnimation::Anim_SimpleMove(Sequence::make(), _burnOneUp, _scoreText, _burnCardPointsDuration)
        .onComplete(this, [this] {
            _burnOneUp->object().destroy();
            cashOurRemaingingCards();
        });
}

// --- The offer and the report ---

void SharedPostGameAnimation::checkflow() {
    _pointsFlowActive =
        Helpers::settingInt(SettingId::NoPointsFlow) == 0 && Helpers::FeatureIsUnlocked(Feature::Leaderboards);
    if (_pointsFlowActive)
        moveScoreToCenter();
    else
        submitScore();
}

void SharedPostGameAnimation::moveScoreToCenter() {
    _pointsArea->setActive(true);
    bringScoreTo(&object(), step(&Self::launchAdPlacement));
}

void SharedPostGameAnimation::launchAdPlacement() {
    if (canOffer(_doublePoints))
        ModalPostGameAdPlacement::Make(float(Game::Context<ScoreManager>()->score()), _scoreText,
                                       step(&Self::afterAdplacement), true, _doublePoints);
    else
        submitScore();
}

// The offer has added the points by itself.
void SharedPostGameAnimation::afterAdplacement(bool) {
    submitScore();
}

void SharedPostGameAnimation::submitScore() {
    awaitLandings(step(&Self::sendReport));
}

void SharedPostGameAnimation::sendReport() {
    collectionPieces = Game::Context<RewardManager>()->collectionPieces();
    Game::Context<GameReport>()->sendWin(awaitReport(step(&Self::afterSubmit)));
}

void SharedPostGameAnimation::afterSubmit(const ServerRequest::Ref &answer) {
    if (!accept(answer))
        return;
    const auto score = Game::Context<ScoreManager>();
    _score = score->score();
    if (!_pointsFlowActive)
        showChest();
    else if (score->xpDoubled())
        showDoubleXp();
    else
        showDoublePointsEventXp();
}

// --- The points' way into the tournament ---

void SharedPostGameAnimation::showDoubleXp() {
    flyDoubleXpTo(&object(), step(&Self::doublePoints));
}

void SharedPostGameAnimation::doublePoints() {
    countScoreTo(_score *= 2, "PostGame/going_up", step(&Self::showDoublePointsEventXp));
}

void SharedPostGameAnimation::showDoublePointsEventXp() {
    playDoublePointsEvent(step(&Self::doublePointsEvent), step(&Self::drawLeaderboard));
}

void SharedPostGameAnimation::doublePointsEvent() {
    countScoreTo(_score *= 2, "PostGame/going_up");
}

void SharedPostGameAnimation::drawLeaderboard() {
    playLeaderboard(_score, step(&Self::afterSlideOut));
}

void SharedPostGameAnimation::afterSlideOut() {
    putScoreAway(step(&Self::showTierProgress));
}

void SharedPostGameAnimation::showTierProgress() {
    if (Helpers::settingBool("post_game_show_tier_progress"))
        SharedPostGameTierProgress::Make(_req, step(&Self::showChest));
    else
        showChest();
}

// --- Prizes ---

void SharedPostGameAnimation::showChest() {
    playChest(step(&Self::showFireStreakBonus));
}

void SharedPostGameAnimation::showFireStreakBonus() {
    if (const auto rewards = Game::Context<RewardManager>()->stampedeRewardsOfWin())
        SharedPostGameStreakReward::Make(rewards, step(&Self::showPuzzle));
    else
        showPuzzle();
}

void SharedPostGameAnimation::showPuzzle() {
    playPuzzle(step(&Self::showCollection));
}

void SharedPostGameAnimation::showCollection() {
    while (_eventCycleIndex < _events.size()) {
        const EventSync::EventRef event = _events[_eventCycleIndex++];
        if (event->running() && event->themeType() == "Single Player Collection" &&
            std::ranges::count(collectionPieces, event->subType(), &CollectionItem::collectionID) > 0) {
            SharedCollectionRewards::Make(event->subType(), collectionPieces, step(&Self::showCollection));
            return;
        }
    }
    showGameFinalAction();
}

// --- The end ---

void SharedPostGameAnimation::showGameFinalAction() {
    Game::Context<LocalCoinManager>()->followServer();
    if (Helpers::settingInt(SettingId::LevelDialogEndsGame) != 0)
        ModalPostGameLevel::Make(_playState->won(), step(&Self::playAgain), step(&Self::leave), _req);
    else if (PostGameChoice::IsMadeForPlayer())
        playAgain();
    else
        ModalPostGameNext::Make(_playState->won(), step(&Self::playAgain), step(&Self::leave), _req);
}

void SharedPostGameAnimation::end(bool playAgain) {
    const auto callback = std::exchange(_callback, nullptr);
    object().destroy();
    if (callback)
        callback(playAgain);
}
