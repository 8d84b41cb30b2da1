#pragma once

#include "engine/base/Time.h"

// Counts the steps of what goes on at a steady pace, such as the pictures of a loop, without drifting from the clock.
class Beat {
public:
    // Asked once a frame: how many steps of that many seconds have become due. Without a length, one every frame.
    int due(float seconds) {
        if (seconds <= 0)
            return 1;
        _passed += engine::Time::frame();
        const int steps = int(_passed / seconds + 1e-4f); // frame times don't add up exactly
        _passed -= float(steps) * seconds;
        return steps;
    }

private:
    float _passed = 0;
};
