/*
 * Turns authored steps into engine sequences and replays them. Each target gets a sequence of its
 * own, kept in `_tweens`: play() drops the ones that are no longer active, has prepare() build
 * what is needed, and restarts them all. Triggers, tags and direct calls all end in that one
 * play(). The tag functions find their sequences through a static map, which created() fills and
 * destroyed() clears of what has gone.
 */
#include "ui/animation/PolishingSequence.h"

#include "engine/base/Static.h"
#include "engine/draw/CanvasGroup.h"
#include "engine/draw/Image.h"
#include "engine/layout/Layout.h"
#include "engine/object/Callbacks.h"
#include "engine/object/Register.h"
#include "engine/object/Waiting.h"
#include "engine/text/Text.h"
#include "ui/lists/MonoChicklet.h"

#include <sstream>

using namespace engine;

REGISTER(PolishingSequence, Component) {
    field("_steps", &PolishingSequence::_steps);
    field("_target", &PolishingSequence::_target);
    field("_targetObject", &PolishingSequence::_targetObject);
    field("_loops", &PolishingSequence::_loops);
    field("_loopType", &PolishingSequence::_loopType);
    field("_trigger", &PolishingSequence::_trigger);
    field("_tags", &PolishingSequence::_tags);
    field("_resetOption", &PolishingSequence::_resetOption);
    // play() is overloaded; the cast picks the one without arguments.
    method("play", static_cast<void (PolishingSequence::*)()>(&PolishingSequence::play));
    method("stop", &PolishingSequence::stop);
    method("complete", &PolishingSequence::complete);
    method("rewind", &PolishingSequence::rewind);
}

REGISTER(PolishingSequence::Step, Registered) {
    field("_attachMethod", &Step::_attachMethod);
    field("_tweenType", &Step::_tweenType);
    field("_duration", &Step::_duration);
    field("_delayType", &Step::_delayType);
    field("_delay", &Step::_delay);
    field("_delayFactor", &Step::_delayFactor);
    field("_ignoreTimeScale", &Step::_ignoreTimeScale);
    field("_ease", &Step::_ease);
    field("_loops", &Step::_loops);
    field("_loopType", &Step::_loopType);
    field("_moveType", &Step::_moveType);
    field("_autoKillMode", &Step::_autoKillMode);
    field("_bool_1", &Step::_bool_1);
    field("_bool_2", &Step::_bool_2);
    field("_vector3_1", &Step::_vector3_1);
    field("_float_1", &Step::_float_1);
    field("_float_2", &Step::_float_2);
    field("_int_1", &Step::_int_1);
    field("_color_1", &Step::_color_1);
}

// A sequence stands here once under each of its tags. An entry may outlast its sequence, so
// tagged() passes on only those that still exist.
static Static<std::map<std::string, std::vector<Ref<PolishingSequence>>>> _Tagged;

// --- One step ---

static Ref<Graphic> imageOrText(const SceneObject &target) {
    const Ref<Graphic> image = target.component<Image>();
    return image ? image : Ref<Graphic>(target.component<Text>());
}

// Gives the plain tween towards the authored value; render() adds direction, loops, ease and
// delay. An empty tween means that the target has nothing to change.
Tween PolishingSequence::Step::change(SceneObject &target) const {
    const Ref<Graphic> graphic = imageOrText(target);
    switch (_tweenType) {
    case TweenType::Move:
        return moveWorld(target, _vector3_1, _duration);
    case TweenType::LocalMove:
        return moveLocal(target, _vector3_1, _duration);
    case TweenType::Scale:
        return scale(target, _vector3_1, _duration);
    case TweenType::Fade:
        if (const auto group = target.component<CanvasGroup>())
            return fade(group, _float_1, _duration);
        return graphic ? fade(graphic, _float_1, _duration) : Tween();
    case TweenType::Color:
        return graphic ? tint(graphic, _color_1, _duration) : Tween();
    case TweenType::ShakeRotation:
        return shakeRotation(target, _duration, _vector3_1,
                             {.vibrato = _int_1, .randomness = _float_1, .fadeOut = _bool_1});
    }
    return {};
}

