/*
 * Finds a member that a tutorial names by text, and either uses it or tells what is wrong with it.
 * `memberOf` does the lookup for both `evaluate` and `mistake`, so a check and a run read a name
 * by the same rules. `evaluate` logs a failure and gives nothing, while `mistake` returns the
 * first problem as text for `check` to pass on. The component searches at the end supply the owner
 * that a member needs when it isn't static.
 */
#include "tutorial/targets/MemberCall.h"

#include "core/actions/MemberSearch.h"
#include "engine/object/Register.h"
#include "engine/object/Scene.h"

using namespace engine;

namespace {

// The result of a lookup: at most one of the pointers is set, and neither when nothing was found.
// Test it before `description`, which would follow a null pointer in an empty one.
struct Member {
    const Field *field = nullptr;
    const Method *method = nullptr;

    explicit operator bool() const { return field || method; }
    const std::string &description() const { return field ? field->description : method->description; }
};

// `Method` looks at methods only and `Variable` at fields only. `Property` tries the fields first
// and falls back to the methods, so a field hides a method of the same name.
Member memberOf(const ClassInfo *kind, const MemberCall &call) {
    if (!kind || call.memberName.empty())
        return {};
    const Helpers::MemberName name{call.memberName, call.isStatic, call.shortTexts};
    const Field *field = call.memberType == MemberType::Method ? nullptr : Helpers::FindField(*kind, name);
    if (field || call.memberType == MemberType::Variable)
        return {.field = field};
    return {.method = Helpers::FindMethod(*kind, name)};
}

std::string notFound(const MemberCall &call) {
    return std::string(call.memberType == MemberType::Method ? "Couldn't find method " : "Couldn't find member ") +
           std::string(call.memberName) + " on " + std::string(call.className);
}

// Empty when the texts fit.
std::string misfit(const Method &method, std::span<const Value> arguments) {
    // Texts beyond the method's parameters are left out of the test: with one parameter and three
    // texts, only the first has to fit.
    if (method.accepts(arguments.first(std::min(method.parameters, arguments.size())), sceneContext()))
        return {};
    return method.description + " doesn't take these parameters";
}

} // namespace

std::optional<Value> MemberCall::evaluate(const Ref<Component> &owner) const {
    Member member = memberOf(ClassInfo::find(className), *this);
    // The owner's actual class is tried when the named class is unknown or lacks the member.
    if (!member && owner)
        member = memberOf(&owner->classInfo(), *this);
    // A member that was found but has no owner to work on ends here too, with the same message,
    // unless it is static.
    if (!member || (!isStatic && !owner)) {
        log::error(notFound(*this));
        return {};
    }
    // Declared outside the guarded call, so it stays empty when that call fails.
    std::optional<Value> result;
    guarded([&] {
        const std::vector<Value> arguments(parameters.begin(), parameters.end());
        // Stands in for the owner when a static field is read.
        const Registered none;
        result = member.field ? member.field->get(owner ? *owner : none) : member.method->call(owner.get(), arguments);
    });
    return result;
}

// Tests the class, the member, its type and then the arguments, and stops at the first problem.
// With no owner at hand, it can't fall back to another class as `evaluate` does.
std::string MemberCall::mistake(std::string_view type) const {
    const ClassInfo *kind = ClassInfo::find(className);
    if (!kind)
        return "there is no class " + std::string(className);
    const Member member = memberOf(kind, *this);
    if (!member)
        return notFound(*this);
    // Descriptions begin with the type that the member gives. An empty `type` is a prefix of each
    // text, so it accepts whatever comes.
    if (!member.description().starts_with(type))
        return member.description() + " gives no " + std::string(type);
    return member.method ? misfit(*member.method, std::vector<Value>(parameters.begin(), parameters.end())) : "";
}

void MemberCall::check(std::string_view field, const TutorialStep::Complain &complain, std::string_view type) const {
    if (const std::string problem = mistake(type); !problem.empty())
        complain(field, problem);
}

std::vector<Ref<Component>> activeComponents(std::string_view className) {
    const ClassInfo *kind = ClassInfo::find(className);
    std::vector<Ref<Component>> found = Scene::all<Component>();
    // An unknown class removes every component, so the list comes back empty.
    std::erase_if(found, [&](const Ref<Component> &each) { return !kind || !each->classInfo().is(*kind); });
    return found;
}

Ref<Component> findComponent(std::string_view className, std::string_view sceneObjectName) {
    if (sceneObjectName.empty()) {
        const auto all = activeComponents(className);
        return all.empty() ? nullptr : all.front();
    }
    // With a name, only that object is searched. If it has no such component the result is null,
    // even when another object has one.
    const ClassInfo *kind = ClassInfo::find(className);
    if (const Ref<SceneObject> object = Scene::find(sceneObjectName); object && kind)
        for (const Ref<Component> &component : object->components<Component>())
            if (component->classInfo().is(*kind))
                return component;
    return nullptr;
}
