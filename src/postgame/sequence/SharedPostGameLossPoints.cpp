/*
 * Runs the sequence after a lost game, mostly as a chain in which a step hands the next one on as
 * a callback. The table is cleared, the score comes onto a board, and `update` watches a fuse that
 * ends in an explosion or, after a watched video, in dynamite that sinks away. Both endings set
 * `_loserPoints` and meet in `settlePoints`, which may double it before the report. The answer
 * then leads through leaderboard, chest and puzzle to `finalAction`, which passes it to the
 * callback. With `NoPointsFlow` at 1 the chain jumps from the cleared table to the report.
 */
#include "postgame/sequence/SharedPostGameLossPoints.h"

#include "contract/AdPlacementId.h"
#include "core/config/Config.h"
#include "core/config/SettingId.h"
#include "core/config/Settings.h"
#include "core/contexts/Game.h"
#include "core/creation/Creation.h"
#include "core/values/Chance.h"
#include "core/values/Formatting.h"
#include "data/player/Progress.h"
#include "engine/motion/clips/AnimationController.h"
#include "engine/object/Register.h"
#include "engine/object/Waiting.h"
#include "engine/text/Text.h"
#include "engine/value/Convert.h"
#include "game/powerups/SharedPowerupUI.h"
#include "game/round/PlayState.h"
#include "game/round/SharedObjectManager.h"
#include "game/scoring/ScoreManager.h"
#include "game/table/PlayArea.h"
#include "platform/analytics/AnalyticsWrapper.h"
#include "postgame/report/GameReport.h"
#include "postgame/sequence/ModalPostGameAdPlacement.h"
#include "ui/animation/ABAnimation.h"
#include "ui/canvas/CanvasManager.h"
#include "ui/sound/SoundPlayer.h"
#include "ui/text/PolishingTextTween.h"

using namespace engine;
using Self = SharedPostGameLossPoints;

// At a quarter of the normal speed the fuse lasts four times as long: a clip of 2 seconds would
// leave 8 for an answer.
static constexpr float slowFuse = 0.25f; // while the video is offered

REGISTER(SharedPostGameLossPoints, PostGameSteps) {
    field("_pointsTextOne", &Self::_pointsTextOne).required();
    field("_pointsTextTwo", &Self::_pointsTextTwo).required();
    field("_dynamiteArea", &Self::_dynamiteArea).required();
    field("_pointsParent", &Self::_pointsParent).required();
    field("_pointsLand", &Self::_pointsLand).required();
    // Not required: with an empty list `setExplosion` stops at its first call, and the explosion
    // goes on without flames.
    field("_explosions", &Self::_explosions);
    field("_launchPointsText", &Self::_launchPointsText);
    field("_dynamiteAnimator", &Self::_dynamiteAnimator).required();
}

Ref<SharedPostGameLossPoints> SharedPostGameLossPoints::Make(ServerRequest::Callback callback) {
    const auto made = Helpers::create<Self>("shared/sharedPostGameLossPoints");
    made->_callback = std::move(callback);
    made->_gameLossPlacement = made->setUp(AdPlacementId::SavePoints);
    // Starts last, since `step4` reads the placement and `finalAction` the callback.
    made->startLossFlow();
    return made;
}

// --- The table is cleared ---

void SharedPostGameLossPoints::startLossFlow() {
    Game::Context<SharedObjectManager>()->sharedPowerupUI()->animateQuickDrawLoss(step(&Self::step0));
}

void SharedPostGameLossPoints::step0() {
    Game::Context<PlayState>()->playArea()->clearLevel(step(&Self::afterCardsFell));
}

void SharedPostGameLossPoints::afterCardsFell() {
    // The short way passes by all that sets `_loserPoints`, so the loss is reported with 0.
    if (Helpers::settingInt(SettingId::NoPointsFlow) == 1)
        step6();
    else
        showInterstitial();
}

void SharedPostGameLossPoints::showInterstitial() {
    playInterstitial(step(&Self::step1));
}

// --- The dynamite ---

void SharedPostGameLossPoints::step1() {
    _pointsArea->setActive(true);
    _pointsArea->transform().setScale(0.01f);
    scale(_pointsArea, 1, 0.5f).ease(Ease::OutBack).onComplete(this, [this] { step2(); });
}

void SharedPostGameLossPoints::step2() {
    bringScoreTo(_pointsParent, step(&Self::step3));
}

