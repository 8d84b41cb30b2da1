// The steps that reach into the game by name. Each is done within its `play`, also when the call fails. Only tutorial
// files name these classes, so they have no header.
#include "core/actions/MemberSearch.h"
#include "engine/object/Register.h"
#include "tutorial/playback/Tutorial.h"
#include "tutorial/playback/TutorialStep.h"
#include "tutorial/targets/MemberCall.h"

using namespace engine;

namespace Vostrand {
namespace Tutorial {

// Calls or reads a member of a component on the context's root, and may keep the result as a guide's target.
class ModuleMethod : public TutorialStep {
    REGISTERED;

public:
    // Store keeps the result in the run's cache, while Action drops it and counts on the call's
    // effect alone.
    enum class ActionType { Action, Store };

    std::string getTypeName() const override { return "Module Method"; }
    void check(const Complain &complain) const override { call().check("memberName", complain); }

    void play(Callback callback, int step) override {
        // The base comes first: it stores the callback and sets active, without which playCallback
        // would do nothing and the run would stand still.
        TutorialStep::play(std::move(callback), step);
        const std::optional<Value> value = call().evaluate(findModuleByName(_className));
        // An empty optional gives nothing to store, yet the step completes all the same.
        if (value && _actionType == ActionType::Store)
            store(*value);
        // This comes last, because it can play the following steps, and even end the run, before
        // it returns.
        playCallback();
    }

private:
    // Both check and play build their call here, so the asset checker judges the same call that
    // the game makes.
    MemberCall call() const { return {_className, _memberName, _parameters, _memberType, false, true}; }

    // A value of the kind Object can still refer to nothing, which is why the kind and the object
    // are tested as well. A null isn't saved, so whatever the key held before stays there.
    void store(const Value &value) {
        if (value.isNone() || (value.kind() == Value::Kind::Object && !value.object()))
            log::error("Module Method [" + displayName() + "] returned a null value!");
        else
            parent->saveToCache(_cacheKey, value);
    }

    ActionType _actionType = ActionType::Action;
    MemberType _memberType = MemberType::Method;
    // _cacheKey is the name by which later steps of the same run get the value from
    // retrieveFromCache. Storing under a key in use replaces its value.
    std::string _className, _memberName, _cacheKey;
    std::vector<std::string> _parameters;
};

// These names are the attributes that tutorial files use, so renaming one here means changing the
// files as well.
REGISTER(ModuleMethod, TutorialStep) {
    field("actionType", &ModuleMethod::_actionType);
    field("memberType", &ModuleMethod::_memberType);
    field("className", &ModuleMethod::_className);
    field("parameters", &ModuleMethod::_parameters);
    field("memberName", &ModuleMethod::_memberName);
    field("cacheKey", &ModuleMethod::_cacheKey);
}

// Calls a method of the component on a named object, or of the first active one of its class.
class CallComponentMethod : public TutorialStep {
    REGISTERED;

public:
    std::string getTypeName() const override { return "Call Component Method"; }
    void check(const Complain &complain) const override { call().check("methodName", complain); }

    void play(Callback callback, int step) override {
        TutorialStep::play(std::move(callback), step);
        // The result is dropped. A step that has to keep one for later needs ModuleMethod with
        // Store.
        call().evaluate(findComponent(_className, _sceneObjectName));
        playCallback();
    }

private:
    MemberCall call() const { return {_className, _methodName, _parameters}; }

    std::string _className, _methodName, _sceneObjectName;
    std::vector<std::string> _parameters;
};

// Calls a static method of a class, so no component has to be found first.
class CallStaticMethod : public TutorialStep {
    REGISTERED;

public:
    std::string getTypeName() const override { return "Call Static Method"; }
    void check(const Complain &complain) const override { call().check("methodName", complain); }

    void play(Callback callback, int step) override {
        TutorialStep::play(std::move(callback), step);
        // playStep has made this run the one that Tutorial::Acting() returns, so the method can
        // reach the tutorial that called it. That holds only until play returns, not for work that
        // the method puts off.
        call().evaluate();
        playCallback();
    }

private:
    MemberCall call() const { return {_className, _methodName, _parameters, MemberType::Method, true}; }

    std::string _className, _methodName;
    std::vector<std::string> _parameters;
};

// Sets a static variable of a class from the text in the file. It looks up the field by itself and
// uses MemberCall only for the check.
class SetStaticVariable : public TutorialStep {
    REGISTERED;

public:
    std::string getTypeName() const override { return "Set Static Variable"; }
    void check(const Complain &complain) const override {
        MemberCall{_className, _variableName, {}, MemberType::Variable, true}.check("variableName", complain);
    }

    void play(Callback callback, int step) override {
        TutorialStep::play(std::move(callback), step);
        const ClassInfo *kind = ClassInfo::find(_className);
        const Field *variable = kind ? Helpers::FindField(*kind, {_variableName, true}) : nullptr;
        // A class that isn't found, a variable that isn't found and a value that the field refuses
        // all end in this one error, and the tutorial goes on with the next step.
        if (!variable || !variable->set(*this, _value, sceneContext()))
            log::error("Couldn't set " + _variableName + " on " + _className + " to " + _value);
        playCallback();
    }

private:
    std::string _className, _variableName, _value;
};

REGISTER(SetStaticVariable, TutorialStep) {
    field("className", &SetStaticVariable::_className);
    field("variableName", &SetStaticVariable::_variableName);
    field("value", &SetStaticVariable::_value);
}

} // namespace Tutorial

// Their short names belong to the steps of action sequences.
REGISTER(Tutorial::CallComponentMethod, TutorialStep) {
    field("className", &CallComponentMethod::_className);
    field("methodName", &CallComponentMethod::_methodName);
    field("sceneObjectName", &CallComponentMethod::_sceneObjectName);
    field("parameters", &CallComponentMethod::_parameters);
}

REGISTER(Tutorial::CallStaticMethod, TutorialStep) {
    field("className", &CallStaticMethod::_className);
    field("methodName", &CallStaticMethod::_methodName);
    field("parameters", &CallStaticMethod::_parameters);
}

} // namespace Vostrand
