#pragma once

#include "engine/motion/Tween.h"

// Lets an icon bounce whenever a flying reward lands. It stands on or below the object that an item's row names as its
// "atob_receiver"; a receiver without one takes its rewards quietly. A particle system below it plays along.
class RewardCatcher : public engine::Component {
    REGISTERED;

public:
    void catchIcon();

private:
    engine::Ref<engine::SceneObject> _target; // what bounces; by default its own object
    engine::Tween _bounce;
};
