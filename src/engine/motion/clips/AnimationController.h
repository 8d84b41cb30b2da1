#pragma once

#include "engine/motion/clips/AnimationStates.h"
#include "engine/motion/clips/ClipRun.h"
#include "engine/object/Component.h"

namespace engine {

// Plays the clips of its states on its object, and goes from state to state as the game sets its parameters. It stands
// still while the object is hidden, unless its own clip has switched it off; what was set meanwhile counts when it is
// shown again.
class AnimationController : public Component {
    REGISTERED;

public:
    void created() override;

    const Ref<AnimationStates> &states() const { return _states; }
    // Begins anew with the first state.
    void setStates(const Ref<AnimationStates> &states);

    // Unknown names change nothing. A trigger is set until it has led to another state.
    void setTrigger(const std::string &name) { setInteger(name, 1); }
    void setInteger(const std::string &name, int value);
    void setFlag(const std::string &name, bool value) { setInteger(name, value); }
    int integer(const std::string &name) const;
    bool flag(const std::string &name) const { return integer(name) != 0; }

    float speed() const { return _speed; }
    void setSpeed(float speed) { _speed = speed; } // 0 stops it where it is

    // Empty without states.
    std::string_view state() const;
    // Whether the present state's clip is at its end and no way on is open. A trigger counts from the moment it is set,
    // unless it leads nowhere from here.
    bool hasPlayedToEnd() const;

    // Plays a clip by itself, in place of the states and of any other such clip, whose callback then never comes. At
    // its end the states go on, and the callback runs; a looping clip has no end.
    void play(const Ref<Clip> &clip, Owner owner = nobody, std::function<void()> callback = {});
    void stop();
    // The clip that plays by itself, or none.
    const Ref<Clip> &playedClip() const { return _single.clip(); }

    // For the frame loop alone: all controllers that are shown go on.
    static void stepAll();

private:
    friend class ClipPlayer;

    bool runs() const;
    void step(float seconds);
    void stepSingle(float seconds);
    bool isAtEnd() const { return !_run.exists() || _run.isDone(); }
    bool isOpen(const AnimationStates::Way &way) const;
    // Takes the first way that is open.
    bool goOn();
    void enter(std::size_t state);

    Ref<AnimationStates> _states;
    float _speed = 1;

    AnimationStates::Parameters _parameters;
    std::size_t _state = 0;
    ClipRun _run;
    ClipRun _single;
    Owner _owner = nobody; // of the callback at the end of the single clip
    std::function<void()> _callback;
    bool _begun = false;
};

} // namespace engine
