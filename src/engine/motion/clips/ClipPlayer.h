#pragma once

#include "engine/motion/clips/AnimationController.h"

#include <map>
#include <string>

namespace engine {

// Plays one clip at a time, chosen by its kind, on an object that a state machine shows.
class ClipPlayer {
public:
    using Clips = std::map<std::string, Ref<Clip>>;

    // Where clips play from now on, and which. The object gets an animation controller when it has none.
    void setUp(const Ref<SceneObject> &object, Clips clips);

    // In place of the clip that plays, whose callback then never comes. For an unknown kind it says false, and the
    // callback comes at once. Looping clips never call back.
    bool play(const std::string &kind, Owner owner = nobody, std::function<void()> callback = {});
    void stop();
    // Clips stand still while their object is hidden. This plays such a clip on by one frame, unless it loops.
    void goOnUnseen();

    bool isPlaying() const;
    // Of the clip played last.
    float length() const { return _clip ? _clip->length() : 0; }
    bool isLooping() const { return _clip && _clip->isLooping(); }

private:
    Clips _clips;
    Ref<AnimationController> _controller; // of the present object
    Ref<AnimationController> _playedBy;
    Ref<Clip> _clip;
};

} // namespace engine
