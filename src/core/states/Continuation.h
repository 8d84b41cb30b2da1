#pragma once

#include "engine/object/SceneObject.h"

// Work that must run exactly once, whichever way a piece of the screen ends: the next step of a queue of dialogs, the
// release of a lock.
//
//     const auto goOn = Continuation::Make(panel->object(), this, [this] { showNext(); });
//
// It runs with the first call of `goOn`, or else when the panel is destroyed; never after its owner has gone.
class Continuation : public engine::Component {
    REGISTERED;

public:
    static std::function<void()> Make(engine::SceneObject &bearer, engine::Owner owner, std::function<void()> work);

    ~Continuation() override;
    void destroyed() override;

private:
    std::function<void()> _run;
};
