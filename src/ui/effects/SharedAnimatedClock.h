#pragma once

#include "engine/draw/Image.h"
#include "engine/motion/Tween.h"

// A dial that shows that something takes time: two colours fill it by turns, one round a second.
class SharedAnimatedClock : public engine::Component {
    REGISTERED;

public:
    static engine::Ref<SharedAnimatedClock> Make();

    void started() override { fillOver(_purple, _blue); }
    void destroyed() override { _round.kill(); }

private:
    void fillOver(const engine::Ref<engine::Image> &front, const engine::Ref<engine::Image> &back);

    engine::Ref<engine::Image> _blue;
    engine::Ref<engine::Image> _purple;

    engine::Tween _round;
};
