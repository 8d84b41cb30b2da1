#pragma once

#include "engine/object/Registered.h"
#include "engine/value/Value.h"

#include <initializer_list>
#include <memory>
#include <span>
#include <string>
#include <string_view>
#include <typeindex>
#include <vector>

namespace engine {

class Copying;
class FieldContext;

// One authored field of a class. A static one belongs to the class itself and ignores the object.
class Field {
public:
    Field(const char *type, const char *name, bool isStatic = false);
    virtual ~Field();

    // Writes a text or a loose value into the field; says false and changes nothing when the value doesn't fit.
    virtual bool set(Registered &object, const Value &value, FieldContext &context) const = 0;
    virtual Value get(const Registered &object) const = 0;
    virtual void copy(const Registered &from, Registered &to, const Copying &copying) const = 0;
    // What an author may write for it, such as "true or false".
    virtual std::string form() const = 0;

    // For a reference, list or text without which the class can't work: a template that leaves it empty is wrong.
    void required() { _isRequired = true; }
    bool isRequired() const { return _isRequired; }
    // Required, and empty in this object.
    bool isMissing(const Registered &object) const;

    const std::string name;
    const std::string description; // such as "Int32 _count"
    const bool isStatic;

private:
    bool _isRequired = false;
};

// One method that may be called by name.
class Method {
public:
    Method(const char *result, const char *name, std::initializer_list<const char *> parameterTypes, bool isStatic);
    virtual ~Method();

    // Converts the arguments to the parameters' types; surplus ones are ignored. Throws convert::Failure where one is
    // missing or unreadable. A static method ignores the object.
    virtual Value call(Registered *object, std::span<const Value> arguments) const = 0;
    // Whether these are as many arguments as it has parameters, and each of them fits.
    virtual bool accepts(std::span<const Value> arguments, FieldContext &context) const = 0;

    const std::string name;
    const std::string description; // such as "Void tapPlay(System.String)"
    const std::size_t parameters;
    const bool isStatic;
};

// What is known of a class at run time. There is one for each class, registered or not.
class ClassInfo {
public:
    // Which of the frame's callbacks the class has.
    struct Callbacks {
        bool update = false;
        bool lateUpdate = false;
        bool fixedStep = false;
    };
    using Make = Registered *(*)();
    using Constructor = std::function<std::shared_ptr<Registered>(std::span<const Value>)>;

    template <class T> static const ClassInfo &of();
    // The same for a class whose objects are made elsewhere: its constructor needn't be compiled once more.
    template <class T> static const ClassInfo &mentioned();
    // By the name in the code; nested classes as "Outer.Inner". None when no such class is registered.
    static const ClassInfo *find(std::string_view name);
    // The class of a living object.
    static const ClassInfo &of(const Registered &object);
    // All registered classes, by name.
    static std::vector<const ClassInfo *> all();

    const std::string &name() const { return _name; }
    std::string_view shortName() const; // "Inner" of "Outer.Inner"
    const ClassInfo *base() const { return _base; }
    bool is(const ClassInfo &other) const;
    const Callbacks &callbacks() const { return _callbacks; }
    // A small number of its own, for tables by class.
    std::size_t number() const { return _number; }

    // False for an abstract class, and for one that can't be made without arguments.
    bool canBeMade() const { return _make; }
    // A new object of this class; null when it can't be made.
    Registered *make() const { return _make ? _make() : nullptr; }
    std::shared_ptr<Registered> make(std::size_t constructor, std::span<const Value> arguments) const;

    // The newest class first, then its bases: an own member hides an inherited one. Static fields are left out.
    const Field *field(std::string_view name) const;
    const Method *method(std::string_view name) const;
    const ClassInfo *state(std::string_view shortName) const;

    // Own members, in the order of registration.
    std::span<const std::unique_ptr<Field>> fields() const;
    std::span<const std::unique_ptr<Method>> methods() const;
    // Own and inherited authored fields, the inherited ones first.
    std::vector<const Field *> allFields() const;

    // Copies all authored fields, inherited ones first.
    void copyFields(const Registered &from, Registered &to, const Copying &copying) const;

private:
    friend class Registered;
    template <class, class> friend class Registration;

    struct Members {
        std::vector<std::unique_ptr<Field>> fields;
        std::vector<std::unique_ptr<Method>> methods;
        std::vector<std::pair<std::string, const ClassInfo *>> states;
        std::vector<Constructor> constructors;
    };

    explicit ClassInfo(const std::type_info &type);
    // The one of that class. Whoever can make its objects tells how.
    static const ClassInfo &of(const std::type_info &type, Make make) noexcept;

    void enter(const char *name, const ClassInfo &base, Callbacks callbacks, void (*describe)());
    // Asked for on first use, so that a start-up pays only for the classes that it needs.
    const Members &members() const;
    // For the class whose REGISTER block runs.
    static Members &described();
    static Field &own(Field *field);
    static void own(Method *method);

    std::string _name;
    std::size_t _number;
    const ClassInfo *_base = nullptr;
    Make _make = nullptr;
    Callbacks _callbacks;
    void (*_describe)() = nullptr;
    mutable std::unique_ptr<Members> _members;
};

template <class T> const ClassInfo &ClassInfo::of() {
    static const ClassInfo &info = of(typeid(T), []() -> Make {
        if constexpr (std::is_default_constructible_v<T> && !std::is_abstract_v<T>)
            return []() -> Registered * { return new T; };
        else
            return nullptr;
    }());
    return info;
}

template <class T> const ClassInfo &ClassInfo::mentioned() {
    static const ClassInfo &info = of(typeid(T), nullptr);
    return info;
}

} // namespace engine
