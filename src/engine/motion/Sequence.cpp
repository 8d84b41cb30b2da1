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

// The sequence as it takes a new step.
Movement &Sequence::open() {
    Movement *const movement = memory();
    if (!movement)
        throw NullReference();
    if (movement->over && !movement->killed)
        Movements::all().revive(*movement);
    return *movement;
}

Sequence &Sequence::add(const Playback &step, double at) {
    Movement &sequence = open();
    Movement *const added = step.movement();
    if (!added || added->parent || added == &sequence)
        return *this;
    if (sequence.killed)
        added->kill(); // or it would run alone
    else
        sequence.insertStep(*added, at);
    return *this;
}

Sequence &Sequence::append(const Playback &step) {
    return add(step, open().duration);
}

Sequence &Sequence::join(const Playback &step) {
    return add(step, open().newestPlace);
}

Sequence &Sequence::insert(float at, const Playback &step) {
    return add(step, at);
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
