/*
 * Plays clips by kind through the object's AnimationController and remembers both the clip and the
 * controller that got it. The other methods act only while that controller still plays that very
 * clip, so a clip begun there by somebody else is left alone.
 */
#include "engine/motion/clips/ClipPlayer.h"

#include "engine/base/Time.h"
#include "engine/object/SceneObject.h"

namespace engine {

void ClipPlayer::setUp(const Ref<SceneObject> &object, Clips clips) {
    _clips = std::move(clips);
    _controller = object ? object->component<AnimationController>() : nullptr;
    if (object && !_controller)
        _controller = object->add<AnimationController>();
}

bool ClipPlayer::play(const std::string &kind, Owner owner, std::function<void()> callback) {
    const auto found = _clips.find(kind);
    if (found == _clips.end() || !found->second || !_controller) {
        if (callback && owner.exists())
            callback();
        return false;
    }
    // After setUp() with another object the old controller may still play; without this both would
    // run.
    if (_playedBy != _controller)
        stop();
    _clip = found->second;
    _playedBy = _controller;
    _playedBy->play(_clip, std::move(owner), std::move(callback));
    return true;
}

void ClipPlayer::stop() {
    if (isPlaying())
        _playedBy->stop();
}

void ClipPlayer::goOnUnseen() {
    if (isPlaying() && !isLooping() && !_playedBy->runs())
        _playedBy->step(Time::frame());
}

bool ClipPlayer::isPlaying() const {
    return _clip && _playedBy && _playedBy->playedClip() == _clip;
}

} // namespace engine
