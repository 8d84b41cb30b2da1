/*
 * Keeps one process-wide table of class descriptions and answers questions about a class by its
 * name, its type or a living object. An entry is made when its type is first asked for; enter then
 * gives it the registered name, the base and the function that describes its members. That
 * function waits until members are needed, and while it runs, `describing` tells own() whose lists
 * to fill. Lookups of a member walk from the class up through its bases, whereas allFields and
 * copyFields begin at the root.
 */
#include "engine/object/ClassInfo.h"

#include "engine/object/Ref.h"
#include "engine/value/ValueList.h"
#include "engine/value/ValueMap.h"

#include <cstdlib>
#include <cxxabi.h>
#include <stdexcept>

namespace engine {

namespace {

// Filled while the process initialises its statics, and never freed.
struct Classes {
    // The keys are views into each ClassInfo's own _name, so a name must not change once it is in
    // here.
    std::unordered_map<std::string_view, const ClassInfo *> byName;
    std::unordered_map<std::type_index, ClassInfo *> byType;
};

// Made by the first call, so static initialisers in other source files find the table whatever
// order they run in.
Classes &classes() {
    static auto *all = new Classes;
    return *all;
}

// Turns "engine::Outer::Inner" into "Outer.Inner".
std::string readableName(std::string text) {
    constexpr std::string_view own = "engine::";
    if (text.starts_with(own))
        text.erase(0, own.size());
    for (std::size_t at; (at = text.find("::")) != std::string::npos;)
        text.replace(at, 2, 1, '.');
    return text;
}

std::string demangled(const std::type_info &type) {
    int status = 0;
    const std::unique_ptr<char, decltype(&std::free)> text(abi::__cxa_demangle(type.name(), nullptr, nullptr, &status),
                                                           &std::free);
    return readableName(text ? text.get() : type.name());
}

// The class whose describing function is running; null when none is.
ClassInfo *describing = nullptr;

} // namespace

Registered::~Registered() = default;

Field::Field(const char *type, const char *name, bool isStatic)
    : name(name), description(std::string(type) + " " + name), isStatic(isStatic) {}

Field::~Field() = default;

// Goes by the kind of value that get returns: a null object or an empty text, list or map is
// missing, but a number 0 or a false flag is not.
bool Field::isMissing(const Registered &object) const {
    if (!_isRequired)
        return false;
    const Value value = get(object);
    switch (value.kind()) {
    case Value::Kind::Object:
        return !value.object();
    case Value::Kind::Text:
        return value.text().empty();
    case Value::Kind::List:
        return value.list().empty();
    case Value::Kind::Map:
        return value.map().empty();
    default:
        return value.isNone();
    }
}

static std::string describe(const char *result, const char *name, std::initializer_list<const char *> parameterTypes) {
    std::string parameters;
    for (const char *type : parameterTypes)
        parameters.append(parameters.empty() ? "" : ", ").append(type);
    return std::string(result) + " " + name + "(" + parameters + ")";
}

Method::Method(const char *result, const char *name, std::initializer_list<const char *> parameterTypes, bool isStatic)
    : name(name),
      description(describe(result, name, parameterTypes)),
      parameters(parameterTypes.size()),
      isStatic(isStatic) {}

Method::~Method() = default;

// When of() calls this, the map already holds the new class's slot, so the first class gets number
// 1 and later ones count up.
ClassInfo::ClassInfo(const std::type_info &type) : _name(demangled(type)), _number(classes().byType.size()) {}

const ClassInfo &ClassInfo::of(const std::type_info &type, Make make) noexcept {
    ClassInfo *&info = classes().byType[type];
    if (!info)
        info = new ClassInfo(type);
    // A null `make` leaves a known one in place, so of<T>() and mentioned<T>() may come in either
    // order.
    if (make)
        info->_make = make;
    return *info;
}

void ClassInfo::enter(const char *name, const ClassInfo &base, Callbacks callbacks, void (*describe)()) {
    _name = readableName(name);
    _base = &base;
    _callbacks = callbacks;
    _describe = describe;
    // The first class to enter a name keeps it; emplace doesn't replace an entry.
    classes().byName.emplace(_name, this);
}

const ClassInfo *ClassInfo::find(std::string_view name) {
    const auto found = classes().byName.find(name);
    return found == classes().byName.end() ? nullptr : found->second;
}

const ClassInfo &ClassInfo::of(const Registered &object) {
    const auto found = classes().byType.find(typeid(object));
    if (found == classes().byType.end())
        throw std::logic_error("the class " + demangled(typeid(object)) +
                               " was never registered nor made by the engine");
    return *found->second;
}

std::vector<const ClassInfo *> ClassInfo::all() {
    std::vector<const ClassInfo *> list;
    for (const auto &[name, info] : classes().byName)
        list.push_back(info);
    std::sort(list.begin(), list.end(), [](const auto *a, const auto *b) { return a->_name < b->_name; });
    return list;
}

std::string_view ClassInfo::shortName() const {
    return std::string_view(_name).substr(_name.rfind('.') + 1); // npos + 1 is 0
}

bool ClassInfo::is(const ClassInfo &other) const {
    for (const ClassInfo *info = this; info; info = info->_base)
        if (info == &other)
            return true;
    return false;
}

// The lists must exist before the function runs, because own() writes into them through
// described(). Describing one class may ask for the members of another, so the outer class is put
// back afterwards. A class that was never entered has no function and gets empty lists.
const ClassInfo::Members &ClassInfo::members() const {
    if (!_members) {
        _members = std::make_unique<Members>();
        if (_describe) {
            ClassInfo *const outer = std::exchange(describing, const_cast<ClassInfo *>(this));
            _describe();
            describing = outer;
        }
    }
    return *_members;
}

ClassInfo::Members &ClassInfo::described() {
    return *describing->_members;
}

Field &ClassInfo::own(Field *field) {
    return *described().fields.emplace_back(field);
}

void ClassInfo::own(Method *method) {
    described().methods.emplace_back(method);
}

std::shared_ptr<Registered> ClassInfo::make(std::size_t constructor, std::span<const Value> arguments) const {
    const auto &constructors = members().constructors;
    return constructor < constructors.size() ? constructors[constructor](arguments) : nullptr;
}

// An own static field doesn't hide an inherited one of the same name: the search passes over it
// and goes on.
const Field *ClassInfo::field(std::string_view name) const {
    for (const ClassInfo *info = this; info; info = info->_base)
        for (const auto &field : info->members().fields)
            if (field->name == name && !field->isStatic)
                return field.get();
    return nullptr;
}

const Method *ClassInfo::method(std::string_view name) const {
    for (const ClassInfo *info = this; info; info = info->_base)
        for (const auto &method : info->members().methods)
            if (method->name == name)
                return method.get();
    return nullptr;
}

const ClassInfo *ClassInfo::state(std::string_view shortName) const {
    for (const ClassInfo *info = this; info; info = info->_base)
        for (const auto &[name, state] : info->members().states)
            if (name == shortName)
                return state;
    return nullptr;
}

std::span<const std::unique_ptr<Field>> ClassInfo::fields() const {
    return members().fields;
}

std::span<const std::unique_ptr<Method>> ClassInfo::methods() const {
    return members().methods;
}

std::vector<const Field *> ClassInfo::allFields() const {
    std::vector<const Field *> all = _base ? _base->allFields() : std::vector<const Field *>();
    for (const auto &field : members().fields)
        if (!field->isStatic)
            all.push_back(field.get());
    return all;
}

// Unlike allFields, this hands static fields to copy as well.
void ClassInfo::copyFields(const Registered &from, Registered &to, const Copying &copying) const {
    if (_base)
        _base->copyFields(from, to, copying);
    for (const auto &field : members().fields)
        field->copy(from, to, copying);
}

} // namespace engine
