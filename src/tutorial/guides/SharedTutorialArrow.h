#pragma once

#include "engine/object/SceneObject.h"

// A pointing hand on the layer `TopMost`, which taps by showing two pictures in turn.
class SharedTutorialArrow : public engine::Component {
    REGISTERED;

public:
    using Object = engine::Ref<engine::SceneObject>;

    static engine::Ref<SharedTutorialArrow> Make();
    engine::Ref<SharedTutorialArrow> make() { return this; }
    // Shows the first, and swaps the two every second while they exist.
    static void Alternate(const Object &shown, const Object &hidden);

    void created() override { Alternate(_hand1, _hand2); }
    void started() override;

private:
    Object _hand1, _hand2;
};
