#pragma once

#include "engine/base/Event.h"
#include "engine/object/Ref.h"

#include <functional>
#include <string>

namespace engine {

class ClassInfo;
class Routine;
class RoutineRun;
class SceneObject;

// A piece of behaviour or looks on a scene object. The engine calls it back in this order: created, enabled, started
// before its first frame, every frame while it is shown, disabled, destroyed. Callbacks that a class overrides are
// public, so that its registration sees them.
class Component : public Object {
    REGISTERED;

public:
    ~Component() override;

    virtual void created() {}
    virtual void enabled() {}
    virtual void started() {}
    virtual void fixedStep() {}
    virtual void update() {}
    virtual void lateUpdate() {}
    virtual void disabled() {}
    virtual void destroyed() {}

    virtual void applicationFocused(bool) {}
    virtual void applicationPaused(bool) {}
    virtual void applicationQuits() {}

    // What a player could tell of it: a text's text, a toggle's state. For tests and reports; empty for most.
    virtual std::string inWords() const { return {}; }

    // The object that this component is on. It stays known until the memory goes.
    SceneObject &object() const { return *_object; }
    const ClassInfo &classInfo() const { return *_class; }

    bool isEnabled() const { return _enabled; }
    void setEnabled(bool enabled);
    // Enabled, and on an object that is shown together with all above it.
    bool isActive() const { return _live; }

    // Handlers that stay with an event until this component is gone.
    template <class... Arguments, class Function> void listen(Event<Arguments...> &event, Function &&handler) {
        event.listen(this, std::forward<Function>(handler));
    }
    // Runs a routine up to its first wait, and goes on with it until this component is gone. See Routine.h.
    RoutineRun run(Routine routine);

private:
    friend class SceneObject;
    friend class Scene;
    friend class Copying;

    SceneObject *_object = nullptr;
    const ClassInfo *_class = nullptr;
    bool _enabled = true;  // as authored or set
    bool _created = false; // its callback has run
    bool _live = false;    // between enabled and disabled
    bool _started = false;
    bool _waitsForStart = false; // in the scene's list
    bool _ticks = false;         // in the scene's list
    bool _gone = false;          // destroy was called
};

} // namespace engine
