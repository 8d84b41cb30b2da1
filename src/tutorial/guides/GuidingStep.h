#pragma once

#include "engine/object/Waiting.h"
#include "tutorial/playback/TutorialStep.h"

struct TutorialTarget;

namespace Vostrand::Tutorial {

class SharedTutorialBlock;

// The base of the steps that go through a list of targets behind a block of their own: `Tapigator` and `BringForward`.
class GuidingStep : public TutorialStep {
    REGISTERED;

public:
    using Object = engine::Ref<engine::SceneObject>;
    enum class ClearingMode { Retain, Clear };
    // Whether the block hands the tap on, or steps aside.
    enum class Behaviour { Forced, Optional };

    void cleanUp() override;

protected:
    GuidingStep() = default;

    void putUpBlock();
    void takeDownBlock();
    // Hands on the target, at once if it is there; a path is tried for some seconds. What is missing is logged, and
    // handed on as null.
    void lookFor(const TutorialTarget &target, std::function<void(const Object &)> then, int tries = 50);

    engine::Ref<SharedTutorialBlock> _block;
    std::size_t _currentStep = 0; // the next of the list

private:
    engine::Delay _retry;
};

// Logs that a step lacks the template that it shows.
void reportMissingTemplate(const std::string &stepKind);

} // namespace Vostrand::Tutorial
