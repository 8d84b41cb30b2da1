#pragma once

#include "engine/base/Owner.h"
#include "engine/motion/Ease.h"
#include "engine/motion/LoopKind.h"

#include <cstdint>
#include <functional>

namespace engine {

struct Movement;

// The hold on a tween or sequence. Letting it go changes nothing, and once the movement has ended, using it is
// harmless. The steps of a sequence obey the sequence: on its own, a step can only be killed.
class Playback {
public:
    Playback() = default; // none
    explicit Playback(const Movement &movement);

    void play();
    void pause();
    // Back to the start values, the delay included, and stopped there. What has ended can't be rewound unless it was
    // kept.
    void rewind();
    void restart();
    // Sends it to its end at once. What has no end goes on.
    void complete(bool withCallbacks = true);
    // Leaves everything as it is now; no callback runs any more.
    void kill();

    // Whether it is there: running, paused or kept.
    bool isActive() const;
    bool isRunning() const;
    // Whether it came to its end or was killed.
    bool isComplete() const;
    // How much of it is over, from 0 to 1; of the present round when it has no end.
    float elapsed() const;
    // In seconds, with delay and loops; infinite when it has no end.
    double length() const;

protected:
    friend class Sequence;

    Movement *movement() const; // none once it has ended
    Movement *steered() const;  // none for a step of a sequence either
    Movement *memory() const;   // an ended sequence keeps its own while somebody holds it

    std::uint32_t _slot = 0;
    std::uint32_t _generation = 0;
};

// What can be chosen for tweens and sequences alike.
template <class Self> class PlaybackOptions : public Playback {
public:
    using Playback::Playback;

    // Tweens begin with OutQuad; a sequence spreads its whole length evenly.
    Self &ease(Ease ease);
    Self &delay(float seconds);
    // How often in all; 0 counts as 1, and -1 is for ever.
    Self &loops(int count, LoopKind kind = LoopKind::Restart);
    // Goes on while the game's time is stopped.
    Self &unscaled();
    // Can be restarted after its end, until it is killed.
    Self &keep();
    Self &onUpdate(Owner owner, std::function<void()> callback);
    // Runs after the last value was written, behind what was asked for earlier.
    Self &onComplete(Owner owner, std::function<void()> callback);
    // Instead of all that was asked for earlier.
    Self &onlyOnComplete(Owner owner, std::function<void()> callback);

private:
    Self &self() { return static_cast<Self &>(*this); }
};

} // namespace engine
