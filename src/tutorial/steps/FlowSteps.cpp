// The steps that steer the run. Only tutorial files name these classes, so they have no header.
#include "core/contexts/Game.h"
#include "data/player/User.h"
#include "data/rows/MarrowenRow.h"
#include "engine/object/Register.h"
#include "engine/value/Pattern.h"
#include "server/commands/catalogue/TutorialCommands.h"
#include "tutorial/playback/Tutorial.h"
#include "tutorial/playback/TutorialScript.h"
#include "tutorial/playback/TutorialStep.h"
#include "tutorial/targets/MemberCall.h"
#include "ui/sound/SoundPlayer.h"

using namespace engine;

namespace Vostrand::Tutorial {

// Jumps to the step that a static method picks from a list, counted from 0. Any other number goes straight on.
class Goto : public TutorialStep {
    REGISTERED;

public:
    std::string getTypeName() const override { return "Goto"; }

    void check(const Complain &complain) const override {
        // The call is static, so the check needs no scene. A method whose description doesn't
        // begin with Int32 is reported, as are target names that match no step.
        call().check("methodName", complain, "Int32");
        for (const std::string &target : _targetTutorialSteps)
            if (!positionOf(target))
                complain("targetTutorialSteps", "no step has the displayName " + target);
    }

    void play(Callback callback, int step) override {
        TutorialStep::play(std::move(callback), step);
        const std::optional<Value> choice = call().evaluate();
        // A call that gives nothing counts as -1, and the cast turns each negative number into a
        // huge one, so the single comparison with the size below rejects both ends. With two
        // targets, 0 and 1 pick a step, while 2 and -1 go straight on.
        const auto index = std::size_t(choice ? convert::toInt32(*choice) : -1);
        const auto position =
            index < _targetTutorialSteps.size() ? positionOf(_targetTutorialSteps[index]) : std::nullopt;
        // Looked at after the call above, which runs game code: a step that is no longer active by
        // then must not jump.
        if (!position || !active)
            return playCallback();
        // The jump takes the place of `playCallback`, so the step marks itself as done first.
        // Whatever looks at `active` during the jump then finds it finished.
        active = false;
        parent->jumpTo(*position);
    }

private:
    // The last argument marks the member as static, so `evaluate` works without an owner. The
    // result only views this step's strings and must not outlive it.
    MemberCall call() const { return {_className, _methodName, _parameters, MemberType::Method, true}; }

    // Counts among the `TutorialStep` components of this object, which is the number that `jumpTo`
    // gets. When two steps share a display name, the first one wins.
    std::optional<int> positionOf(const std::string &name) const {
        const auto steps = object().components<TutorialStep>();
        const auto found = std::ranges::find(steps, name, [](const auto &step) { return step->displayName(); });
        return found == steps.end() ? std::nullopt : std::optional(int(found - steps.begin()));
    }

    std::string _className, _methodName;
    std::vector<std::string> _parameters;
    std::vector<std::string> _targetTutorialSteps; // display names
};

// `check` writes these field names in its complaints, so a rename has to be made in both places.
REGISTER(Goto, TutorialStep) {
    field("className", &Goto::_className);
    field("methodName", &Goto::_methodName);
    field("parameters", &Goto::_parameters);
    field("targetTutorialSteps", &Goto::_targetTutorialSteps).required();
}

// Asks the server to mark the tutorial as seen, with all its variants.
class FlagSeen : public TutorialStep {
    REGISTERED;

public:
    std::string getTypeName() const override { return "Flag Tutorial Seen"; }

    void play(Callback callback, int step) override {
        TutorialStep::play(std::move(callback), step);
        // The end mark belongs to the first alternative only: "intro_v12" becomes "intro", but
        // "intro_v2_long" stays as it is. "_vKELD" is removed wherever it stands.
        static const Pattern variant("_v[0-9]+$|_vKELD");
        const std::string name = variant.replaceAll(object().name(), "");
        // A name that the player's data already holds as "1" is not sent again. Either way the
        // step is done at once, without waiting for the server.
        if (Game::Me()->personal()->getString(name) != "1")
            ServerBase::TutorialSeen2(name, "", nullptr);
        playCallback();
    }
};

REGISTER(FlagSeen, TutorialStep) {}

// Starts a sound and goes straight on, or waits for the player's report that it is over, as
// `_waitForCallback` says.
class PlaySFX : public TutorialStep {
    REGISTERED;

public:
    std::string getTypeName() const override { return "Play SFX"; }

    void play(Callback callback, int step) override {
        TutorialStep::play(std::move(callback), step);
        // The sound can outlast the step, so the callback holds a `Ref` and tests it instead of
        // using `this` unchecked.
        SoundPlayer::PlaySound(_audioClipPath, _volume, _pitch, true, [self = Ref(this)] {
            if (self)
                self->finishedPlaying();
        });
        // This test and the one in `finishedPlaying` are opposites, so only one of the two places
        // calls back for a given setting. Changing one alone would finish the step twice or not at
        // all.
        if (!_waitForCallback)
            playCallback();
    }

private:
    void finishedPlaying() {
        if (_waitForCallback)
            playCallback();
    }

    std::string _audioClipPath;
    float _volume = 1, _pitch = 1;
    bool _waitForCallback = false; // until the sound is over, or would be if it were heard
};

REGISTER(PlaySFX, TutorialStep) {
    field("audioClipPath", &PlaySFX::_audioClipPath).required();
    field("volume", &PlaySFX::_volume);
    field("pitch", &PlaySFX::_pitch);
    field("waitForCallback", &PlaySFX::_waitForCallback);
}

// Plays another tutorial, and is done when that one has ended or was refused.
class PlayTutorial : public TutorialStep {
    REGISTERED;

public:
    std::string getTypeName() const override { return "Play Tutorial"; }

    void play(Callback callback, int step) override {
        TutorialStep::play(std::move(callback), step);
        if (!_targetTutorial)
            return playCallback();
        _run = _targetTutorial->make();
        // Has to come before `play`: a run that is refused or ends at once raises `onEnded` during
        // that call, and the step would otherwise wait forever. The flag is ignored, since each
        // kind of ending lets this step go on.
        listen(_run->onEnded, [this](bool) { playCallback(); });
        _run->play();
    }

    // The inner run is a tutorial of its own, so it has to be ended here or it would go on after
    // this step was cleaned up.
    void cleanUp() override {
        TutorialStep::cleanUp();
        if (_run)
            _run->forceKill();
    }

private:
    Ref<TutorialScript> _targetTutorial;
    // Made anew by each `play`; null before the first one and when there is no target.
    Ref<::Tutorial> _run;
};

REGISTER(PlayTutorial, TutorialStep) {
    field("targetTutorial", &PlayTutorial::_targetTutorial).required();
}

// Does nothing: a place for a `Goto` to land.
class EventConditional : public TutorialStep {
    REGISTERED;

public:
    std::string getTypeName() const override { return "Event Conditional"; }

    // Calls back at once, so a run that lands here goes on with the step that follows.
    void play(Callback callback, int step) override {
        TutorialStep::play(std::move(callback), step);
        playCallback();
    }
};

REGISTER(EventConditional, TutorialStep) {}

} // namespace Vostrand::Tutorial
