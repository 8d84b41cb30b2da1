#pragma once

#include "engine/draw/Colour.h"
#include "engine/motion/Sequence.h"
#include "engine/motion/Tween.h"

// A small animation that a template describes: steps that run one after another or together, on the object itself, on
// each of its children or on another object. By default it plays when the component starts:
//
//     <PolishingSequence _target="Children" _trigger="Enabled" _tags="stars">
//         <_steps>
//             <Step _tweenType="Scale" _moveType="From" _vector3_1="0 0 0" _duration="0.3" _ease="OutBack"
//                   _delayType="SiblingIndex" _delayFactor="0.1"/>
//             <Step _tweenType="ShakeRotation" _vector3_1="0 0 12" _int_1="10" _bool_1="true" _duration="0.4"/>
//         </_steps>
//     </PolishingSequence>
//
// A sequence that builds nothing or loops for ever never calls back.
class PolishingSequence : public engine::Component {
    REGISTERED;

public:
    using Callback = std::function<void()>;
    enum class Target { Self, Children, TargetObject };
    enum class Trigger { Started, Created, Manual, LateStart, AfterLayoutGroup, Enabled, AddedToTray };
    // Yes: each play starts from the values that it finds. No: from those that the first play found.
    enum class ResetOption { Yes, No };
    enum class PlayDirection { Forward, Backward }; // every play runs forwards

    // One change of one object. What the numbered fields mean depends on the type:
    //
    //     Move, LocalMove   to `_vector3_1`; `_bool_1` relative, `_bool_2` whole units
    //     Scale             to `_vector3_1`; `_bool_1` relative
    //     Fade              the canvas group, else image, else text to the alpha `_float_1`; `_bool_1` relative
    //     Color             the image, else text to `_color_1`; `_bool_1` relative, with From alone
    //     ShakeRotation     by `_vector3_1` degrees; `_int_1` vibrato, `_float_1` randomness, `_bool_1` calms down
    class Step : public engine::Registered {
        REGISTERED;

    public:
        enum class AttachMethod { Append, Join };
        enum class TweenType { Move, LocalMove, Scale, Fade, Color, ShakeRotation };
        // Time: `_delay`. The others add `_delayFactor` for each place of the target, or of its cell, among its
        // siblings.
        enum class DelayType { Time, ChickletIndex, SiblingIndex, SiblingIndexReverse };
        enum class MoveType { To, From };
        enum class AutoKillMode { Kill, KeepAlive };

    private:
        friend class PolishingSequence;

        // None when the target has nothing to fade or colour.
        engine::Tween render(engine::SceneObject &target) const;
        engine::Tween change(engine::SceneObject &target) const;
        float startDelay(const engine::SceneObject &target) const;

        AttachMethod _attachMethod = AttachMethod::Append;
        TweenType _tweenType = TweenType::Move;
        float _duration = 1;
        DelayType _delayType = DelayType::Time;
        float _delay = 0;
        float _delayFactor = 0;
        bool _ignoreTimeScale = false;
        engine::Ease _ease = engine::Ease::Linear;
        int _loops = 0;
        engine::LoopKind _loopType = engine::LoopKind::Restart;
        MoveType _moveType = MoveType::To;
        AutoKillMode _autoKillMode = AutoKillMode::Kill; // counts for a sequence's only step
        bool _bool_1 = false;
        bool _bool_2 = false;
        glm::vec3 _vector3_1{0};
        float _float_1 = 0;
        float _float_2 = 0; // can be authored, but means nothing
        int _int_1 = 0;
        engine::Colour _color_1{0, 0, 0, 1};
    };

    // From the beginning, delays included. The callback comes when the longest part has ended.
    void play() { play({}); }
    void play(Callback callback, PlayDirection direction = PlayDirection::Forward);
    // Pauses it where it is.
    void stop();
    void complete(bool withCallbacks);
    void rewind();

    // The same for all sequences that carry the tag. The callback comes when the last has ended; never without any.
    static void PlayTag(const std::string &tag, Callback callback = {},
                        PlayDirection direction = PlayDirection::Forward);
    static void StopTag(const std::string &tag);
    static void CompleteTag(const std::string &tag, bool withCallbacks);

    void created() override;
    void enabled() override;
    void started() override;
    void destroyed() override;

private:
    // All steps for one target.
    struct Built {
        engine::Ref<engine::SceneObject> target;
        engine::Sequence steps;
    };

    void prepare();
    void build(engine::SceneObject &target);
    bool needsOldStart(const engine::Ref<engine::SceneObject> &target) const;
    void playOnceAt(engine::Event<> &event);
    std::vector<std::string> tags() const;

    std::vector<Step> _steps;
    Target _target = Target::Self;
    engine::Ref<engine::SceneObject> _targetObject;
    int _loops = 0; // of the whole; an only step has its own
    engine::LoopKind _loopType = engine::LoopKind::Restart;
    Trigger _trigger = Trigger::Started;
    std::string _tags; // between commas; blanks count
    ResetOption _resetOption = ResetOption::Yes;

    std::vector<Built> _tweens;
    bool _prepared = false;
    engine::Subscription _awaited; // the end of the layout, or the cell's arrival in its list
};
