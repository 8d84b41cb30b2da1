#pragma once

#include <any>
#include <concepts>
#include <cstdint>
#include <cstring>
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

// Any type of whole number, such as std::size_t; bool is none.
template <class T>
concept WholeNumber = std::integral<T> && !std::same_as<T, bool>;

// The one loose value: what JSON, game tables, rows, data bindings and calls by name carry. Lists and maps are shared
// by reference: a copy sees the changes of all holders; `deepCopy` makes an independent one. Sixteen bytes, cheap to
// copy; for the main thread only. A list or map that holds itself is never freed.
class Value {
public:
    enum class Kind : std::uint8_t { None, Bool, Int, Long, Float, Double, Text, List, Map, Callback, Object, Any };
    using Callback = std::function<void(const Value &)>;

    Value() = default;
    Value(std::nullptr_t) {}
    template <std::same_as<bool> T> Value(T value) : Value(Kind::Bool, value) {} // a pointer is no flag
    Value(std::int32_t value) : Value(Kind::Int, value) {}
    Value(std::int64_t value) : Value(Kind::Long, value) {}
    template <WholeNumber T> Value(T value) : Value(std::int64_t(value)) {}
    Value(float value) : Value(Kind::Float, value) {}
    Value(double value) : Value(Kind::Double, value) {}
    Value(const char *text);
    Value(std::string_view text);
    Value(const std::string &text) : Value(std::string_view(text)) {}
    Value(const ValueList &list);
    Value(const ValueMap &map);
    Value(Callback callback);
    template <std::invocable<const Value &> Function> Value(Function callback) : Value(Callback(std::move(callback))) {}
    Value(const Ref<Object> &object);
    // Any other program object, held by value: a colour, a shared pointer to a row.
    template <class T> static Value of(T object) { return box(std::any(std::move(object))); }

    Value(const Value &other) noexcept { share(other); }
    Value(Value &&other) noexcept { take(other); }
    Value &operator=(const Value &other) noexcept { return *this = Value(other); }
    Value &operator=(Value &&other) noexcept {
        Value old;
        old.take(*this);
        take(other);
        return *this;
    }
    ~Value() {
        if (_length == counted && --content()->holders == 0)
            free();
    }

    Kind kind() const { return _kind; }
    bool isNone() const { return kind() == Kind::None; }
    bool isNumber() const; // Int, Long, Float or Double
    bool isText() const { return kind() == Kind::Text; }
    bool isList() const { return kind() == Kind::List; }
    bool isMap() const { return kind() == Kind::Map; }

    // What the value holds, exactly: none, false, 0, the empty text, an empty list or map when it is of another kind.
    // `integer` and `number` read every kind of number; halves are rounded to even.
    bool flag() const;
    std::int64_t integer() const;
    double number() const;
    std::string_view text() const &;
    std::string text() && { return std::string(std::as_const(*this).text()); } // a view would outlive its value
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
    friend class ValueList;
    friend class ValueMap;

    // What several values share; it goes with its last holder.
    struct Shared {
        std::uint32_t holders = 1;
    };
    // The characters follow it.
    struct LongText : Shared {
        std::uint32_t length;

        char *characters() { return reinterpret_cast<char *>(this + 1); }
    };
    template <class T> struct Boxed;

    static constexpr std::uint8_t counted = 255;

    template <class T> Value(Kind kind, T plain) : _kind(kind) { std::memcpy(_content, &plain, sizeof plain); }
    Value(Shared *shared, Kind kind) : _length(counted), _kind(kind) { std::memcpy(_content, &shared, sizeof shared); }
    static Value box(std::any object);
    const std::any *any() const;

    template <class T> T plain() const {
        T value;
        std::memcpy(&value, _content, sizeof value);
        return value;
    }
    Shared *content() const { return plain<Shared *>(); }
    void share(const Value &other) {
        std::memcpy(static_cast<void *>(this), &other, sizeof other);
        if (_length == counted)
            ++content()->holders;
    }
    void take(Value &other) {
        std::memcpy(static_cast<void *>(this), &other, sizeof other);
        other._length = 0;
        other._kind = Kind::None;
    }
    void free();

    // Flags, numbers and short texts stand here, with zeros behind them; of everything else this is the pointer.
    alignas(8) unsigned char _content[14] = {};
    std::uint8_t _length = 0;
    Kind _kind = Kind::None;
};

inline std::string_view Value::text() const & {
    if (_kind != Kind::Text)
        return {};
    if (_length != counted)
        return {reinterpret_cast<const char *>(_content), _length};
    auto *shared = static_cast<LongText *>(content());
    return {shared->characters(), shared->length};
}

static_assert(sizeof(Value) == 16);

} // namespace engine
