// The steps that wait. Only tutorial files name these classes, so they have no header.
#include "engine/base/Time.h"
#include "engine/object/Register.h"
#include "engine/object/Scene.h"
#include "engine/object/Waiting.h"
#include "tutorial/guides/SharedTutorialBlock.h"
#include "tutorial/playback/ConditionWatch.h"
#include "tutorial/playback/Tutorial.h"
#include "tutorial/playback/TutorialStep.h"
#include "tutorial/steps/Blocker.h"
#include "tutorial/targets/MemberCall.h"
#include "ui/modals/MonoModal.h"

using namespace engine;

namespace Vostrand::Tutorial {

// The base of the steps that wait for the game. Behind a `Blocker` the player can neither help nor leave, so there a
// wait that takes too long ends the tutorial. Those that ask in every frame do so at its end: what the game has just
// begun is then taught before a quick tap can change it.
class Wait : public TutorialStep {
    REGISTERED;

public:
    void update() override {
        constexpr double longestBlocked = 20; // seconds
        _blockedFor = active && !isPaused && Blocker::IsBlocking() ? _blockedFor + Time::frame() : 0;
        if (_blockedFor <= longestBlocked)
            return;
        log::error(std::string(object().name()) + " is given up: " + displayName() + " waits in vain behind a Blocker");
        parent->forceKill();
    }

protected:
    Wait() = default;

private:
    double _blockedFor = 0;
};

REGISTER(Wait, TutorialStep) {}

// Asks a member of a component in every frame, until it says true, can't be asked, or the component has gone.
class BoolWait : public Wait {
    REGISTERED;

public:
    void check(const Complain &complain) const override { call().check("memberName", complain, "Boolean"); }

    void play(Callback callback, int step) override {
        TutorialStep::play(std::move(callback), step);
        _component = findOwner();
        tester();
    }

    void lateUpdate() override {
        if (active && _component)
            tester();
        else if (active) // in the next frame, unless the tutorial has ended with its context by then
            after(0, this, [this] { playCallback(); });
    }

protected:
    virtual Ref<Component> findOwner() const = 0;

    std::string _className;

private:
    MemberCall call() const { return {_className, _memberName, _parameters, _memberType}; }

    void tester() {
        if (playBoolReady())
            playCallback();
    }

    bool playBoolReady() const {
        const std::optional<Value> ready = call().evaluate(_component);
        return !ready || ready->flag();
    }

    MemberType _memberType = MemberType::Property; // finds a field as well as a method
    std::string _memberName;
    std::vector<std::string> _parameters;
    Ref<Component> _component;
};

REGISTER(BoolWait, Wait) {
    field("memberType", &BoolWait::_memberType);
    field("memberName", &BoolWait::_memberName);
    field("parameters", &BoolWait::_parameters);
}

// For a component on the context's root.
class WaitForBool : public BoolWait {
    REGISTERED;

public:
    std::string getTypeName() const override { return "Wait For Bool"; }

private:
    Ref<Component> findOwner() const override { return findModuleByName(_className); }
};

REGISTER(WaitForBool, BoolWait) {
    field("moduleName", &WaitForBool::_className);
}

// For the component on a named object, or the first active one of its class.
class WaitForBoolComponent : public BoolWait {
    REGISTERED;

public:
    std::string getTypeName() const override { return "Wait For Bool Component"; }
    void check(const Complain &complain) const override {
        BoolWait::check(complain);
        complain.unlessFound("sceneObjectName", _sceneObjectName);
    }

private:
    Ref<Component> findOwner() const override { return findComponent(_className, _sceneObjectName); }

    std::string _sceneObjectName;
};

REGISTER(WaitForBoolComponent, BoolWait) {
    field("className", &WaitForBoolComponent::_className);
    field("sceneObjectName", &WaitForBoolComponent::_sceneObjectName);
}

class WaitForSceneObject : public Wait {
    REGISTERED;

public:
    std::string getTypeName() const override { return "Wait For Scene Object"; }
    void check(const Complain &complain) const override { complain.unlessFound("path", _path); }

    void play(Callback callback, int step) override {
        TutorialStep::play(std::move(callback), step);
        tester();
    }

    void lateUpdate() override {
        if (active)
            tester();
    }

private:
    void tester() {
        if (Scene::find(_path))
            playCallback();
    }

    std::string _path;
};

REGISTER(WaitForSceneObject, Wait) {
    field("path", &WaitForSceneObject::_path).required();
}

class WaitForNoModals : public Wait {
    REGISTERED;

public:
    std::string getTypeName() const override { return "Wait For No Modals"; }

    void play(Callback callback, int step) override {
        TutorialStep::play(std::move(callback), step);
        _closing = MonoModal::OnModalClose().add(this, [this](const Ref<MonoModal> &) { modalClosed(); });
        modalClosed();
    }

private:
    void modalClosed() {
        if (!MonoModal::OpenModals().empty())
            return;
        _closing = {};
        playCallback();
    }

    Subscription _closing;
};

REGISTER(WaitForNoModals, Wait) {}

// Waits for a condition of the markup language.
class MarrowenMLWait : public Wait {
    REGISTERED;

public:
    std::string getTypeName() const override { return "Marrowen ML Wait"; }

    void play(Callback callback, int step) override {
        TutorialStep::play(std::move(callback), step);
        _mml.start(_mlString, this, [this] { playCallback(); });
    }

private:
    std::string _mlString = "[]";
    ConditionWatch _mml;
};

REGISTER(MarrowenMLWait, Wait) {
    field("mlString", &MarrowenMLWait::_mlString);
}

// Catches all taps for whole tenths of a second, one at least. A pause of the tutorial doesn't count.
class Sleep : public TutorialStep {
    REGISTERED;

public:
    std::string getTypeName() const override { return "Sleep"; }

    void play(Callback callback, int step) override {
        TutorialStep::play(std::move(callback), step);
        _blocker = &SharedTutorialBlock::Make(CanvasManager::Layer::DoNotDestroy)->object();
        _secondsLeft = std::max(1, int(_duration * 10)) / 10.0;
    }

    void update() override {
        if (!active || isPaused)
            return;
        _secondsLeft -= Time::frame();
        if (_secondsLeft > 0)
            return;
        unblock();
        playCallback();
    }

    void cleanUp() override {
        TutorialStep::cleanUp();
        unblock();
    }

private:
    void unblock() {
        if (_blocker)
            _blocker->destroy();
    }

    float _duration = 3;
    bool _hasBlocker = true; // the block is there whatever it says
    double _secondsLeft = 0;
    Ref<SceneObject> _blocker;
};

REGISTER(Sleep, TutorialStep) {
    field("duration", &Sleep::_duration);
    field("hasBlocker", &Sleep::_hasBlocker);
}

} // namespace Vostrand::Tutorial
