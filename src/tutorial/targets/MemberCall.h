#pragma once

#include "engine/object/ClassInfo.h"
#include "engine/object/Component.h"
#include "engine/value/Enum.h"
#include "tutorial/playback/TutorialStep.h"

#include <optional>

// A property is a registered field, or a registered method without parameters.
enum class MemberType { Method, Property, Variable };

// A member of a class as a tutorial names it, with its arguments as texts. Only what a class registers can be reached,
// by a name that has to be about right (MemberSearch.h). It refers to its texts: make one for each use.
struct MemberCall {
    std::string_view className;
    std::string_view memberName;
    std::span<const std::string> parameters = {};
    MemberType memberType = MemberType::Method;
    bool isStatic = false;
    bool shortTexts = false; // "tapPlay(String)" is found too

    // Calls the method or reads the field, of `owner` unless it is static. What fails is logged and gives nothing.
    std::optional<engine::Value> evaluate(const engine::Ref<engine::Component> &owner = nullptr) const;
    // What is wrong with it whatever the scene holds; empty when all is well. `type` is what the member has to give,
    // as descriptions write it: "Boolean", "Int32".
    std::string mistake(std::string_view type = {}) const;
    // For a step's `check`: complains of the mistake, if there is one.
    void check(std::string_view field, const TutorialStep::Complain &complain, std::string_view type = {}) const;
};

// The active components of a class, in the order of the scene.
std::vector<engine::Ref<engine::Component>> activeComponents(std::string_view className);
// The one on the object of that name or path; without a name, the first active one. Null when there is none.
engine::Ref<engine::Component> findComponent(std::string_view className, std::string_view sceneObjectName = {});
