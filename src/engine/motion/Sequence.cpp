#include "engine/motion/Sequence.h"

#include "engine/motion/Movements.h"

namespace engine {

Sequence Sequence::make() {
    Movement &movement = Movements::all().make();
    movement.sequence = true;
    return Sequence(movement);
}

Sequence::Sequence(const Movement &movement) : PlaybackOptions(movement) {
    hold(1);
}

Sequence::Sequence(const Sequence &other) : PlaybackOptions(other) {
    hold(1);
}

Sequence &Sequence::operator=(const Sequence &other) {
    other.hold(1);
    hold(-1);
    PlaybackOptions::operator=(other);
    return *this;
}

Sequence::~Sequence() {
    hold(-1);
}

void Sequence::hold(int change) const {
    Movement *const movement = memory();
    if (!movement)
        return;
    movement->holders += change;
    if (movement->holders == 0)
        Movements::all().letGo(*movement);
}

// The sequence as it takes a new step; none when it can't any more.
Movement *Sequence::open() {
    if (_generation == 0)
        throw NullReference();
    Movement *const sequence = memory();
    if (!sequence || sequence->killed)
        return nullptr;
    if (sequence->over)
        Movements::all().revive(*sequence);
    return sequence;
}

Sequence &Sequence::add(const Playback &step, Movement *sequence, double at) {
    Movement *const added = step.movement();
    if (!added || added->parent)
        return *this;
    for (const Movement *around = sequence; around; around = around->parent)
        if (around == added)
            return *this; // nothing can be a step of itself
    if (sequence)
        sequence->insertStep(*added, at);
    else
        added->kill(); // or it would run alone
    return *this;
}

Sequence &Sequence::append(const Playback &step) {
    Movement *const sequence = open();
    return add(step, sequence, sequence ? sequence->duration : 0);
}

Sequence &Sequence::join(const Playback &step) {
    Movement *const sequence = open();
    return add(step, sequence, sequence ? sequence->newestPlace : 0);
}

Sequence &Sequence::insert(float at, const Playback &step) {
    return add(step, open(), at);
}

Sequence &Sequence::wait(float seconds) {
    Movement &step = Movements::all().make();
    step.duration = seconds;
    return append(Playback(step));
}

Sequence &Sequence::call(Owner owner, std::function<void()> callback) {
    Movement &step = Movements::all().make();
    step.completed.push_back(std::make_shared<Movement::Callback>(std::move(owner), std::move(callback)));
    return append(Playback(step));
}

Sequence &Sequence::on(const Ref<Object> &target) {
    if (Movement *const found = memory())
        found->target = target;
    return *this;
}

} // namespace engine
