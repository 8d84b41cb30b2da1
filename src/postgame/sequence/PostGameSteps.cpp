#include "postgame/sequence/PostGameSteps.h"

#include "contract/AnswerCode.h"
#include "core/config/Config.h"
#include "core/contexts/Game.h"
#include "data/tables/LocalizationLoader.h"
#include "engine/base/Time.h"
#include "engine/motion/clips/AnimationController.h"
#include "engine/object/Callbacks.h"
#include "engine/object/Register.h"
#include "engine/object/Waiting.h"
#include "engine/value/Convert.h"
#include "events/puzzles/SharedPuzzleExchange.h"
#include "events/schedule/EventSync.h"
#include "game/round/ModalGameWait.h"
#include "game/round/PlayState.h"
#include "game/round/SharedObjectManager.h"
#include "game/scoring/SharedTopGameBar.h"
#include "game/table/PlayArea.h"
#include "platform/ads/AdDriver.h"
#include "platform/ads/AdPlacement.h"
#include "postgame/experience/SharedXp.h"
#include "postgame/leaderboard/ChickletAnimatedLeaderboard.h"
#include "postgame/leaderboard/SharedAnimatedLeaderboard.h"
#include "postgame/minigames/SharedPostGameChest.h"
#include "postgame/panels/SharedPostGameDoublePoints.h"
#include "postgame/report/ChestManager.h"
#include "shop/currencies/LocalCoinManager.h"
#include "ui/dialogs/ModalMessage.h"
#include "ui/modals/ModalStack.h"
#include "ui/sound/SoundPlayer.h"
#include "ui/text/PolishingTextTween.h"

using namespace engine;

namespace {

constexpr double longestFlight = 15; // seconds
constexpr float besideLeaderboard = -700;

void toVeryFront(SceneObject &object) {
    TransformExtensions::SetCanvasLayer(object, CanvasManager::Layer::TopMost, true);
    object.toFront();
}

// What another window has reported is counted.
void tellRefusal(const ServerRequest::Ref &answer) {
    if (answer->parsed()["code"].integer() != AnswerCode::Claimed)
        ModalMessage::Make(LocalizationLoader::GetLocalized("Source.RESULT_NOT_TAKEN"));
}

} // namespace

REGISTER(PostGameSteps, Component) {
    field("_pointsArea", &PostGameSteps::_pointsArea).required();
    field("_doubleXpAnimators", &PostGameSteps::_doubleXpAnimators);
}

Ref<AdPlacement> PostGameSteps::setUp(int videoPlacement) {
    TransformExtensions::SetCanvasLayer(object(), CanvasManager::Layer::TopMost);
    _pointsArea->setActive(false);
    _scoreText = Game::Context<SharedObjectManager>()->sharedTopGameBar()->scoreArea()->component<PolishingTextTween>();
    if (!AdPlayer::IsReady())
        return nullptr;
    _interstitial = AdPlayer::GetPlacement(AdPlacementId::Interstitial);
    const auto video = AdPlayer::GetPlacement(videoPlacement);
    _isVideoReady = Config::HardwarePlatform() == HardwarePlatform::Editor || (video && video->isAvailable());
    if (video && !_isVideoReady)
        listen(video->getDriver()->onVideoLoaded, [this] { _isVideoReady = true; });
    return video;
}

bool PostGameSteps::canOffer(const Ref<AdPlacement> &video) const {
    return _isVideoReady && video && video->isAvailable();
}

void PostGameSteps::awaitLandings(Step next) {
    awaitLandings(std::move(next), Time::game() + longestFlight);
}

// A key hands its rewards over only at the end of its flight. Coins that were just bought reach the counter once the
// player has seen them: those of the game, which it shows already, mustn't come with them.
void PostGameSteps::awaitLandings(Step next, double deadline) {
    const bool allLanded = Game::Context<LocalCoinManager>()->allLanded() &&
                           !Game::Context<PlayState>()->playArea()->isKeyInFlight() &&
                           !ServerRequest::ProcessResponsesPaused();
    if (allLanded || Time::game() > deadline)
        next();
    else
        after(0.1f, this, [=, this] { awaitLandings(next, deadline); });
}

void PostGameSteps::playInterstitial(Step next) {
    if (_interstitial && _interstitial->isAvailable() && AdPlayer::CanWatchInterstitial(AdPlacementId::Interstitial))
        _interstitial->play([next](AdPlayer::ViewResult) { next(); });
    else
        next();
}

PostGameSteps::Step PostGameSteps::beginWait() {
    return ModalGameWait::Begin(this, "Source.RESULT_WAITS", [] { Game::Singleton()->reloadScene("contextMain"); });
}

