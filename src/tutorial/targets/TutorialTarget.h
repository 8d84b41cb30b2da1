#pragma once

#include "engine/object/SceneObject.h"
#include "tutorial/playback/TutorialStep.h"
#include "tutorial/targets/MemberCall.h"

// The object that a guide points at. The records of the guiding steps derive from this, and so have its fields:
//
//     pathString="?/lobby/play"                                    a path, as `Helpers::findByPath` reads it
//     referenceType="reference" referenceKey="card"                what a `ModuleMethod` stored
//     referenceType="hasComponent" pathString="SharedPlayCard"     the active one at `componentIndex`
//     referenceType="function" className="…" memberName="…"        what a member of the first active one gives
struct TutorialTarget : engine::Registered {
    REGISTERED;

public:
    enum class ReferenceType { Reference, PathString, HasComponent, Function };

    // Null when it isn't there. A missing cache entry, class or member is logged; a missing object isn't.
    engine::Ref<engine::SceneObject> find(const Tutorial &tutorial) const;
    // For a step's `check`; `field` is the step's field that holds this record.
    void check(std::string_view field, const TutorialStep::Complain &complain) const;

    ReferenceType referenceType = ReferenceType::PathString;
    std::string pathString; // may also be written as "targetString"
    std::string referenceKey;
    int componentIndex = 0;
    std::string className;
    MemberType memberType = MemberType::Method;
    std::string memberName;
    std::vector<std::string> parameters;
};
