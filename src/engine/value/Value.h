#pragma once

#include <any>
#include <cstdint>
#include <functional>
#include <initializer_list>
#include <string>
#include <string_view>
#include <utility>

namespace engine {

class Object;
template <class T> class Ref;
class ValueList;
class ValueMap;

// The one loose value: what JSON, game tables, rows, data bindings and calls by name carry. Lists and maps are shared
// by reference: a copy sees the changes of all holders; `deepCopy` makes an independent one. Sixteen bytes, cheap to
// copy; for the main thread only.
class Value {
public:
    enum class Kind : std::uint8_t { None, Bool, Int, Long, Float, Double, Text, List, Map, Callback, Object, Any };
    using Callback = std::function<void(const Value &)>;

    Value() = default;
    Value(std::nullptr_t) {}
    Value(bool value);
    Value(std::int32_t value);
    Value(std::int64_t value);
    Value(float value);
    Value(double value);
    Value(const char *text);
    Value(std::string_view text);
    Value(const std::string &text) : Value(std::string_view(text)) {}
    Value(const ValueList &list);
    Value(const ValueMap &map);
    Value(Callback callback);
    Value(const Ref<Object> &object);
    // Any other program object, held by value: a colour, a shared pointer to a row.
    template <class T> static Value of(T object) { return Value(std::any(std::move(object))); }

    Value(const Value &other);
    Value(Value &&other) noexcept;
    Value &operator=(const Value &other);
    Value &operator=(Value &&other) noexcept;
    ~Value();

    Kind kind() const;
    bool isNone() const { return kind() == Kind::None; }
    bool isNumber() const; // Int, Long, Float or Double
    bool isText() const { return kind() == Kind::Text; }
    bool isList() const { return kind() == Kind::List; }
    bool isMap() const { return kind() == Kind::Map; }

    // What the value holds, exactly: none, false, 0, the empty text, an empty list or map when it is of another kind.
    // `integer` and `number` read every kind of number.
    bool flag() const;
    std::int64_t integer() const;
    double number() const;
    std::string_view text() const;
    ValueList list() const;
    ValueMap map() const;
    const Callback &callback() const;
    Ref<Object> object() const;
    template <class T> const T *as() const { return std::any_cast<T>(any()); }

    // The entry of a map or the element of a list; none when there is none, so that paths can be read in one go.
    Value operator[](std::string_view key) const;
    Value operator[](std::size_t index) const;

    Value deepCopy() const;

    // The same kind and the same content; lists, maps and objects are equal when they are the same one.
    friend bool operator==(const Value &left, const Value &right);

private:
    explicit Value(std::any object);
    const std::any *any() const;

    // Short texts and numbers stand here; of everything else this is a counted pointer.
    alignas(8) unsigned char _content[14] = {};
    std::uint8_t _length = 0;
    Kind _kind = Kind::None;
};

static_assert(sizeof(Value) == 16);

} // namespace engine
