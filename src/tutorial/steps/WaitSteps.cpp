// The steps that wait. Only tutorial files name these classes, so they have no header.
#include "core/time/TickingTimer.h"
#include "engine/object/Register.h"
#include "engine/object/Scene.h"
#include "engine/object/Waiting.h"
#include "tutorial/guides/SharedTutorialBlock.h"
#include "tutorial/playback/ConditionWatch.h"
#include "tutorial/playback/TutorialStep.h"
#include "tutorial/targets/MemberCall.h"
#include "ui/modals/MonoModal.h"

using namespace engine;

namespace Vostrand::Tutorial {

// Asks a member of a component in every frame, until it says true, can't be asked, or the component has gone.
class BoolWait : public TutorialStep {
    REGISTERED;

public:
    void check(const Complain &complain) const override { call().check("memberName", complain); }

    void play(Callback callback, int step) override {
        TutorialStep::play(std::move(callback), step);
        _component = findOwner();
        tester();
    }

protected:
    virtual Ref<Component> findOwner() const = 0;

    std::string _className;

private:
    MemberCall call() const { return {_className, _memberName, _parameters, _memberType}; }

    void tester() {
        const std::optional<Value> ready = call().evaluate(_component);
        if (!ready || ready->flag())
            return playCallback();
        after(0, this, [this] { _component ? tester() : playCallback(); });
    }

    MemberType _memberType = MemberType::Property; // finds a field as well as a method
    std::string _memberName;
    std::vector<std::string> _parameters;
    Ref<Component> _component;
};

REGISTER(BoolWait, TutorialStep) {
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

private:
    Ref<Component> findOwner() const override { return findComponent(_className, _sceneObjectName); }

    std::string _sceneObjectName;
};

REGISTER(WaitForBoolComponent, BoolWait) {
    field("className", &WaitForBoolComponent::_className);
    field("sceneObjectName", &WaitForBoolComponent::_sceneObjectName);
}

class WaitForSceneObject : public TutorialStep {
    REGISTERED;

public:
    std::string getTypeName() const override { return "Wait For Scene Object"; }

    void play(Callback callback, int step) override {
        TutorialStep::play(std::move(callback), step);
        tester();
    }

private:
    void tester() {
        if (Scene::find(_path))
            return playCallback();
        after(0, this, [this] { tester(); });
    }

    std::string _path;
};

REGISTER(WaitForSceneObject, TutorialStep) {
    field("path", &WaitForSceneObject::_path).required();
}

class WaitForNoModals : public TutorialStep {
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

REGISTER(WaitForNoModals, TutorialStep) {}

// Waits for a condition of the markup language.
class MarrowenMLWait : public TutorialStep {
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

REGISTER(MarrowenMLWait, TutorialStep) {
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
        const int ticks = std::max(1, int(_duration * 10));
        _timer = TickingTimer::Make(
            this, 0.1f, [] {}, ticks, [this] { finish(); });
        if (isPaused)
            _timer->pause();
    }

    void onTutorialPaused() override {
        TutorialStep::onTutorialPaused();
        if (_timer)
            _timer->pause();
    }

    void onTutorialResumed() override {
        TutorialStep::onTutorialResumed();
        if (_timer)
            _timer->unpause();
    }

    void cleanUp() override {
        TutorialStep::cleanUp();
        unblock();
    }

private:
    void finish() {
        unblock();
        playCallback();
    }

    void unblock() {
        if (const auto timer = std::exchange(_timer, nullptr))
            timer->dispose();
        if (_blocker)
            _blocker->destroy();
    }

    float _duration = 3;
    bool _hasBlocker = true; // the block is there whatever it says
    std::shared_ptr<TickingTimer> _timer;
    Ref<SceneObject> _blocker;
};

REGISTER(Sleep, TutorialStep) {
    field("duration", &Sleep::_duration);
    field("hasBlocker", &Sleep::_hasBlocker);
}

} // namespace Vostrand::Tutorial
