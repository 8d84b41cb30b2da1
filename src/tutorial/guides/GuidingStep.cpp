/*
 * Provides the block and the target search for steps that go through a list. `lookFor` answers
 * through its callback, at once or from a timer, and `cleanUp` cancels that timer and destroys the
 * block.
 */
#include "tutorial/guides/GuidingStep.h"

#include "core/reporting/ErrorReporting.h"
#include "engine/base/Log.h"
#include "engine/object/Register.h"
#include "tutorial/guides/SharedTutorialBlock.h"
#include "tutorial/targets/TutorialTarget.h"

using namespace engine;

namespace Vostrand::Tutorial {

REGISTER(GuidingStep, TutorialStep) {}

void GuidingStep::putUpBlock() {
    _block = SharedTutorialBlock::Make(CanvasManager::Layer::DoNotDestroy);
    _block->object().setName(displayName() + "  (BLOCKER)");
    _currentStep = 0;
}

void GuidingStep::takeDownBlock() {
    if (_block)
        _block->object().destroy();
}

void GuidingStep::cleanUp() {
    TutorialStep::cleanUp();
    _retry.cancel();
    takeDownBlock();
}

void GuidingStep::lookFor(const TutorialTarget &target, std::function<void(const Object &)> then, int tries) {
    const Object found = target.find(*parent);
    if (found && found->isActive())
        return then(found);
    // An inactive target counts as missing. With 50 tries, 0.1 seconds apart, a path is given up
    // after about 5 seconds.
    if (target.referenceType == TutorialTarget::ReferenceType::PathString && tries > 0) {
        // `target` is held by reference across the wait, so it has to outlive the search; `then`
        // is copied.
        _retry = after(0.1f, this, [this, &target, then, tries] { lookFor(target, then, tries - 1); });
        return;
    }
    if (target.referenceType != TutorialTarget::ReferenceType::Reference) // that one has told already
        log::error(displayName() + " found no target: " + target.pathString + target.memberName);
    then(nullptr);
}

void reportMissingTemplate(const std::string &stepKind) {
    ErrorReporting::ErrorOccured(stepKind + " Tutorial template is null", LogLevel::Error);
}

} // namespace Vostrand::Tutorial
