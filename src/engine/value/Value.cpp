/*
 * Builds values of the different kinds and gives typed access to them. Small content stands in the
 * value's own bytes; otherwise these hold a pointer to a block on the heap, and the kind tells
 * which type that block has. Readers therefore check the kind before they cast, and answer another
 * kind with an empty result. Lists and maps lend their own block, so only `deepCopy` separates
 * them.
 */
#include "engine/value/Value.h"

#include "engine/object/Ref.h"
#include "engine/value/ValueList.h"
#include "engine/value/ValueMap.h"

namespace engine {

template <class T> struct Value::Boxed : Shared {
    explicit Boxed(T object) : object(std::move(object)) {}
    T object;
};

Value::Value(const char *text) {
    // A null pointer leaves the value as none, while an empty text is still a text.
    if (text)
        *this = Value(std::string_view(text));
}

Value::Value(std::string_view text) : _kind(Kind::Text) {
    // 14 bytes still fit into the value without an allocation; 15 need a block.
    if (text.size() <= sizeof _content) {
        std::copy(text.begin(), text.end(), _content);
        _length = std::uint8_t(text.size());
        return;
    }
    // Header and characters lie in one piece of raw memory, which is why `free` returns it with
    // `::operator delete` and not with `delete`.
    auto *shared = new (::operator new(sizeof(LongText) + text.size())) LongText;
    shared->length = std::uint32_t(text.size());
    std::memcpy(shared->characters(), text.data(), text.size());
    *this = Value(Kind::Text, shared);
}

Value::Value(const ValueList &list) : Value(Kind::List, list._content) {
    ++content()->holders;
}

Value::Value(const ValueMap &map) : Value(Kind::Map, map._content) {
    ++content()->holders;
}

Value::Value(Callback callback) {
    if (callback)
        *this = Value(Kind::Callback, new Boxed<Callback>(std::move(callback)));
}

Value Value::box(std::any object) {
    return Value(Kind::Any, new Boxed<std::any>(std::move(object)));
}

void Value::free() {
    Shared *last = content();
    // `Shared` has no virtual destructor, so a block must be deleted as the type it was made as. A
    // new kind with a block needs its own case.
    switch (_kind) {
    case Kind::Text:
        ::operator delete(static_cast<LongText *>(last));
        break;
    case Kind::List:
        delete static_cast<ValueList::Content *>(last);
        break;
    case Kind::Map:
        delete static_cast<ValueMap::Content *>(last);
        break;
    case Kind::Callback:
        delete static_cast<Boxed<Callback> *>(last);
        break;
    case Kind::Object:
        delete static_cast<Boxed<Ref<Object>> *>(last);
        break;
    default:
        delete static_cast<Boxed<std::any> *>(last);
    }
}

bool Value::isNumber() const {
    return _kind == Kind::Int || _kind == Kind::Long || _kind == Kind::Float || _kind == Kind::Double;
}

bool Value::flag() const {
    return _kind == Kind::Bool && plain<bool>();
}

std::int64_t Value::integer() const {
    switch (_kind) {
    case Kind::Int:
        return plain<std::int32_t>();
    case Kind::Long:
        return plain<std::int64_t>();
    case Kind::Float:
    case Kind::Double: {
        // This is 2^63, which a double holds exactly, unlike the greatest int64. Hence `>=` here
        // but `<` below, as -2^63 still fits. So 1e19 gives the maximum and 2.5 gives 2; NaN fails
        // both tests and ends as 0.
        const double limit = 9223372036854775808.0;
        const double rounded = std::nearbyint(number());
        if (rounded >= limit)
            return std::numeric_limits<std::int64_t>::max();
        if (rounded < -limit)
            return std::numeric_limits<std::int64_t>::min();
        return std::isnan(rounded) ? 0 : std::int64_t(rounded);
    }
    default:
        return 0;
    }
}

double Value::number() const {
    switch (_kind) {
    case Kind::Int:
        return plain<std::int32_t>();
    case Kind::Long:
        return double(plain<std::int64_t>());
    case Kind::Float:
        return plain<float>();
    case Kind::Double:
        return plain<double>();
    default:
        return 0;
    }
}

ValueList Value::list() const {
    // A value of another kind gives a new list each time, so what is added to that reaches no
    // value.
    return isList() ? ValueList(static_cast<ValueList::Content *>(content())) : ValueList();
}

ValueMap Value::map() const {
    return isMap() ? ValueMap(static_cast<ValueMap::Content *>(content())) : ValueMap();
}

const Value::Callback &Value::callback() const {
    // Stands in for a missing callback, so that callers can call the result without asking first.
    static const Callback nothing = [](const Value &) {};
    return _kind == Kind::Callback ? static_cast<Boxed<Callback> *>(content())->object : nothing;
}

const std::any *Value::any() const {
    return _kind == Kind::Any ? &static_cast<Boxed<std::any> *>(content())->object : nullptr;
}

Value::Value(const Ref<Object> &object) {
    if (object.exists())
        *this = Value(Kind::Object, new Boxed<Ref<Object>>(object));
}

Ref<Object> Value::object() const {
    return _kind == Kind::Object ? static_cast<Boxed<Ref<Object>> *>(content())->object : nullptr;
}

Value Value::operator[](std::string_view key) const {
    return isMap() ? map()[key] : Value();
}

Value Value::operator[](std::size_t index) const {
    return isList() ? list()[index] : Value();
}

Value Value::deepCopy() const {
    // Goes down through lists and maps alike and returns other kinds as ordinary copies. The
    // nesting must not lead back to itself, or the descent has no end.
    if (isList()) {
        std::vector<Value> values;
        values.reserve(list().size());
        for (const Value &value : list())
            values.push_back(value.deepCopy());
        return ValueList(std::move(values));
    }
    if (isMap())
        return map().deepCopy();
    return *this;
}

bool operator==(const Value &left, const Value &right) {
    // Numbers aren't converted, so Int 1 and Long 1 differ.
    if (left._kind != right._kind)
        return false;
    switch (left._kind) {
    case Value::Kind::None:
        return true;
    case Value::Kind::Float:
    case Value::Kind::Double:
        // Compared as numbers, 0.0 equals -0.0 and NaN doesn't equal itself; their bytes would say
        // the opposite.
        return left.number() == right.number();
    case Value::Kind::Text:
        return left.text() == right.text();
    case Value::Kind::Object:
        return left.object() == right.object();
    default:
        // The first eight bytes are the plain value, with zeros behind a shorter one, or the
        // pointer. Two lists with equal elements therefore still differ.
        return left.plain<std::uint64_t>() == right.plain<std::uint64_t>();
    }
}

} // namespace engine
