/*
 * Turns a tutorial's description of a target into the scene object it stands for, and checks such
 * a description beforehand. `find` has one branch for each reference type and looks the object up
 * anew on each call. For functions, `find` and `check` build the same `MemberCall` through
 * `callOf`, so the member that is checked is the one that is asked.
 */
#include "tutorial/targets/TutorialTarget.h"

#include "core/actions/ObjectSearch.h"
#include "engine/object/Register.h"
#include "tutorial/playback/Tutorial.h"

using namespace engine;

namespace {

// Not static, and short texts are allowed. The call views the target's strings, so the target has
// to outlive it.
MemberCall callOf(const TutorialTarget &target) {
    return {target.className, target.memberName, target.parameters, target.memberType, false, true};
}

} // namespace

REGISTER(TutorialTarget, Registered) {
    field("referenceType", &TutorialTarget::referenceType);
    field("pathString", &TutorialTarget::pathString);
    field("targetString", &TutorialTarget::pathString);
    field("referenceKey", &TutorialTarget::referenceKey);
    field("componentIndex", &TutorialTarget::componentIndex);
    field("className", &TutorialTarget::className);
    field("memberType", &TutorialTarget::memberType);
    field("memberName", &TutorialTarget::memberName);
    field("parameters", &TutorialTarget::parameters);
}

Ref<SceneObject> TutorialTarget::find(const Tutorial &tutorial) const {
    switch (referenceType) {
    case ReferenceType::Reference: {
        const Value stored = tutorial.retrieveFromCache(referenceKey);
        if (stored.isNone())
            log::error("No such referenced object exists with the key " + referenceKey + ".");
        return stored.object().as<SceneObject>();
    }
    case ReferenceType::PathString:
        return Helpers::findByPath(pathString);
    case ReferenceType::HasComponent: {
        const auto all = activeComponents(pathString);
        // The cast makes a negative index huge, so one comparison covers both ends: with two
        // components, 0 and 1 are found, while 2 and -1 give null.
        return std::size_t(componentIndex) < all.size() ? &all[std::size_t(componentIndex)]->object() : nullptr;
    }
    case ReferenceType::Function:
        // A known class without an active component gives null quietly. An unknown class still
        // goes to `evaluate`, without an owner, so that the mistake is logged.
        if (const Ref<Component> owner = findComponent(className); owner || !ClassInfo::find(className))
            return callOf(*this).evaluate(owner).value_or(Value()).object().as<SceneObject>();
    }
    return nullptr;
}

// `pathString` holds a class name for `HasComponent` and a path for `PathString`. The path is
// looked up only once it is known not to be empty.
void TutorialTarget::check(std::string_view field, const TutorialStep::Complain &complain) const {
    std::string problem;
    if (referenceType == ReferenceType::Function)
        problem = callOf(*this).mistake();
    else if ((referenceType == ReferenceType::Reference ? referenceKey : pathString).empty())
        problem = "a target is missing its pathString or referenceKey";
    else if (referenceType == ReferenceType::HasComponent && !ClassInfo::find(pathString))
        problem = "there is no class " + pathString;
    if (!problem.empty())
        complain(field, problem);
    else if (referenceType == ReferenceType::PathString)
        complain.unlessFound(field, pathString);
}