void SharedPostGameLossPoints::step3() {
    _scoreText->object().setParent(_pointsParent);
    moveLocalY(_dynamiteArea, -100, 1).onComplete(this, step(&Self::step4));
}

void SharedPostGameLossPoints::step4() {
    _animPlaying = true;
    scale(_pointsTextTwo, 1, 0.25f).ease(Ease::OutBack); // not before: the dynamite comes up through its place
    _dynamiteAnimator->setTrigger("explode");
    SoundPlayer::PlaySound("Core/powerUps/fuseShort");
    // A score of 0 leaves nothing to save. Without an offer the fuse burns at full speed, and
    // `update` goes on to `step5` at its end.
    if (Game::Context<ScoreManager>()->score() == 0 || !canOffer(_gameLossPlacement))
        return;
    _isOffered = true;
    _offer = ModalPostGameAdPlacement::Make(0, _scoreText, step(&Self::step5Ad), false, _gameLossPlacement,
                                            step(&Self::holdFuse));
    if (Config::HardwarePlatform() != HardwarePlatform::Editor)
        AnalyticsWrapper::AdOffer(true, AnalyticsWrapper::AdNetwork::None, "4");
}

void SharedPostGameLossPoints::holdFuse() {
    // `update` sets the speed anew on each pass, so this flag has to keep it out, or the fuse
    // would burn on behind the video.
    _adInvoked = true;
    _dynamiteAnimator->setSpeed(0);
}

// Once the video is offered, only the offer's answer decides: the end of the fuse merely asks for it. While the player
// reads a page, the fuse doesn't burn.
void SharedPostGameLossPoints::update() {
    if (!_animPlaying || _adInvoked)
        return;
    _dynamiteAnimator->setSpeed(ModalStack::IsCovered() ? 0 : _isOffered ? slowFuse : 1);
    if (!_dynamiteAnimator->hasPlayedToEnd())
        return;
    // Cleared before either branch, so that the end of the fuse is handled once.
    _animPlaying = false;
    if (!_isOffered)
        step5();
    else if (_offer) // else its answer waits behind a page that the player reads
        _offer->end();
}

void SharedPostGameLossPoints::step5Ad(bool watched) {
    // The answer may come while the fuse still burns. Without this, `update` would reach the end
    // of the clip later and act on it a second time.
    _animPlaying = false;
    if (!watched)
        return step5();
    // `holdFuse` may have left the animator at speed 0, and `update` no longer touches it.
    _dynamiteAnimator->setSpeed(1);
    moveLocalY(_dynamiteArea, -1000, 1).onComplete(this, [this] { _dynamiteArea->setActive(false); });
    shrinkLabels();
    // `saveScore` has to come before the reading. The explosion reads `scoreOfLoss` too, in
    // `setLoserPoints`, but without that call.
    Game::Context<ScoreManager>()->saveScore();
    _loserPoints = Game::Context<ScoreManager>()->scoreOfLoss();
    after(0.5f, this, step(&Self::settlePoints));
}

void SharedPostGameLossPoints::step5() {
    SoundPlayer::PlaySound("Core/traps/explosion");
    shakeAnchored(_pointsArea, 0.5f, 24.f, {.vibrato = 30});
    setExplosion();
    // The points must be there before `settlePoints` runs, 0.25 seconds against 0.5. With the
    // delays the other way round, it would settle the 0 that `_loserPoints` starts with.
    after(0.25f, this, [this] { setLoserPoints(); });
    after(0.5f, this, step(&Self::settlePoints));
}

// Lights one flame and calls itself for the next, until the list is used up: three flames start at
// 0, 0.1 and 0.2 seconds. Nothing waits for the last, so a long list still goes on when
// `settlePoints` runs.
void SharedPostGameLossPoints::setExplosion() {
    if (_explosionIndex == _explosions.size())
        return;
    _explosions[_explosionIndex++]->setTrigger("flame");
    after(0.1f, this, [this] { setExplosion(); });
}

void SharedPostGameLossPoints::setLoserPoints() {
    _dynamiteArea->setActive(false);
    const int score = Game::Context<ScoreManager>()->score();
    // The numbers thrown about below are only for show; from here on `_loserPoints` is what
    // counts.
    _loserPoints = Game::Context<ScoreManager>()->scoreOfLoss();
    // A small score has fewer parts than there are texts.
    const std::vector<int> parts = Helpers::distibuteValue(score, int(_launchPointsText.size()), 10);
    for (std::size_t i = 0; i < std::min(parts.size(), _launchPointsText.size()); ++i) {
        _launchPointsText[i]->setText(Helpers::Grouped(parts[i]));
        launch(&_launchPointsText[i]->object());
    }
    shrinkLabels();
    _scoreText->setValue(_loserPoints, PolishingTextTween::AnimationMode::Never);
}

