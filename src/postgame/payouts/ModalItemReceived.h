#pragma once

#include "ui/modals/MonoModal.h"

class MarrowenML;
class MLDisplay;

namespace engine {
class Button;
}

// Shows what the server has granted: the items pop in one after another, the player claims them, they fly to their
// counters, and the dialog closes. It pays nothing itself. For the answer of a command open it through a `PayoutHold`,
// so that the counters wait for the icons.
class ModalItemReceived : public MonoModal {
    REGISTERED;

public:
    // Fireworks are for what the player bought.
    static engine::Ref<ModalItemReceived> Make(const std::shared_ptr<MarrowenML> &mml, bool showFireworks = false);

    void tapClaim();
    void processReturnInput() override { tapClaim(); }
    engine::Ref<MLDisplay> payout() const; // the display of the present state

private:
    // For one item, for two to nine, and for more.
    struct StateSingle : MonoState {};
    struct StateMultiple : MonoState {};
    struct StateGrid : MonoState {};

    void make(const std::shared_ptr<MarrowenML> &mml, bool showFireworks);
    void popIn();
    void checkClaimed();
    void animateRewardsOut();
    void keepPlaceOfClaim(const Object &shade);
    void letTapsThrough();

    Object _fireworks;
    engine::Ref<MLDisplay> _singleDisplay;
    engine::Ref<MLDisplay> _multiDisplay;
    engine::Ref<MLDisplay> _gridDisplay;
    engine::Ref<engine::Button> _claimButton;
    Object _placeOfClaim;
    Object _container;
    float _delay = 0.5f;     // seconds from one item to the next
    float _popSpeed = 0.75f; // seconds that one takes

    std::size_t _popIndex = 0;
    bool _claimed = false;
    bool _claimReady = false; // all have popped
    bool _done = false;
};
