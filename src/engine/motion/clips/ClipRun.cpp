/*
 * Moves a clip's time on and applies it to the objects. The constructor looks up one target for
 * each track, step() advances the time and lets write() set every value that has a target, and
 * then callWhatIsDue() makes the calls whose time has come. Values come before calls, so a called
 * method finds the object as the clip shows it at that moment.
 */
#include "engine/motion/clips/ClipRun.h"

#include "engine/base/Log.h"
#include "engine/draw/Image.h"
#include "engine/object/SceneObject.h"

namespace engine {

ClipRun::ClipRun(SceneObject &object, const Ref<Clip> &clip) : _object(&object), _clip(clip) {
    if (!clip)
        return;
    for (const Clip::Track &track : clip->tracks()) {
        const Ref<SceneObject> target = track.object.empty() ? _object : object.child(track.object);
        // Added even when the object is missing, because step() pairs targets with tracks by their
        // index.
        _targets.push_back({target, target ? findAnimated(*target, track.animated) : AnimatedValue()});
    }
}

void ClipRun::step(float seconds) {
    if (!_clip || !_object || _done)
        return;
    _time = std::max(_time, 0.0f) + seconds;
    const float length = _clip->length();
    // The calls left in the old round come first, with the time held at the end. With a length of
    // 2, a time of 1.9 and a frame of 0.3 the rest is 0.2: calls up to 2 are made, then the new
    // round begins at 0.2 with its first call.
    if (_clip->isLooping() && length > 0 && _time >= length) {
        const float rest = std::fmod(_time, length); // however long the frame was, one round is enough
        _time = length;
        callWhatIsDue();
        if (_time != length)
            return; // one of the calls began another clip
        _time = rest;
        _nextCall = 0;
    }
    // Set before the last values are written, and those are still written: past the end, the last
    // key holds.
    _done = !_clip->isLooping() && _time >= length;
    for (std::size_t i = 0; i < _targets.size(); ++i)
        if (_targets[i].object)
            write(_clip->tracks()[i], _targets[i]);
    callWhatIsDue();
}

void ClipRun::write(const Clip::Track &track, const Target &target) {
    const auto later = [](float time, const Clip::Key &key) { return time < key.time; };
    const auto next = std::upper_bound(track.keys.begin(), track.keys.end(), _time, later);
    // Before the first key that key itself counts, and then there is nothing to blend. The list
    // must not be empty.
    const Clip::Key &before = next == track.keys.begin() ? *next : *(next - 1);
    if (track.animated == Animated::Active) {
        const bool shown = before.numbers.x != 0;
        if (target.object == _object)
            _switchedOff = !shown;
        if (target.object->isShown() != shown)
            target.object->setActive(shown);
    } else if (track.animated == Animated::Sprite) {
        const Ref<Image> image = target.object->component<Image>();
        if (image && image->sprite() != before.sprite)
            image->setSprite(before.sprite);
    } else if (target.value.target) {
        // The ease belongs to the key being approached. From 10 at time 1 to 20 at time 3, time 2
        // is a share of 0.5, which is 15 when linear.
        glm::vec4 numbers = before.numbers;
        if (next != track.keys.end() && next->time > before.time)
            numbers += (next->numbers - before.numbers) *
                       eased(next->ease, (_time - before.time) / (next->time - before.time));
        writeMoved(target.value.value, *target.value.target, target.value.axes, numbers);
    }
}

// What is called may end the clip, begin another one in its place, or destroy the object.
void ClipRun::callWhatIsDue() {
    while (_clip && _object && _nextCall < _clip->calls().size() && _clip->calls()[_nextCall].time <= _time) {
        // Counted on before the call, since a clip begun by it starts its own count, which must
        // not be raised afterwards.
        const Clip::Call &call = _clip->calls()[_nextCall++];
        for (Component *component : _object->rawComponents())
            if (const Method *method = component->classInfo().method(call.method)) {
                guarded([&] { method->call(component, call.arguments); });
                break;
            }
    }
}

} // namespace engine
