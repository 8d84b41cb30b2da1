/*
 * Gathers late frames and the peak of picture memory through the driver's frame callback, until
 * tell prints them under the line just played and starts afresh.
 */
#include "tools/stage/checks/Toll.h"

#include "engine/draw/rendering/Renderer.h"
#include "tests/support/Driver.h"

#include <algorithm>
#include <cstdio>

namespace stage {

void Toll::watch(Driver &driver, double milliseconds) {
    driver.onFrame = [this, milliseconds](double taken) {
        ++_frame;
        if (taken > milliseconds)
            _late.emplace_back(_frame, taken);
        _pictures = std::max(_pictures, engine::Renderer::pictureBytes());
    };
}

void Toll::tell(std::string_view line) {
    for (const auto &[frame, taken] : std::exchange(_late, {}))
        std::printf("%6.1f ms  frame %d of: %.*s\n", taken, frame, int(line.size()), line.data());
    // Only a new record is printed: after a line with 30 MiB, one with 25 stays silent.
    if (_pictures > _mostPictures)
        std::printf("%6.1f MiB of pictures, the most so far, in: %.*s\n", double(_pictures) / (1 << 20),
                    int(line.size()), line.data());
    _mostPictures = std::max(_mostPictures, std::exchange(_pictures, 0));
    _frame = 0;
}

} // namespace stage
