#pragma once

#include "core/states/MonoStateMachine.h"

class ChickletProgressTarget;
class FeatureUnlocker;
class MonoTray;
class PolishingTextTween;
class StreakManager;
namespace engine {
class AnimationController;
class Button;
class Image;
class Text;
} // namespace engine

// The bar over the card table: the leave button, score and rounds, the streak bar with its counter and its bull, the
// chest, coins and gems. It only shows what the game's managers tell it.
//
// Things that fly find its parts by their names: "barMinStreakText", "scoreText", "coinReceiver", "StateChestActive".
class SharedTopGameBar : public MonoStateMachine {
    REGISTERED;

public:
    using Callback = std::function<void()>;

    static engine::Ref<SharedTopGameBar> Make();

    void make();
    void addListeners();
    void removeListeners();

    void updateScore(int score);
    void updateCurrentRound(int currentRound);
    void updateStreakCount(int streakCount);
    // The callback comes when the bar is there; never while streaks are locked, or if a later call overtakes this one.
    void updateStreakBar(float streakOneProgress, float streakTwoProgress, Callback callback = nullptr);
    void setMinStreak(int minStreak) { _minStreak = minStreak; }
    void addChest();
    void chestFound();

    void setDebugArea(int levelId);
    void tapDebugArea() { _debugArea->setActive(false); }
    void tapMenu() { onQuit.raise(); }
    void setLeaveButtonInteractable(bool interactable);

    // Where points and the double-points marker fly to, and that marker once it has landed.
    const Object &scoreArea() const { return _scoreArea; }
    const Object &doubleXpArea() const { return _doubleXpArea; }
    const Object &animatedXp() const { return _animatedXp; }
    void setDoubleXP(const Object &marker) { _animatedXp = marker; }

    engine::Event<> onQuit;

    void started() override;

private:
    struct StateNoFlame : MonoState {};
    struct StateSmallFlame : MonoState {};
    struct StateMediumFlame : MonoState {};
    struct StateLargeFlame : MonoState {};
    struct StateChestNone : MonoState {};
    struct StateChestActive : MonoState {};
    struct StateChestFound : MonoState {};

    void moveFills(float one, float two, Callback callback);
    void stirBull(float one, float two);

    Object _debugArea;
    engine::Ref<engine::Text> _levelIdText;
    engine::Ref<engine::Button> _menuButton;
    engine::Ref<StreakManager> _streakManager;
    engine::Ref<FeatureUnlocker> _streakUnlocker;
    engine::Ref<engine::Image> _streakProgressBar1;
    engine::Ref<engine::Image> _streakProgressBar2;
    engine::Ref<engine::AnimationController> _explosionAnimator;
    engine::Ref<engine::AnimationController> _streakBullAnimator;
    engine::Ref<engine::Text> _minStreakText;
    Object _burstObject; // glows behind the counter when the minimum is reached
    Object _scoreArea;
    engine::Ref<engine::Text> _scoreText;
    engine::Ref<PolishingTextTween> _scorePolishingText;
    engine::Ref<MonoTray> _roundNodeTray;
    engine::Ref<MonoStateMachine> _chestState;
    Object _coinDisplayParent;
    Object _gemsDisplay;
    Object _doubleXpArea;

    int _rounds = 0;
    std::vector<engine::Ref<ChickletProgressTarget>> _roundNodes;
    int _minStreak = 0;
    float _progress = 0; // the sum of both phases, as last shown
    bool _angryStarted = false;
    bool _stampedeModeStarted = false;
    Object _animatedXp;
    std::vector<engine::Subscription> _listeners;
};