// An empty tween from change() goes through the same settings as a real one; build() looks at the
// result alone and leaves it out when it is not active.
Tween PolishingSequence::Step::render(SceneObject &target) const {
    Tween tween = change(target);
    // A shake has no goal to reverse, and reads `_bool_1` as its fade-out, so that flag must not
    // make it relative as well.
    const bool hasDirection = _tweenType != TweenType::ShakeRotation;
    const bool from = hasDirection && _moveType == MoveType::From;
    if (_bool_2 && (_tweenType == TweenType::Move || _tweenType == TweenType::LocalMove))
        tween.snap();
    if (_bool_1 && hasDirection && (from || _tweenType != TweenType::Color))
        tween.relative();
    if (from)
        tween.from();
    return tween.loops(_loops, _loopType).ease(_ease).delay(startDelay(target));
}

float PolishingSequence::Step::startDelay(const SceneObject &target) const {
    std::size_t index = 0;
    if (_delayType == DelayType::SiblingIndex)
        index = target.siblingIndex();
    else if (_delayType == DelayType::SiblingIndexReverse && target.parent())
        index = target.parent()->childCount() - 1 - target.siblingIndex();
    else if (const auto cell = _delayType == DelayType::ChickletIndex ? target.componentAbove<MonoChicklet>() : nullptr)
        index = cell->object().siblingIndex();
    return _delay + _delayFactor * float(index);
}

// --- Building ---

void PolishingSequence::prepare() {
    std::vector<Ref<SceneObject>> targets{_target == Target::TargetObject ? _targetObject : &object()};
    if (_target == Target::Children)
        targets.assign(object().rawChildren().begin(), object().rawChildren().end());
    for (const auto &target : targets)
        if (target && !needsOldStart(target))
            build(*target);
    // Set even if nothing was built, and not taken back: with ResetOption::No, prepare() runs for
    // the first play alone.
    _prepared = true;
}

// Tweens that are still there play again. New ones beside them would take a place along the way for their start or
// goal, and drift further with every play. Only a From step that has arrived finds its true goal anew.
bool PolishingSequence::needsOldStart(const Ref<SceneObject> &target) const {
    const bool comesFrom =
        std::ranges::any_of(_steps, [](const Step &step) { return step._moveType == Step::MoveType::From; });
    // True makes prepare() pass the target over, so that play() restarts the sequence it has. For
    // example, a relative move by 10 that was stopped at 4 would end at 14 if it were built anew
    // from there. With a From step, the old sequence counts only until it is complete.
    return std::ranges::any_of(_tweens, [&](const Built &built) {
        return built.target == target && !(comesFrom && built.steps.isComplete());
    });
}

// Puts the steps for one target into a sequence. If no step has anything to change, the sequence
// is killed and not stored, so play() finds nothing for that target.
void PolishingSequence::build(SceneObject &target) {
    Sequence sequence = Sequence::make();
    bool isEmpty = true;
    for (const Step &step : _steps)
        if (const Tween tween = step.render(target); tween.isActive()) {
            step._attachMethod == Step::AttachMethod::Join ? sequence.join(tween) : sequence.append(tween);
            isEmpty = false;
        }
    if (isEmpty)
        return sequence.kill();

    // The steps of one sequence share one clock.
    if (std::ranges::all_of(_steps, &Step::_ignoreTimeScale))
        sequence.unscaled();
    // Counts the authored steps, not the tweens that came of them: of two steps, one may have
    // nothing to change, and the loops of the component still apply.
    if (_steps.size() > 1) {
        sequence.loops(_loops, _loopType);
    } else { // an only step is reached like a tween of its target
        sequence.on(&target);
        // There is a front() here, because without steps `isEmpty` has already led out above.
        if (_steps.front()._autoKillMode == Step::AutoKillMode::KeepAlive)
            sequence.keep();
    }
    _tweens.push_back({&target, sequence});
}

// --- Playing ---

void PolishingSequence::play(Callback callback, PlayDirection) {
    if (!Ref(this))
        return;
    // Has to come before prepare(): needsOldStart() would take an ended entry for one that can
    // play again, and nothing new would be built for its target.
    std::erase_if(_tweens, [](const Built &built) { return !built.steps.isActive(); });
    if (!_prepared || _resetOption == ResetOption::Yes)
        prepare();
    // New and old sequences alike begin from the start, so one that stop() has paused does not go
    // on from where it stood.
    for (Built &built : _tweens)
        built.steps.restart();
    if (!callback || _tweens.empty())
        return;
    const auto length = [](const Built &built) { return built.steps.length(); };
    // Only the longest sequence carries the callback. Three children with a step of 0.3 seconds,
    // SiblingIndex and a factor of 0.1 take 0.3, 0.4 and 0.5 seconds, so the third one reports.
    // Among equals it is the first.
    std::ranges::max_element(_tweens, {}, length)->steps.onlyOnComplete(this, once(std::move(callback)));
}

