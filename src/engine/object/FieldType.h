#pragma once

#include "engine/draw/Colour.h"
#include "engine/object/BoundEvent.h"
#include "engine/object/ClassInfo.h"
#include "engine/object/Transform.h"
#include "engine/value/Convert.h"
#include "engine/value/Enum.h"
#include "engine/value/ValueList.h"
#include "engine/value/ValueMap.h"

#include <algorithm>
#include <glm/vec2.hpp>
#include <glm/vec3.hpp>
#include <glm/vec4.hpp>
#include <limits>
#include <map>

namespace engine {

class Component;
class ComponentCast;
class SceneObject;

// Finds what the texts of authored fields refer to.
class FieldContext {
public:
    virtual ~FieldContext() = default;
    // "#name": an object of the same template. None when there is no such object.
    virtual Ref<SceneObject> object(std::string_view name) = 0;
    // The asset at a path, of the class given. None when there is none.
    virtual Ref<Object> asset(const ClassInfo &kind, std::string_view path) = 0;

    // Templates are read strictly. Tables and servers may also say "1" for a flag, or a number that is out of range.
    virtual bool isStrict() const { return false; }
    // Tells the author why a value doesn't fit: `return context.refuse("it is no currency");`. Always false.
    virtual bool refuse(const std::string &) { return false; }
};

// Finds the copy of each object while a tree is being copied.
class Copying {
public:
    // The object's copy, or the object itself when it lies outside the tree.
    template <class T> Ref<T> moved(const Ref<T> &ref) const {
        T *object = ref.get();
        Object *copy = object ? copyOf(*object) : nullptr;
        return copy ? Ref<T>(static_cast<T *>(copy)) : ref;
    }

private:
    friend class SceneObject;
    static Object *copyOf(const Object &object);
};

// How fields of one type are read from texts and loose values, written back and copied. A type is supported when it
// has a specialisation here or beside its own definition.
template <class T> struct FieldType;

// What an author may write for a type: what its `form` says, or else its name.
template <class T> std::string fieldForm() {
    if constexpr (requires { FieldType<T>::form(); })
        return FieldType<T>::form();
    else
        return FieldType<T>::name;
}

// Parts of a text between separators, without the white space around them.
std::vector<std::string_view> splitFieldText(std::string_view text, char separator);
// "1 2 3" or [1, 2, 3]; says false when there are fewer numbers than that, or one is too large for a float.
bool readNumbers(const Value &value, std::span<float> numbers);
Value writeNumbers(std::span<const float> numbers);
// "one of left, centre, right", from the names of an enumeration's members.
std::string formOfEnumeration(std::span<const std::string_view> names);

template <class T> struct PlainFieldType {
    static void copy(const T &from, T &to, const Copying &) { to = from; }
};

template <> struct FieldType<bool> : PlainFieldType<bool> {
    static constexpr const char *name = "Boolean";
    static std::string form() { return "true or false"; }
    static bool read(const Value &value, FieldContext &, bool &out);
    static Value write(bool value) { return value; }
};

template <class T>
requires(std::is_arithmetic_v<T> && !std::is_same_v<T, bool>) struct FieldType<T> : PlainFieldType<T> {
    static constexpr const char *name = std::is_same_v<T, float>    ? "Single"
                                        : std::is_same_v<T, double> ? "Double"
                                        : sizeof(T) == 8            ? "Int64"
                                                                    : "Int32";
    static std::string form() { return std::is_floating_point_v<T> ? "a number" : "a whole number"; }
    // A number beyond the range is held at its limit, or refused where reading is strict.
    static bool read(const Value &value, FieldContext &context, T &out) {
        using Limits = std::numeric_limits<T>;
        if (!value.isText() && !value.isNumber())
            return false;
        if constexpr (std::is_floating_point_v<T>) {
            const auto number = value.isText() ? convert::parseNumber(value.text()) : value.number();
            if (number && std::abs(*number) > Limits::max() && context.isStrict())
                return context.refuse("it is out of range");
            out = number ? T(std::clamp<double>(*number, Limits::lowest(), Limits::max())) : out;
            return number.has_value();
        } else {
            const auto number = value.isText() ? convert::parseInteger(value.text()) : value.integer();
            if (number && std::in_range<T>(*number))
                out = T(*number);
            else if (number && context.isStrict())
                return context.refuse("it is out of range");
            else if (number)
                out = *number < 0 ? Limits::min() : Limits::max();
            return number.has_value();
        }
    }
    static Value write(T value) {
        if constexpr (std::is_floating_point_v<T>)
            return value;
        else if constexpr (sizeof(T) == 8)
            return std::int64_t(value);
        else
            return std::int32_t(value);
    }
};

template <Enumeration T> struct FieldType<T> : PlainFieldType<T> {
    static constexpr const char *name = "Int32";
    static std::string form() { return formOfEnumeration(enumeration::names<T>); }
    // By name or number.
    static bool read(const Value &value, FieldContext &context, T &out) {
        const std::optional<T> member =
            value.isNumber() ? static_cast<T>(value.integer()) : parseAuthoredEnum<T>(value.text());
        if (!member || (context.isStrict() && enumName(*member).empty()))
            return false;
        out = *member;
        return true;
    }
    static Value write(T value) { return enumName(value); }
};

template <> struct FieldType<std::string> : PlainFieldType<std::string> {
    static constexpr const char *name = "System.String";
    static std::string form() { return "a text"; }
    static bool read(const Value &value, FieldContext &, std::string &out) {
        out = convert::toText(value);
        return true;
    }
    static Value write(const std::string &value) { return value; }
};

template <> struct FieldType<Value> : PlainFieldType<Value> {
    static constexpr const char *name = "System.Object";
    static std::string form() { return "any value"; }
    static bool read(const Value &value, FieldContext &, Value &out) {
        out = value;
        return true;
    }
    static Value write(const Value &value) { return value; }
};

template <> struct FieldType<Colour> : PlainFieldType<Colour> {
    static constexpr const char *name = "Color";
    static std::string form() { return "a colour's name, #RRGGBB or #RRGGBBAA"; }
    static bool read(const Value &value, FieldContext &, Colour &out);
    static Value write(const Colour &value) { return Value::of(value); }
};

template <int length> struct FieldType<glm::vec<length, float>> : PlainFieldType<glm::vec<length, float>> {
    static constexpr const char *name = length == 2 ? "Vector2" : length == 3 ? "Vector3" : "Vector4";
    static std::string form() { return std::to_string(length) + " numbers"; }
    static bool read(const Value &value, FieldContext &, glm::vec<length, float> &out) {
        glm::vec<length, float> numbers;
        const bool fits = readNumbers(value, {&numbers[0], std::size_t(length)});
        if (fits)
            out = numbers;
        return fits;
    }
    static Value write(const glm::vec<length, float> &value) { return writeNumbers({&value[0], std::size_t(length)}); }
};

// The lower left corner, the width and the height.
template <> struct FieldType<Rect> : PlainFieldType<Rect> {
    static constexpr const char *name = "Rect";
    static std::string form() { return "4 numbers: x, y, width, height"; }
    static bool read(const Value &value, FieldContext &, Rect &out) {
        std::array<float, 4> numbers;
        const bool fits = readNumbers(value, numbers);
        if (fits)
            out = {numbers[0], numbers[1], numbers[2], numbers[3]};
        return fits;
    }
    static Value write(const Rect &value) {
        return writeNumbers(std::array{value.x, value.y, value.width, value.height});
    }
};

// What a reference refers to.
struct Referred {
    void *object = nullptr; // as the class of the reference
    Handle handle;
};
// The object, component or asset that a value names, which is null for an empty value; nothing when there is none.
std::optional<Referred> readReference(const Value &value, FieldContext &context, const ClassInfo &kind,
                                      void *(*cast)(Object &), ComponentCast *componentCast);
std::string formOfReference(const ClassInfo &kind);

// A reference: "#name" or "#name/child" of the same template (for a component: the first of its class there), a path
// for an asset, or the object itself.
template <class T> struct FieldType<Ref<T>> {
    static constexpr const char *name = "Object";
    static std::string form() { return formOfReference(ClassInfo::mentioned<T>()); }
    static bool read(const Value &value, FieldContext &context, Ref<T> &out);
    static Value write(const Ref<T> &value) { return Value(Ref<Object>(value)); }
    static void copy(const Ref<T> &from, Ref<T> &to, const Copying &copying) { to = copying.moved(from); }
};

// A list; a text is split at its commas.
template <class T> struct FieldType<std::vector<T>> {
    static constexpr const char *name = "List";
    static std::string form() { return "a list, each " + fieldForm<T>(); }
    static bool read(const Value &value, FieldContext &context, std::vector<T> &out) {
        std::vector<T> items;
        const auto add = [&](const Value &item) { return FieldType<T>::read(item, context, items.emplace_back()); };
        if (value.isMap())
            return false;
        if (value.isText()) {
            for (const std::string_view part : splitFieldText(value.text(), ','))
                if (!add(part))
                    return false;
        } else {
            for (const Value &item : value.list())
                if (!add(item))
                    return false;
        }
        out = std::move(items);
        return true;
    }
    static Value write(const std::vector<T> &value) {
        ValueList list;
        for (const T &item : value)
            list.add(FieldType<T>::write(item));
        return list;
    }
    static void copy(const std::vector<T> &from, std::vector<T> &to, const Copying &copying) {
        to.resize(from.size());
        for (std::size_t i = 0; i < from.size(); ++i)
            FieldType<T>::copy(from[i], to[i], copying);
    }
};

template <class T> struct FieldType<std::map<std::string, T>> {
    static constexpr const char *name = "Dictionary";
    static std::string form() { return "entries by key, each " + fieldForm<T>(); }
    static bool read(const Value &value, FieldContext &context, std::map<std::string, T> &out) {
        std::map<std::string, T> entries;
        for (const auto &[key, item] : value.map())
            if (!FieldType<T>::read(item, context, entries[std::string(std::string_view(key))]))
                return false;
        out = std::move(entries);
        return value.isMap();
    }
    static Value write(const std::map<std::string, T> &value) {
        ValueMap map;
        for (const auto &[key, item] : value)
            map.set(key, FieldType<T>::write(item));
        return map;
    }
    static void copy(const std::map<std::string, T> &from, std::map<std::string, T> &to, const Copying &copying) {
        to.clear();
        for (const auto &[key, item] : from)
            FieldType<T>::copy(item, to[key], copying);
    }
};

// Sets the fields that a map names; says false when one is unknown or doesn't fit.
bool readFields(Registered &object, const ValueMap &values, FieldContext &context);

// The fields of a record, which may be the only item of a list: so a template writes it. Null for anything else.
Value recordIn(const Value &value);

// A record held by value: a step, a filter, a condition.
template <class T>
requires(std::is_base_of_v<Registered, T> && !std::is_base_of_v<Object, T>) struct FieldType<T> {
    static constexpr const char *name = "Record";
    static std::string form() { return "a record " + ClassInfo::of<T>().name(); }
    static bool read(const Value &value, FieldContext &context, T &out) {
        const Value fields = recordIn(value);
        return fields.isMap() && readFields(out, fields.map(), context);
    }
    static Value write(const T &value) {
        ValueMap map;
        for (const auto &field : ClassInfo::of<T>().fields())
            map.set(field->name, field->get(value));
        return map;
    }
    static void copy(const T &from, T &to, const Copying &copying) { ClassInfo::of<T>().copyFields(from, to, copying); }
};

// One of several kinds of record: the entry "class" names it. Copies share it.
template <class T> struct FieldType<std::shared_ptr<T>> : PlainFieldType<std::shared_ptr<T>> {
    static constexpr const char *name = "Record";
    static std::string form() { return "a record of a class derived from " + ClassInfo::of<T>().name(); }
    static bool read(const Value &value, FieldContext &context, std::shared_ptr<T> &out) {
        const Value fields = recordIn(value);
        const ClassInfo *kind = ClassInfo::find(fields["class"].text());
        if (!kind || !kind->is(ClassInfo::of<T>()))
            return false;
        const std::shared_ptr<T> record(static_cast<T *>(kind->make()));
        if (!record || !readFields(*record, fields.map(), context))
            return false;
        out = record;
        return true;
    }
    static Value write(const std::shared_ptr<T> &value) { return Value::of(value); }
};

// `event` is an example of the value that the event passes on, if it has one.
bool readBindings(const Value &value, FieldContext &context, const std::optional<Value> &event,
                  std::vector<Binding> &out);
void copyBindings(const std::vector<Binding> &from, std::vector<Binding> &to, const Copying &copying);

template <class... Arguments> struct FieldType<BoundEvent<Arguments...>> {
    static constexpr const char *name = "Event";
    static std::string form() {
        return sizeof...(Arguments) > 0 ? "calls such as #object.method($)" : "calls such as #object.method";
    }
    static bool read(const Value &value, FieldContext &context, BoundEvent<Arguments...> &out) {
        std::optional<Value> event;
        if constexpr (sizeof...(Arguments) > 0)
            event = Value(std::decay_t<std::tuple_element_t<0, std::tuple<Arguments...>>>());
        return readBindings(value, context, event, out.bindings);
    }
    static Value write(const BoundEvent<Arguments...> &value) { return std::int32_t(value.bindings.size()); }
    static void copy(const BoundEvent<Arguments...> &from, BoundEvent<Arguments...> &to, const Copying &copying) {
        copyBindings(from.bindings, to.bindings, copying);
    }
};

} // namespace engine
