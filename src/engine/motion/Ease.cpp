/*
 * Turns the part of the time that has passed into the part of the change that is done. Only the
 * slow beginning of each curve is written out; eased mirrors it for Out and joins two halves for
 * InOut. The enum's order and the table's order must therefore agree.
 */
#include "engine/motion/Ease.h"

#include <cmath>
#include <numbers>

namespace engine {

namespace {

constexpr float pi = std::numbers::pi_v<float>;

// Each curve as it begins slowly; the other two forms follow from it.
using Curve = float (*)(float);

float sine(float x) {
    return 1 - std::cos(x * pi / 2);
}
float quad(float x) {
    return x * x;
}
float cubic(float x) {
    return x * x * x;
}
float quart(float x) {
    return x * x * x * x;
}
float quint(float x) {
    return x * x * x * x * x;
}
// Gives about 0.001 at 0, not 0; eased answers the two ends itself before it asks a curve.
float expo(float x) {
    return std::exp2(10 * (x - 1));
}
float circ(float x) {
    return 1 - std::sqrt(1 - x * x);
}

// Falls to about -0.1 near x = 0.42 before it rises to 1.
float back(float x) {
    constexpr float overshoot = 1.70158f; // a tenth of the way
    return x * x * ((overshoot + 1) * x - overshoot);
}

float elastic(float x) {
    constexpr float swing = 0.3f; // of the whole time
    return -std::exp2(10 * (x - 1)) * std::sin((x - 1 - swing / 4) * 2 * pi / swing);
}

// Counted from the end: the arcs meet at 0, and the last one reaches 1 when nothing is left.
float bounce(float x) {
    const float left = 1 - x;
    const auto arc = [left](float middle, float floor) {
        return 1 - (7.5625f * (left - middle) * (left - middle) + floor);
    };
    if (left < 1 / 2.75f)
        return arc(0, 0);
    if (left < 2 / 2.75f)
        return arc(1.5f / 2.75f, 0.75f);
    if (left < 2.5f / 2.75f)
        return arc(2.25f / 2.75f, 0.9375f);
    return arc(2.625f / 2.75f, 0.984375f);
}

// One entry for three neighbours in Ease, in the same order.
constexpr Curve curves[] = {sine, quad, cubic, quart, quint, expo, circ, back, elastic, bounce};

} // namespace

float eased(Ease ease, float part) {
    if (part <= 0 || part >= 1 || ease == Ease::Linear || ease >= Ease::Flash)
        return part <= 0 ? 0 : part >= 1 ? 1 : part;
    if (ease == Ease::OutQuad) // the default, by far the most frequent
        return part * (2 - part);
    // OutCubic has index 7: 7 / 3 picks cubic, 7 % 3 = 1 picks Out, and half the time gives 1 -
    // 0.125 = 0.875.
    const int index = int(ease) - int(Ease::InSine);
    const Curve in = curves[index / 3];
    switch (index % 3) {
    case 0:
        return in(part);
    case 1:
        return 1 - in(1 - part);
    default:
        return part < 0.5f ? in(2 * part) / 2 : 1 - in(2 - 2 * part) / 2;
    }
}

} // namespace engine
