#pragma once

#include "engine/device/Screen.h"
#include "engine/motion/Movement.h"

namespace engine {

// All tweens and sequences of the process, in the order of creation, and the memory that they use again and again.
class Movements {
public:
    Movements() { _living = this; }
    ~Movements() { _living = nullptr; }
    static Movements &all();
    // None before the first movement, and while all of them go: what their callbacks held may still ask.
    static Movements *living() { return _living; }

    // Runs from the next step on.
    Movement &make();
    Movement &makeTween(MovedValue value, const Ref<Object> &target, Axes axes, const glm::vec4 &to, float seconds);
    // None when it has gone.
    Movement *find(std::uint32_t slot, std::uint32_t generation);
    // An ended sequence begins anew, empty.
    void revive(Movement &sequence);
    // Nobody holds it any more.
    void letGo(Movement &sequence);

    void step();
    void sceneEnds();

    template <class Function> void each(Function &&function) {
        for (std::size_t i = 0; i < _running.size(); ++i)
            if (!_running[i]->over && !_running[i]->parent)
                function(*_running[i]);
    }

private:
    static constexpr std::uint32_t blockSize = 256;

    void list(Movement &movement);
    void followScreen();
    void sweep();
    void bury();
    void shed(Movement &sequence);
    void release(Movement &movement);

    static inline Movements *_living = nullptr;

    std::vector<std::unique_ptr<Movement[]>> _blocks;
    std::vector<Movement *> _free;
    std::vector<Movement *> _running;
    std::vector<Movement *> _dead;   // to be released after the step
    std::vector<Movement *> _buried; // while they are released
    std::uint32_t _generations = 0;
    Rect _screen = Screen::safeArea(); // for which the moves to a place on it were made
};

} // namespace engine
