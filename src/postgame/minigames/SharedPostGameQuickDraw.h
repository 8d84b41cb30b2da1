#pragma once

#include "engine/object/SceneObject.h"

class ChickletQuickDrawPrize;
class MonoTray;
class SharedQuickDrawMovingTarget;
namespace engine {
class AnimationController;
class Image;
} // namespace engine

// The shooting gallery after a game that was won with enough quick draws. One target for each of them crosses the
// sight; the nearer to its middle a shot lands, the further a bar of prizes fills. It pays nothing itself: coins and
// points go to the game's own counts, and the number of prizes to the `PowerupManager`, for the game's report.
class SharedPostGameQuickDraw : public engine::Component {
    REGISTERED;

public:
    using Callback = std::function<void()>;

    // The callback runs once, when the prizes have landed and the panel goes. Without prizes to win it runs at once,
    // and the result is null.
    static engine::Ref<SharedPostGameQuickDraw> Make(int targetCount, Callback callback);

    void tapFire();

    // A tutorial holds the first target in the sight until it calls `tutorialOver`, which shoots that one.
    bool tutorialShotReady = false;
    void tutorialOver();

    void update() override;

private:
    using Object = engine::Ref<engine::SceneObject>;
    using Target = engine::Ref<SharedQuickDrawMovingTarget>;

    void startTutorial();
    void open();
    void createTargets();
    void startShooting();
    float offsetOf(const Target &target) const; // from the sight; above 0 while it approaches
    float hitBullseye(const Target &target);    // both give the progress earned
    float hitOffCentre(const Target &target, float distance);
    void announce(const std::string &text, float intensity, const char *sound);
    void addProgress(float gain);
    std::size_t prizesEarned() const;
    void targetsDone();
    void awardPrizes();
    void leave();
    void done();

    engine::Ref<engine::Image> _prizeProgress;
    Object _targetArea; // the sight
    Object _lane;       // the parent of the targets, between the booth's wall and its front
    engine::Ref<engine::AnimationController> _smokeEffect;
    engine::Ref<engine::AnimationController> _recoil;
    engine::Ref<MonoTray> _prizeTray;
    engine::Ref<MonoTray> _prizeNotchTray;
    Object _readyText;

    int prizeCount = 0;
    float progress = 0; // in prizes
    int _targetCount = 0;
    bool _listenForShots = false;
    bool _tutorial = false;
    bool _targetsDone = false;
    std::vector<Target> _targets; // those not hit yet, in the order of their start
    std::vector<engine::Ref<ChickletQuickDrawPrize>> _quickDrawPrizes;
    std::size_t _flyingPrizes = 0;
    Callback _callback;
};