// Tosses the object down and to a random side while it spins for the same 0.75 seconds, then
// destroys it. The caller gives the object up and can't use it again.
void SharedPostGameLossPoints::launch(const Object &launchMe) {
    launchMe->setActive(true);
    launchMe->transform().setSize({64, 64});
    const float unit = CanvasManager::PixelsPerUnit(), aside = float(Helpers::Random(-1000, 1001));
    const glm::vec3 to(launchMe->transform().worldPosition().x + aside * unit, -500 * unit, 0);
    ABAnimation::Anim_TossUp(Sequence::make(), launchMe, to, 0.75f)
        .insert(0, spin(launchMe, 1080, 0.75f).ease(Ease::Linear))
        .onComplete(this, [launchMe] { launchMe->destroy(); });
}

void SharedPostGameLossPoints::shrinkLabels() {
    scale(_pointsTextOne, 0, 0.5f);
    scale(_pointsTextTwo, 0, 0.5f);
}

// --- The report ---

void SharedPostGameLossPoints::settlePoints() {
    // Double XP is settled before the report, so the report includes it: 120 points kept are sent
    // as 240.
    if (Game::Context<ScoreManager>()->xpDoubled())
        setDoublePoints();
    else
        step6();
}

void SharedPostGameLossPoints::setDoublePoints() {
    flyDoubleXpTo(_pointsLand, step(&Self::doublePoints));
}

void SharedPostGameLossPoints::doublePoints() {
    // The member is doubled before the count on the screen begins, so `step6` finds the new value.
    countScoreTo(_loserPoints *= 2, "Core/doubleXP", step(&Self::step6));
}

void SharedPostGameLossPoints::step6() {
    awaitLandings(step(&Self::sendReport));
}

void SharedPostGameLossPoints::sendReport() {
    const bool showsPoints = Helpers::settingInt(SettingId::NoPointsFlow) == 0;
    Game::Context<GameReport>()->sendLoss(_loserPoints,
                                          awaitReport(step(showsPoints ? &Self::step7 : &Self::postgameChestsBucket)));
}

void SharedPostGameLossPoints::step7(const ServerRequest::Ref &answer) {
    // When `accept` turns the answer down, none of the later steps is started from here.
    if (!accept(answer))
        return;
    // Without leaderboards the doubling by the event is passed over as well.
    if (Helpers::FeatureIsUnlocked(Feature::Leaderboards))
        showDoublePointsEventXp();
    else
        afterSlideOut();
}

// --- What it has brought ---

void SharedPostGameLossPoints::showDoublePointsEventXp() {
    playDoublePointsEvent(step(&Self::doublePointsEvent), step(&Self::drawLeaderboard));
}

void SharedPostGameLossPoints::doublePointsEvent() {
    // This comes after the report and changes only what is shown and what the leaderboard gets:
    // 240 reported points become 480. No next step is given, as `playDoublePointsEvent` has
    // already received it.
    countScoreTo(_loserPoints *= 2, "PostGame/going_up");
}

void SharedPostGameLossPoints::drawLeaderboard() {
    // With 0 points the leaderboard is left out, but the chain must go on, or `finalAction` would
    // never run the callback.
    if (_loserPoints > 0)
        playLeaderboard(_loserPoints, step(&Self::afterSlideOut));
    else
        afterSlideOut();
}

void SharedPostGameLossPoints::afterSlideOut() {
    putScoreAway(step(&Self::postgameChests));
}

void SharedPostGameLossPoints::postgameChestsBucket(const ServerRequest::Ref &answer) {
    // This way doesn't go through `accept`, so it stores the answer itself for `finalAction`.
    _req = answer;
    afterSlideOut();
}

void SharedPostGameLossPoints::postgameChests() {
    playChest(step(&Self::showPuzzle));
}

void SharedPostGameLossPoints::showPuzzle() {
    playPuzzle(step(&Self::finalAction));
}

void SharedPostGameLossPoints::finalAction() {
    object().destroy();
    _callback(_req);
}
