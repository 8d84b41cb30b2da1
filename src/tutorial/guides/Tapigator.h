#pragma once

#include "tutorial/guides/GuidingStep.h"
#include "tutorial/targets/TutorialTarget.h"

namespace engine {
class Template;
}

namespace Vostrand::Tutorial {

class Spotlight;
class TutorialArrow;
class TutorialClickListener;

// Walks the player through a list of taps: lifts each target, points an arrow at it, and lets only that tap through. A
// target that is missing, or leaves the screen, is passed over.
class Tapigator : public GuidingStep {
    REGISTERED;

public:
    enum class StartPosition {
        BottomLeft,
        BottomMiddle,
        BottomRight,
        MiddleLeft,
        Middle,
        MiddleRight,
        TopLeft,
        TopMiddle,
        TopRight,
        OnTarget
    };

    struct TapigatorStep : TutorialTarget {
        REGISTERED;

    public:
        glm::vec2 offset{0};    // of the arrow's tip from the target's middle
        bool imageFlash = true; // the target pulses
        Behaviour behaviour = Behaviour::Forced;
        bool sendMessages = false; // presses and drags get through too
        bool dimBackground = false;
        bool autoTap = false; // goes on without the tap after `autoTapTime` seconds
        float autoTapTime = 0;
    };

    // Whether one runs. Cards then act on the click that it hands on.
    static bool Tapigating();

    std::string getTypeName() const override { return "Tapigator"; }
    void play(Callback callback, int step) override;
    void cleanUp() override;
    void tutorialEnded() override;
    void check(const Complain &complain) const override;
    void update() override;

private:
    bool setup();
    void doNext();
    void pointAt(const Object &target, const TapigatorStep &step);
    void endTap(bool fades);
    void tapped();
    void finish();

    engine::Ref<engine::Template> _arrowTemplate;
    StartPosition _startPosition = StartPosition::BottomLeft;
    std::vector<TapigatorStep> _steps;
    ClearingMode _clearingMode = ClearingMode::Retain; // keeps the arrow for the next guide

    engine::Ref<TutorialArrow> _arrow;
    Object _target;
    engine::Ref<Spotlight> _dim; // there while a tap is waited for
    engine::Ref<TutorialClickListener> _tapClickListener;
    engine::Delay _lift, _autoTap;
    double _outOfReach = 0; // seconds
};

} // namespace Vostrand::Tutorial
