#pragma once

#include "tutorial/guides/GuidingStep.h"
#include "tutorial/targets/TutorialTarget.h"

namespace Vostrand::Tutorial {

class Spotlight;

// Lifts elements onto a dim without waiting for a tap, and leaves them there (`Retain`) until another one with the same
// targets puts them back (`Clear`), or the tutorial ends.
class BringForward : public GuidingStep {
    REGISTERED;

public:
    struct BringForwardStep : TutorialTarget {
        REGISTERED;

    public:
        std::string parentString; // when cleared, it becomes the first child of this; if empty, it gets its old place
        bool imageFlash = true;   // the target pulses
        Behaviour behaviour = Behaviour::Forced; // while it is lifted, a click anywhere is one on the target
        bool sendMessages = false;
        bool dimBackground = false; // without, nothing is moved
    };

    std::string getTypeName() const override { return "BringForward"; }
    void play(Callback callback, int step) override;
    void cleanUp() override;
    void tutorialEnded() override;
    void check(const Complain &complain) const override;

private:
    void doNext();
    void retain(const Object &target, const BringForwardStep &step);
    static void clearDim(const Object &target, const BringForwardStep &step);

    std::vector<BringForwardStep> _steps;
    ClearingMode _clearingMode = ClearingMode::Retain;

    std::vector<engine::Ref<Spotlight>> _dims;
    engine::Delay _wait;
};

} // namespace Vostrand::Tutorial
