/*
 * Turns the members that a class lists in its REGISTER block into objects that set, get, copy and
 * call them by name, with loose values in place of C++ types. The macro makes a static
 * Registration, which enters the class with a pointer to its registerMembers; the templates at the
 * end serve that body and hand what they make to ClassInfo. Fields and arguments are both
 * converted by the FieldType of their type. Member pointers are kept as pointers into Registered,
 * so an object passed in must be of the class that registered them.
 */
#pragma once

#include "engine/object/FieldType.h"
#include "engine/object/SceneObject.h"

#include <tuple>

// Sources that hold a REGISTER block include this header; see Registered.h.
#define REGISTER(Class, Base)                                                                                          \
    static const ::engine::Registration<Class, Base> ENGINE_REGISTRATION(__LINE__)(#Class);                            \
    void Class::registerMembers()
#define ENGINE_REGISTRATION(line) ENGINE_REGISTRATION_NAME(line)
#define ENGINE_REGISTRATION_NAME(line) registration##line

namespace engine {

class Button;
class Image;
class Text;

// Resolves "#name" in the running scene: for calls by name, which come from no template.
FieldContext &sceneContext();

namespace registration {

// A class's member, and its function, can be kept as one of Registered, as long as it is only used with an object that
// has it. So there is one of these classes for each type and not for each class, which halves the work of compiling a
// REGISTER block.
template <class T> class MemberField final : public Field {
public:
    MemberField(const char *name, T Registered::*member) : Field(FieldType<T>::name, name), _member(member) {}
    // Reads straight into the member. Whether a refused value leaves it as it was depends on
    // FieldType<T>::read: a list is built aside and replaces the member only when each item fits.
    bool set(Registered &object, const Value &value, FieldContext &context) const override {
        return FieldType<T>::read(value, context, object.*_member);
    }
    Value get(const Registered &object) const override { return FieldType<T>::write(object.*_member); }
    void copy(const Registered &from, Registered &to, const Copying &copying) const override {
        FieldType<T>::copy(from.*_member, to.*_member, copying);
    }
    std::string form() const override { return fieldForm<T>(); }

private:
    T Registered::*_member;
};

// A field behind a getter and a setter. T is the getter's result without const and reference, so a
// getter that returns const std::string & is read into a std::string. The value is read into a
// local first, so the setter runs only with one that fits.
template <class Result, class Set> class Property final : public Field {
    using T = std::decay_t<Result>;

public:
    using Getter = Result (Registered::*)() const;
    using Setter = void (Registered::*)(Set);

    Property(const char *name, Getter get, Setter set) : Field(FieldType<T>::name, name), _get(get), _set(set) {}
    bool set(Registered &object, const Value &value, FieldContext &context) const override {
        T read{};
        if (!FieldType<T>::read(value, context, read))
            return false;
        (object.*_set)(std::move(read));
        return true;
    }
    Value get(const Registered &object) const override { return FieldType<T>::write((object.*_get)()); }
    // Goes through the setter, so its side effects happen on the copy too. References are
    // redirected into the copied tree before the setter sees them.
    void copy(const Registered &from, Registered &to, const Copying &copying) const override {
        T moved{};
        FieldType<T>::copy((from.*_get)(), moved, copying);
        (to.*_set)(std::move(moved));
    }
    std::string form() const override { return fieldForm<T>(); }

private:
    Getter _get;
    Setter _set;
};

// A property of the class as a whole: the object passed in is ignored. Copying does nothing, since
// both objects share the one value.
template <class Get, class Set> class StaticProperty final : public Field {
    using T = std::decay_t<std::invoke_result_t<Get>>;

public:
    StaticProperty(const char *name, Get get, Set set) : Field(FieldType<T>::name, name, true), _get(get), _set(set) {}
    bool set(Registered &, const Value &value, FieldContext &context) const override {
        T read{};
        if (!FieldType<T>::read(value, context, read))
            return false;
        _set(std::move(read));
        return true;
    }
    Value get(const Registered &) const override { return FieldType<T>::write(_get()); }
    void copy(const Registered &, Registered &, const Copying &) const override {}
    std::string form() const override { return fieldForm<T>(); }

private:
    Get _get;
    Set _set;
};

// A type without a FieldType reads as "Object", so a method that returns one can still be
// registered. Const and references are stripped: const std::string & gives "System.String".
template <class T> constexpr const char *typeName() {
    if constexpr (std::is_void_v<T>)
        return "Void";
    else if constexpr (requires { FieldType<std::decay_t<T>>::name; })
        return FieldType<std::decay_t<T>>::name;
    else
        return "Object";
}

// Each throws convert::Failure.
[[noreturn]] void refuseArgument(std::size_t index);
Registered &receiver(Registered *object);

// A missing argument and an unreadable one end alike in refuseArgument, which throws, so a default
// value is never passed on in their place.
template <class T> T argument(std::span<const Value> arguments, std::size_t index) {
    T converted{};
    if (index >= arguments.size() || !FieldType<T>::read(arguments[index], sceneContext(), converted))
        refuseArgument(index);
    return converted;
}

// Tries a conversion and drops its result. Unlike argument, it answers false for a misfit and
// looks references up in the caller's context.
template <class T> bool fits(const Value &value, FieldContext &context) {
    T converted{};
    return FieldType<T>::read(value, context, converted);
}

// Calls with the arguments converted to the types that the function takes.
template <class... Arguments, class Function> decltype(auto) apply(Function &&function, std::span<const Value> values) {
    // The sequence pairs each type with its place: for int and const std::string & this calls
    // function(argument<int>(values, 0), argument<std::string>(values, 1)). C++ leaves the order
    // of these conversions open, so with several bad arguments any of them may be the one
    // reported. Values beyond the last parameter are ignored.
    return [&]<std::size_t... index>(std::index_sequence<index...>)->decltype(auto) {
        return function(argument<std::decay_t<Arguments>>(values, index)...);
    }
    (std::index_sequence_for<Arguments...>());
}

// `Function` is a pointer to a member function of Registered, or to a static function.
template <class Function, class Result, class... Arguments> class FunctionMethod final : public Method {
    static constexpr bool isStatic = !std::is_member_function_pointer_v<Function>;

public:
    FunctionMethod(const char *name, Function function)
        : Method(typeName<Result>(), name, {typeName<Arguments>()...}, isStatic), _function(function) {}
    Value call(Registered *object, std::span<const Value> values) const override {
        // The receiver is checked in here, after the arguments are converted: when both are wrong,
        // the argument is reported.
        const auto run = [&](auto &&...arguments) -> Result {
            if constexpr (isStatic)
                return _function(std::forward<decltype(arguments)>(arguments)...);
            else
                return (receiver(object).*_function)(std::forward<decltype(arguments)>(arguments)...);
        };
        // A result that FieldType can write is returned as a value. For void, or a type it can't
        // write, the call still runs and an empty Value comes back.
        if constexpr (requires { FieldType<std::decay_t<Result>>::write(std::declval<Result>()); }) {
            return FieldType<std::decay_t<Result>>::write(apply<Arguments...>(run, values));
        } else {
            apply<Arguments...>(run, values);
            return {};
        }
    }
    // The sizes are compared first, so the index can't run past the values. The fold goes from
    // left to right and stops at the first misfit, which keeps index++ in step with the
    // parameters. Unlike call, this refuses surplus values.
    bool accepts(std::span<const Value> values, [[maybe_unused]] FieldContext &context) const override {
        [[maybe_unused]] std::size_t index = 0;
        return values.size() == parameters && (fits<std::decay_t<Arguments>>(values[index++], context) && ...);
    }

private:
    Function _function;
};

// Nearly every class has some of these; they are compiled once, in Register.cpp.
extern template class MemberField<bool>;
extern template class MemberField<int>;
extern template class MemberField<float>;
extern template class MemberField<std::string>;
extern template class MemberField<Ref<SceneObject>>;
extern template class MemberField<Ref<Text>>;
extern template class MemberField<Ref<Image>>;
extern template class MemberField<Ref<Button>>;
extern template class FunctionMethod<void (Registered::*)(), void>;

} // namespace registration

// The cast from a member of Class to one of Registered must be explicit, and it fails to compile
// when Class doesn't derive from Registered.
template <class Class, class T> Field &Registered::field(const char *name, T Class::*member) {
    return ClassInfo::own(new registration::MemberField<T>(name, static_cast<T Registered::*>(member)));
}

// Set is deduced apart from T, so the getter may return const std::string & while the setter takes
// a std::string.
template <class Class, class T, class Set>
Field &Registered::property(const char *name, T (Class::*get)() const, void (Class::*set)(Set)) {
    using Property = registration::Property<T, Set>;
    return ClassInfo::own(
        new Property(name, static_cast<typename Property::Getter>(get), static_cast<typename Property::Setter>(set)));
}

template <class T, class Set> void Registered::property(const char *name, T (*get)(), void (*set)(Set)) {
    ClassInfo::own(new registration::StaticProperty<decltype(get), decltype(set)>(name, get, set));
}

template <class Class, class Result, class... Arguments>
void Registered::method(const char *name, Result (Class::*function)(Arguments...)) {
    using Function = Result (Registered::*)(Arguments...);
    ClassInfo::own(
        new registration::FunctionMethod<Function, Result, Arguments...>(name, static_cast<Function>(function)));
}

// Const is part of a member pointer's type, so const methods need this overload.
template <class Class, class Result, class... Arguments>
void Registered::method(const char *name, Result (Class::*function)(Arguments...) const) {
    using Function = Result (Registered::*)(Arguments...) const;
    ClassInfo::own(
        new registration::FunctionMethod<Function, Result, Arguments...>(name, static_cast<Function>(function)));
}

// A plain function pointer makes isStatic true, so the call needs no object.
template <class Result, class... Arguments>
void Registered::method(const char *name, Result (*function)(Arguments...)) {
    ClassInfo::own(new registration::FunctionMethod<decltype(function), Result, Arguments...>(name, function));
}

template <class State> void Registered::state(const char *name) {
    ClassInfo::described().states.emplace_back(name, &ClassInfo::of<State>());
}

// Argument types can't be deduced from a constructor, so the block has to name them, as in
// constructor<Class, int, float>(). The stored function throws convert::Failure when a value is
// missing or doesn't fit.
template <class Class, class... Arguments> void Registered::constructor() {
    ClassInfo::described().constructors.push_back([](std::span<const Value> values) -> std::shared_ptr<Registered> {
        return registration::apply<Arguments...>(
            [](auto &&...arguments) {
                return std::make_shared<Class>(std::forward<decltype(arguments)>(arguments)...);
            },
            values);
    });
}

// Enters a class into the register while the process starts.
template <class Class, class Base> class Registration {
public:
    // Runs during static initialisation. C++ fixes no order for that between sources, so a class
    // may be entered before its base.
    explicit Registration(const char *name) {
        ClassInfo::Callbacks callbacks;
        // Classes without all three callbacks skip this and pass the default Callbacks.
        if constexpr (requires(Class & object) {
                          object.update();
                          object.lateUpdate();
                          object.fixedStep();
                      })
            callbacks = {overrides(&Class::update), overrides(&Class::lateUpdate), overrides(&Class::fixedStep)};
        const_cast<ClassInfo &>(ClassInfo::of<Class>())
            .enter(name, ClassInfo::mentioned<Base>(), callbacks, describe());
    }

private:
    // A callback that nobody overrode is still Component's own.
    template <class Declaring> static constexpr bool overrides(void (Declaring::*)()) {
        // &Class::update has the type of the class that declares it. When a class between
        // Component and Class overrides it, Declaring is that class, so inherited overrides count
        // as well.
        return !std::is_same_v<Declaring, Component>;
    }
    static auto describe() { return &Class::registerMembers; }
};

// readReference is no template: it learns the class from the ClassInfo and the cast. The cast
// yields a T * as void *, which is what makes the static_cast back to T valid.
template <class T> bool FieldType<Ref<T>>::read(const Value &value, FieldContext &context, Ref<T> &out) {
    ComponentCast *onObjects = nullptr;
    if constexpr (std::is_base_of_v<Component, T>)
        onObjects = &componentCast<T>;
    const std::optional<Referred> found = readReference(
        value, context, ClassInfo::mentioned<T>(), [](Object &object) -> void * { return dynamic_cast<T *>(&object); },
        onObjects);
    // An empty value is found as a null object and clears the reference; when nothing is found,
    // `out` keeps what it had. The handle is passed along because T may be an interface without
    // one of its own.
    if (found)
        out = Ref<T>(static_cast<T *>(found->object), found->handle);
    return found.has_value();
}

} // namespace engine
