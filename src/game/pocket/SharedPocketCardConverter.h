#pragma once

#include "engine/object/SceneObject.h"

// Shows a pocket card that was won: a refill turns over into the card, which is tossed into its slot on the power-up
// panel. It pays nothing itself, and goes when the card has landed.
class SharedPocketCardConverter : public engine::Component {
    REGISTERED;

public:
    using Callback = std::function<void()>;

    // The rank is 2 to 9. With `playOnAwake` it rises to the middle of the screen and turns over there; otherwise the
    // caller places it, and calls `playFlip`. The callback runs at the landing.
    static engine::Ref<SharedPocketCardConverter> Make(int pocketNum, Callback callback, bool playOnAwake);

    void playFlip();
    void playSound();
    void animateOut();
    void done();

private:
    void make(int pocketNum, Callback callback, bool playOnAwake);

    engine::Ref<engine::SceneObject> _iconHolder;
    engine::Ref<engine::SceneObject> _cardHolder;
    int _pocketNum = 0;
    Callback _callback;
};
