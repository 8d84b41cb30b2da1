#pragma once

#include "engine/motion/Playback.h"
#include "engine/object/Ref.h"

namespace engine {

// Tweens, callbacks and other sequences, one after another or together. It begins by itself with the next frame, unless
// it is paused first:
//
//     Sequence::make()
//         .append(moveWorld(coin, counter, 0.5f).ease(Ease::InCirc))
//         .join(scale(coin, 0.5f, 0.5f))
//         .call(this, [this] { count(); });
//
// When the target of a step has gone, the step keeps its time and changes nothing: what must happen in any case hangs
// on the sequence.
class Sequence : public PlaybackOptions<Sequence> {
public:
    Sequence() = default; // none
    static Sequence make();
    Sequence(const Sequence &other);
    Sequence &operator=(const Sequence &other);
    ~Sequence();

    // At the latest end of everything added so far. A sequence that has ended begins anew with the step, even minutes
    // later, and completes again.
    Sequence &append(const Playback &step);
    // Together with the step added just before.
    Sequence &join(const Playback &step);
    // That many seconds after the start.
    Sequence &insert(float at, const Playback &step);

    // Appended like steps.
    Sequence &wait(float seconds);
    Sequence &call(Owner owner, std::function<void()> callback);

    // Whoever kills or pauses the tweens of this object then reaches the whole sequence.
    Sequence &on(const Ref<Object> &target);

private:
    explicit Sequence(const Movement &movement);
    Movement *open();
    Sequence &add(const Playback &step, Movement *sequence, double at);
    void hold(int change) const;
};

} // namespace engine
