#pragma once

#include "core/states/MonoStateMachine.h"

class Alignment;

// Carries out the alignment that was chosen on the toolbar. A rule that needs a reference waits for a tap on one of the
// selected stacks. It stands on the editor's context.
class AlignmentManager : public MonoStateMachine {
    REGISTERED;

public:
    void addListeners(); // once the toolbar is there
    void onAlignmentSelected(const std::shared_ptr<Alignment> &alignment);
    bool isAligning() const; // it waits for the reference

private:
    struct StateIdle;
    struct StateAligning;
};
