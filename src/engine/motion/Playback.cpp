#include "engine/motion/Playback.h"

#include "engine/base/Time.h"
#include "engine/motion/Movements.h"
#include "engine/motion/Sequence.h"
#include "engine/motion/Tween.h"

#include <cmath>

namespace engine {

Playback::Playback(const Movement &movement) : _slot(movement.slot), _generation(movement.generation) {}

Movement *Playback::memory() const {
    Movements *const all = Movements::living();
    return all ? all->find(_slot, _generation) : nullptr;
}

Movement *Playback::movement() const {
    Movement *const found = memory();
    return found && !found->over ? found : nullptr;
}

Movement *Playback::steered() const {
    Movement *const found = movement();
    return found && !found->parent ? found : nullptr;
}

void Playback::play() {
    Movement *const found = steered();
    if (found && (found->paused || found->held)) {
        found->paused = found->held = false;
        found->since = std::uint32_t(Time::frames());
    }
}

void Playback::pause() {
    if (Movement *const found = steered())
        found->paused = true;
}

void Playback::rewind() {
    if (Movement *const found = steered()) {
        found->rewind();
        found->paused = true;
    }
}

void Playback::restart() {
    rewind();
    play();
}

void Playback::complete(bool withCallbacks) {
    Movement *const found = steered();
    if (found && std::isfinite(found->length()))
        found->moveTo(found->length(), !withCallbacks);
}

void Playback::kill() {
    if (Movement *const found = movement())
        found->kill();
}

bool Playback::isActive() const {
    return movement();
}

bool Playback::isRunning() const {
    const Movement *const found = movement();
    return found && found->runs();
}

bool Playback::isComplete() const {
    const Movement *const found = movement();
    return found ? found->complete : _generation != 0;
}

float Playback::elapsed() const {
    const Movement *const found = movement();
    if (!found || found->complete)
        return isComplete() ? 1 : 0;
    if (std::isfinite(found->length()))
        return float(found->position / found->length());
    return float(std::fmod(std::max(found->position - double(found->delay), 0.0), found->duration) / found->duration);
}

double Playback::length() const {
    const Movement *const found = movement();
    return found ? found->length() : 0;
}

// --- Options ---

static std::shared_ptr<Movement::Callback> makeCallback(Owner &owner, std::function<void()> &callback) {
    return std::make_shared<Movement::Callback>(std::move(owner), std::move(callback));
}

template <class Self> Self &PlaybackOptions<Self>::ease(Ease ease) {
    if (Movement *const found = memory())
        found->ease = ease;
    return self();
}

template <class Self> Self &PlaybackOptions<Self>::delay(float seconds) {
    if (Movement *const found = memory()) {
        found->delay = std::max(seconds, 0.0f);
        found->resized();
    }
    return self();
}

template <class Self> Self &PlaybackOptions<Self>::loops(int count, LoopKind kind) {
    if (Movement *const found = memory()) {
        found->loops = count;
        found->loopKind = kind;
        found->resized();
    }
    return self();
}

template <class Self> Self &PlaybackOptions<Self>::unscaled() {
    if (Movement *const found = memory())
        found->unscaled = true;
    return self();
}

template <class Self> Self &PlaybackOptions<Self>::keep() {
    if (Movement *const found = memory())
        found->kept = true;
    return self();
}

template <class Self> Self &PlaybackOptions<Self>::onUpdate(Owner owner, std::function<void()> callback) {
    if (Movement *const found = memory())
        found->updated = makeCallback(owner, callback);
    return self();
}

template <class Self> Self &PlaybackOptions<Self>::onComplete(Owner owner, std::function<void()> callback) {
    if (Movement *const found = memory())
        found->completed.push_back(makeCallback(owner, callback));
    return self();
}

template <class Self> Self &PlaybackOptions<Self>::onlyOnComplete(Owner owner, std::function<void()> callback) {
    if (Movement *const found = memory())
        found->completed.clear();
    return onComplete(std::move(owner), std::move(callback));
}

template class PlaybackOptions<Tween>;
template class PlaybackOptions<Sequence>;

} // namespace engine
