#pragma once

namespace engine {

// How a change is spread over its time: In begins slowly, Out ends slowly. Templates and tables use the names.
enum class Ease : unsigned char {
    Linear,
    InSine,
    OutSine,
    InOutSine,
    InQuad,
    OutQuad,
    InOutQuad,
    InCubic,
    OutCubic,
    InOutCubic,
    InQuart,
    OutQuart,
    InOutQuart,
    InQuint,
    OutQuint,
    InOutQuint,
    InExpo,
    OutExpo,
    InOutExpo,
    InCirc,
    OutCirc,
    InOutCirc,
    InBack,
    OutBack,
    InOutBack,
    InElastic,
    OutElastic,
    InOutElastic,
    InBounce,
    OutBounce,
    InOutBounce,
    Flash, // as Linear
};

// How much of the change is done after that part of the time: exactly 0 at 0 and 1 at 1, and beyond them in between for
// Back and Elastic.
float eased(Ease ease, float part);

} // namespace engine
