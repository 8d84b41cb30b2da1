#pragma once

#include "engine/motion/clips/Clip.h"

namespace engine {

class SceneObject;

// A clip that plays on an object. Objects that the clip names but that aren't there are left out.
class ClipRun {
public:
    ClipRun() = default; // none
    ClipRun(SceneObject &object, const Ref<Clip> &clip);

    bool exists() const { return _clip.exists(); }
    const Ref<Clip> &clip() const { return _clip; }
    // Looping clips are never done.
    bool isDone() const { return _done; }
    // Whether it has switched off the object that plays it, and has more to do.
    bool keepsObjectOff() const { return _switchedOff && !_done; }

    // Goes on and writes the values; the first step shows the beginning.
    void step(float seconds);

private:
    struct Target {
        Ref<SceneObject> object;
        AnimatedValue value;
    };

    void write(const Clip::Track &track, const Target &target);
    void callWhatIsDue();

    Ref<SceneObject> _object;
    Ref<Clip> _clip;
    std::vector<Target> _targets; // one for each track
    float _time = -1;             // until the first step
    std::size_t _nextCall = 0;
    bool _done = false;
    bool _switchedOff = false;
};

} // namespace engine