// The paused sequences stay in `_tweens`, where the next play(), complete() or rewind() finds
// them.
void PolishingSequence::stop() {
    for (Built &built : _tweens)
        built.steps.pause();
}

void PolishingSequence::complete(bool withCallbacks) {
    // Such a play erases from `_tweens` and adds to it, which would break a loop over the vector
    // itself.
    for (Built &built : std::vector(_tweens)) // a callback may play anew
        built.steps.complete(withCallbacks);
}

void PolishingSequence::rewind() {
    for (Built &built : _tweens)
        built.steps.rewind();
}

// --- Tags ---

std::vector<std::string> PolishingSequence::tags() const {
    // Names are not trimmed: "a, b" gives "a" and " b". Repeated names are dropped, or the
    // sequence would stand twice under a tag and be counted twice by PlayTag(). An empty list
    // gives no names.
    std::vector<std::string> names;
    std::istringstream list(_tags);
    for (std::string name; std::getline(list, name, ',');)
        if (std::ranges::find(names, name) == names.end())
            names.push_back(name);
    return names;
}

// Returns a list of its own, so callers can go through it while sequences come and go in the map.
// Looking up with find() keeps an unknown tag from adding an empty entry.
static std::vector<Ref<PolishingSequence>> tagged(const std::string &tag) {
    std::vector<Ref<PolishingSequence>> sequences;
    if (const auto entry = _Tagged->find(tag); entry != _Tagged->end())
        std::ranges::copy_if(entry->second, std::back_inserter(sequences), &Ref<PolishingSequence>::exists);
    return sequences;
}

void PolishingSequence::PlayTag(const std::string &tag, Callback callback, PlayDirection direction) {
    const auto sequences = tagged(tag);
    if (sequences.empty())
        return;
    // All sequences share this one callback, which counts their ends: with three of them, the
    // third end calls the caller's.
    const Callback oneEnded = afterAll(int(sequences.size()), std::move(callback));
    for (const auto &sequence : sequences)
        sequence->play(oneEnded, direction);
}

void PolishingSequence::StopTag(const std::string &tag) {
    for (const auto &sequence : tagged(tag))
        sequence->stop();
}

void PolishingSequence::CompleteTag(const std::string &tag, bool withCallbacks) {
    // Completing one sequence may run callbacks that destroy another further on in the list, so
    // each is tested when its turn comes.
    for (const auto &sequence : tagged(tag))
        if (sequence)
            sequence->complete(withCallbacks);
}

// --- Triggers ---

void PolishingSequence::created() {
    // Entered under its tags whatever the trigger is, so a Manual sequence can be reached by
    // PlayTag() from here on.
    for (const std::string &tag : tags())
        (*_Tagged)[tag].emplace_back(this);
    if (_trigger == Trigger::Created)
        play();
    else if (const auto cell = _trigger == Trigger::AddedToTray ? object().componentAbove<MonoChicklet>() : nullptr)
        playOnceAt(cell->onAddedToTray);
}

void PolishingSequence::enabled() {
    if (_trigger == Trigger::Enabled)
        play();
}

// AfterLayoutGroup waits for a rebuild because a layout may still move the targets, and the steps
// start from the places they find. LateStart holds a Ref, since the component may be gone by the
// next frame.
void PolishingSequence::started() {
    if (_trigger == Trigger::Started)
        play();
    else if (_trigger == Trigger::AfterLayoutGroup)
        playOnceAt(Layout::onRebuilt());
    else if (_trigger == Trigger::LateStart)
        nextFrame([self = Ref(this)] {
            if (self)
                self->play();
        });
}

void PolishingSequence::playOnceAt(Event<> &event) {
    // The subscription ends before the play, so later events, even one that this play sets off, do
    // not start it again.
    _awaited = event.add(this, [this] {
        _awaited.end();
        play();
    });
}

void PolishingSequence::destroyed() {
    for (const std::string &tag : tags())
        std::erase_if((*_Tagged)[tag], [](const auto &sequence) { return !sequence; });
    // The list is emptied before the first kill, so nothing that a kill sets off can find these
    // sequences in it.
    for (Built &built : std::exchange(_tweens, {}))
        built.steps.kill();
}