ServerRequest::Callback PostGameSteps::awaitReport(ServerRequest::Callback next) {
    return [self = Ref(this), endWait = beginWait(), next = std::move(next)](const ServerRequest::Ref &answer) {
        endWait();
        if (self)
            next(answer);
        else if (!answer->succeeded())
            tellRefusal(answer);
    };
}

bool PostGameSteps::accept(const ServerRequest::Ref &answer) {
    _req = answer;
    if (!answer->succeeded())
        Game::Singleton()->reloadScene("contextMain", [answer] { tellRefusal(answer); });
    return answer->succeeded();
}

// --- The score ---

// In the sequence's own units and hung on its middle, so that it arrives and stays also when the window changes.
void PostGameSteps::bringScoreTo(const Object &place, Step next) {
    _scoreText->object().setParent(&object());
    Transform &score = _scoreText->object().transform();
    const glm::vec2 size = score.rect().size();
    const glm::vec3 start = score.worldPosition();
    score.setAnchors(glm::vec2(0.5f), glm::vec2(0.5f));
    score.setSize(size);
    score.setWorldPosition(start);
    const glm::vec3 destination = object().transform().toLocal(place->transform().worldPosition());
    moveLocal(_scoreText, destination, 0.33f).onComplete(this, std::move(next));
    scale(_scoreText, 3, 1); // goes on growing while the next step begins
}

void PostGameSteps::flyDoubleXpTo(const Object &place, Step next) {
    const Object marker = Game::Context<SharedObjectManager>()->sharedTopGameBar()->animatedXp();
    if (!marker)
        return next();
    toVeryFront(*marker);
    marker->component<SharedXp>()->setMoveAnimation(marker->transform().worldPosition(), place, 0,
                                                    PostXPAnimation::Animate, std::move(next),
                                                    step(&PostGameSteps::triggerAnimations), 169);
}

void PostGameSteps::triggerAnimations() {
    for (const auto &animator : _doubleXpAnimators)
        animator->setTrigger("land");
}

void PostGameSteps::countScoreTo(int points, std::string_view sound, Step next) {
    SoundPlayer::PlaySound(sound);
    _scoreText->setValue(points, PolishingTextTween::AnimationMode::Default, std::move(next));
}

void PostGameSteps::playDoublePointsEvent(Step update, Step next) {
    if (const auto event = EventSync::Current(EventType::DoublePoints); event && event->hasJoin())
        SharedPostGameDoublePoints::Make(std::move(update), std::move(next));
    else
        next();
}

void PostGameSteps::playLeaderboard(int points, Step next) {
    const Step endWait = beginWait();
    const auto made = [=, this](const Ref<SharedAnimatedLeaderboard> &leaderboard) {
        endWait();
        afterLeaderboard(leaderboard, next);
    };
    SharedAnimatedLeaderboard::MakeForCurrentEvent(EventType::SoloTournament, float(points), this, made,
                                                   inTurn(endWait, next));
}

void PostGameSteps::afterLeaderboard(const Ref<SharedAnimatedLeaderboard> &leaderboard, Step next) {
    _leaderboard = leaderboard;
    moveAnchoredX(this, besideLeaderboard, 0.6f).ease(Ease::InOutQuad);
    scale(this, 0.6f, 0.6f).ease(Ease::InOutQuad);
    leaderboard->hookBeforeScrollToNewScore.add(this, [this](const Hook::Ref &run) {
        ModalStack::WhenUncovered(this, [this, run] { beforeScrollToNewScore([run] { run->resume(); }); });
    });
    leaderboard->hookEnd.add(this, [next](const Hook::Ref &run) {
        run->resume();
        next();
    });
}

void PostGameSteps::beforeScrollToNewScore(Step resume) {
    SoundPlayer::PlaySound("PostGame/throw");
    toVeryFront(_scoreText->object());
    scale(_pointsArea, 0, 0.4f).ease(Ease::InBack).onComplete(this, [this] { _pointsArea->setActive(false); });
    _leaderboard->myChicklet()->receive(_scoreText).onComplete(this, std::move(resume));
}

// Without a leaderboard to take it, it would stand in front of all that follows.
void PostGameSteps::putScoreAway(Step next) {
    if (!_pointsArea->isShown())
        return next();
    _scoreText->object().setParent(_pointsArea);
    scale(_pointsArea, 0, 1).ease(Ease::InBack).onComplete(this, std::move(next));
}

// --- Prizes ---

void PostGameSteps::playChest(Step next) {
    if (_req->succeeded() && Game::Context<ChestManager>()->chest() > 0)
        SharedPostGameChest::Make(convert::toInt32(_req->parsed()["chestPocket"]), std::move(next));
    else
        next();
}

void PostGameSteps::playPuzzle(Step next) {
    if (SharedPuzzleExchange::WaitingPieces() > 0)
        SharedPuzzleExchange::Make(std::move(next));
    else
        next();
}
