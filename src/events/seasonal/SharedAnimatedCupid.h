#pragma once

#include "core/states/MonoAnimStateMachine.h"

class ModalCupidEvent;

// Cupid, who is caged, wrapped in a rope, free or happy. An idle repeats until something else is set. A transition
// leads on to the next look and then calls the dialog's `afterAnimation`; without a dialog none plays.
class SharedAnimatedCupid : public MonoAnimStateMachine {
    REGISTERED;

public:
    static engine::Ref<SharedAnimatedCupid> Make(const engine::Ref<ModalCupidEvent> &cupidEvent);

    void standOn(const Object &anchor, float scale);
    void setIdleOfStage(int stage); // 0 to 3; any other changes nothing

    void setCagedIdle() { setIdle("cagedIdle"); }
    void setWrappedIdle() { setIdle("wrappedIdle"); }
    void setFreeIdle() { setIdle("freeIdle"); }
    void setHappyIdle() { setIdle("happyIdle"); }
    void setCagedTransition() { setTransition("cagedTransition"); }
    void setWrappedTransition() { setTransition("wrappedTransition"); }
    void setFreeTransition() { setTransition("freeTransition"); }

protected:
    void onCreation() override;

private:
    struct StateDefault : MonoAnimState {};

    void setIdle(const std::string &clip);
    void setTransition(const std::string &clip);

    engine::Ref<ModalCupidEvent> _cupidEvent;
    bool _startingIdle = false;
};
