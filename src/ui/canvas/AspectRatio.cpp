/*
 * Reduces a screen's size to a small whole-number ratio, or reads one from text.
 */
#include "ui/canvas/AspectRatio.h"

#include "engine/value/Convert.h"

#include <cmath>

using namespace engine;

AspectRatio::AspectRatio(int x, int y) {
    for (int a = 1; a <= y; ++a) {
        const double b = float(x) / float(y) * float(a);
        // 1920 by 1080 gives 1.78 at a = 1 and 16.00 at a = 9, the first that is whole to two
        // decimals.
        if (std::rint(b * 100) == std::rint(b) * 100 || a == y) {
            width = int(std::rint(b));
            height = a;
            return;
        }
    }
}

AspectRatio::AspectRatio(std::string_view ratio) {
    const std::size_t colon = ratio.find(':');
    if (colon == std::string_view::npos)
        throw convert::Failure("no ratio: " + std::string(ratio));
    width = convert::toInt32(ratio.substr(0, colon));
    height = convert::toInt32(ratio.substr(colon + 1));
}
