/*
 * Scales by averaging over areas: each new pixel is mapped back to a box in the old picture, and
 * the old pixels count by how much of them the box covers. Both sizes must be above zero.
 */
#include "engine/draw/Resize.h"

#include <glm/common.hpp>
#include <glm/vec2.hpp>

#include <algorithm>
#include <cmath>

namespace engine {

Pixels resize(const Pixels &from, int width, int height) {
    Pixels to{width, height, from.channels, {}};
    to.bytes.resize(std::size_t(width) * std::size_t(height) * std::size_t(from.channels));
    // Enlarging blends neighbours: a new pixel never covers less than one old one.
    const glm::vec2 step(float(from.width) / float(width), float(from.height) / float(height));
    const glm::vec2 reach = glm::max(step, 1.0f) / 2.0f;
    for (int y = 0; y < height; ++y)
        for (int x = 0; x < width; ++x) {
            // Halving a width of 4 gives step 2, so pixel 0 covers columns 0 to 2. Doubling a
            // width of 2 gives step 0.5 and reach 0.5: pixel 1 covers 0.25 to 1.25, three quarters
            // of column 0 and one of column 1.
            const glm::vec2 middle = (glm::vec2(x, y) + 0.5f) * step;
            const glm::vec2 low = middle - reach, high = middle + reach;
            float sums[4] = {}, alphas = 0, weights = 0;
            for (int line = int(std::floor(low.y)); line < int(std::ceil(high.y)); ++line)
                for (int column = int(std::floor(low.x)); column < int(std::ceil(high.x)); ++column) {
                    const float weight = (std::min(high.x, float(column + 1)) - std::max(low.x, float(column))) *
                                         (std::min(high.y, float(line + 1)) - std::max(low.y, float(line)));
                    // A box can stick out when enlarging; the nearest edge pixel then stands in
                    // for what lies outside.
                    const std::size_t place =
                        std::size_t(std::clamp(line, 0, from.height - 1)) * std::size_t(from.width) +
                        std::size_t(std::clamp(column, 0, from.width - 1));
                    const std::uint8_t *const pixel = &from.bytes[place * std::size_t(from.channels)];
                    // Colours count by their alpha, so the hidden colour of transparent pixels
                    // doesn't bleed into the edges.
                    const float alpha = from.channels == 4 ? weight * pixel[3] : weight;
                    for (int channel = 0; channel < std::min(from.channels, 3); ++channel)
                        sums[channel] += alpha * pixel[channel];
                    alphas += alpha;
                    weights += weight;
                }
            std::uint8_t *const pixel =
                &to.bytes[(std::size_t(y) * std::size_t(width) + std::size_t(x)) * std::size_t(from.channels)];
            // Where everything covered is transparent, the colour stays 0 instead of being divided
            // by zero.
            for (int channel = 0; channel < std::min(from.channels, 3) && alphas > 0; ++channel)
                pixel[channel] = std::uint8_t(sums[channel] / alphas + 0.5f);
            if (from.channels == 4)
                pixel[3] = std::uint8_t(alphas / weights + 0.5f);
        }
    return to;
}

} // namespace engine
