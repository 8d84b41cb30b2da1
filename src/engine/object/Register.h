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

// Resolves "#name" in the running scene: for calls by name, which come from no template.
FieldContext &sceneContext();

namespace registration {

template <class Class, class T> class MemberField final : public Field {
public:
    MemberField(const char *name, T Class::*member)
        : Field(name, std::string(FieldType<T>::name) + " " + name), _member(member) {}
    bool set(Registered &object, const Value &value, FieldContext &context) const override {
        return FieldType<T>::read(value, context, static_cast<Class &>(object).*_member);
    }
    Value get(const Registered &object) const override {
        return FieldType<T>::write(static_cast<const Class &>(object).*_member);
    }
    void copy(const Registered &from, Registered &to, const Copying &copying) const override {
        FieldType<T>::copy(static_cast<const Class &>(from).*_member, static_cast<Class &>(to).*_member, copying);
    }
    std::string form() const override { return fieldForm<T>(); }

private:
    T Class::*_member;
};

template <class Class, class Get, class Set> class Property final : public Field {
    using T = std::decay_t<std::invoke_result_t<Get, const Class &>>;

public:
    Property(const char *name, Get get, Set set)
        : Field(name, std::string(FieldType<T>::name) + " " + name), _get(get), _set(set) {}
    bool set(Registered &object, const Value &value, FieldContext &context) const override {
        T read{};
        if (!FieldType<T>::read(value, context, read))
            return false;
        std::invoke(_set, static_cast<Class &>(object), std::move(read));
        return true;
    }
    Value get(const Registered &object) const override {
        return FieldType<T>::write(std::invoke(_get, static_cast<const Class &>(object)));
    }
    void copy(const Registered &from, Registered &to, const Copying &copying) const override {
        T moved{};
        FieldType<T>::copy(std::invoke(_get, static_cast<const Class &>(from)), moved, copying);
        std::invoke(_set, static_cast<Class &>(to), std::move(moved));
    }
    std::string form() const override { return fieldForm<T>(); }

private:
    Get _get;
    Set _set;
};

template <class Get, class Set> class StaticProperty final : public Field {
    using T = std::decay_t<std::invoke_result_t<Get>>;

public:
    StaticProperty(const char *name, Get get, Set set)
        : Field(name, std::string(FieldType<T>::name) + " " + name, true), _get(get), _set(set) {}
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

template <class T> constexpr const char *typeName() {
    if constexpr (std::is_void_v<T>)
        return "Void";
    else if constexpr (requires { FieldType<std::decay_t<T>>::name; })
        return FieldType<std::decay_t<T>>::name;
    else
        return "Object";
}

template <class... Arguments> std::string describe(const char *result, const char *name) {
    std::string parameters;
    ((parameters += (parameters.empty() ? "" : ", "), parameters += typeName<Arguments>()), ...);
    return std::string(result) + " " + name + "(" + parameters + ")";
}

template <class T> T argument(std::span<const Value> arguments, std::size_t index) {
    T converted{};
    if (index >= arguments.size() || !FieldType<T>::read(arguments[index], sceneContext(), converted))
        throw convert::Failure("argument " + std::to_string(index + 1) + " is missing or of the wrong type");
    return converted;
}

template <class T> bool fits(const Value &value, FieldContext &context) {
    T converted{};
    return FieldType<T>::read(value, context, converted);
}

// Calls with the arguments converted to the types that the function takes.
template <class... Arguments, class Function> decltype(auto) apply(Function &&function, std::span<const Value> values) {
    return [&]<std::size_t... index>(std::index_sequence<index...>)->decltype(auto) {
        return function(argument<std::decay_t<Arguments>>(values, index)...);
    }
    (std::index_sequence_for<Arguments...>());
}

template <class Function, class Result, class... Arguments> class FunctionMethod final : public Method {
public:
    FunctionMethod(const char *name, Function function, bool isStatic)
        : Method(name, describe<Arguments...>(typeName<Result>(), name), sizeof...(Arguments), isStatic),
          _function(function) {}
    Value call(Registered *object, std::span<const Value> values) const override {
        const auto run = [&](auto &&...arguments) -> Result {
            return _function(object, std::forward<decltype(arguments)>(arguments)...);
        };
        if constexpr (requires(Result result) { FieldType<std::decay_t<Result>>::write(result); }) {
            return FieldType<std::decay_t<Result>>::write(apply<Arguments...>(run, values));
        } else {
            apply<Arguments...>(run, values);
            return {};
        }
    }
    bool accepts(std::span<const Value> values, [[maybe_unused]] FieldContext &context) const override {
        [[maybe_unused]] std::size_t index = 0;
        return values.size() == parameters && (fits<std::decay_t<Arguments>>(values[index++], context) && ...);
    }

private:
    Function _function;
};

template <class Result, class... Arguments, class Function>
std::unique_ptr<Method> makeMethod(const char *name, Function function, bool isStatic = false) {
    return std::make_unique<FunctionMethod<Function, Result, Arguments...>>(name, function, isStatic);
}

template <class Class> Class &receiver(Registered *object) {
    if (!object)
        throw convert::Failure("a method was called without its object");
    return static_cast<Class &>(*object);
}

} // namespace registration

template <class Class, class T> Field &Registered::field(const char *name, T Class::*member) {
    return *ClassInfo::described().fields.emplace_back(
        std::make_unique<registration::MemberField<Class, T>>(name, member));
}

template <class Class, class T, class Set>
Field &Registered::property(const char *name, T (Class::*get)() const, void (Class::*set)(Set)) {
    return *ClassInfo::described().fields.emplace_back(
        std::make_unique<registration::Property<Class, decltype(get), decltype(set)>>(name, get, set));
}

template <class T, class Set> void Registered::property(const char *name, T (*get)(), void (*set)(Set)) {
    ClassInfo::described().fields.push_back(
        std::make_unique<registration::StaticProperty<decltype(get), decltype(set)>>(name, get, set));
}

template <class Class, class Result, class... Arguments>
void Registered::method(const char *name, Result (Class::*function)(Arguments...)) {
    ClassInfo::described().methods.push_back(registration::makeMethod<Result, Arguments...>(
        name, [function](Registered *object, auto &&...arguments) -> Result {
            return (registration::receiver<Class>(object).*function)(std::forward<decltype(arguments)>(arguments)...);
        }));
}

template <class Class, class Result, class... Arguments>
void Registered::method(const char *name, Result (Class::*function)(Arguments...) const) {
    ClassInfo::described().methods.push_back(registration::makeMethod<Result, Arguments...>(
        name, [function](Registered *object, auto &&...arguments) -> Result {
            return (registration::receiver<Class>(object).*function)(std::forward<decltype(arguments)>(arguments)...);
        }));
}

template <class Result, class... Arguments>
void Registered::method(const char *name, Result (*function)(Arguments...)) {
    ClassInfo::described().methods.push_back(registration::makeMethod<Result, Arguments...>(
        name,
        [function](Registered *, auto &&...arguments) -> Result {
            return function(std::forward<decltype(arguments)>(arguments)...);
        },
        true));
}

template <class State> void Registered::state(const char *name) {
    ClassInfo::described().states.emplace_back(name, &ClassInfo::of<State>());
}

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
    explicit Registration(const char *name) {
        ClassInfo::Callbacks callbacks;
        if constexpr (requires(Class & object) {
                          object.update();
                          object.lateUpdate();
                          object.fixedStep();
                      })
            callbacks = {overrides(&Class::update), overrides(&Class::lateUpdate), overrides(&Class::fixedStep)};
        const_cast<ClassInfo &>(ClassInfo::of<Class>()).enter(name, ClassInfo::of<Base>(), callbacks, describe());
    }

private:
    // A callback that nobody overrode is still Component's own.
    template <class Declaring> static constexpr bool overrides(void (Declaring::*)()) {
        return !std::is_same_v<Declaring, Component>;
    }
    static auto describe() { return &Class::registerMembers; }
};

template <class T> bool FieldType<Ref<T>>::read(const Value &value, FieldContext &context, Ref<T> &out) {
    const std::optional<Ref<Object>> named = readReference(value, context, ClassInfo::of<T>());
    if (!named)
        return false;
    Ref<T> found = named->template as<T>();
    if constexpr (!std::is_same_v<T, SceneObject>)
        if (const Ref<SceneObject> object = named->template as<SceneObject>(); object && !found)
            found = object->template component<T>();
    if (*named && !found)
        return context.refuse("it has no " + ClassInfo::of<T>().name());
    out = found;
    return true;
}

} // namespace engine
