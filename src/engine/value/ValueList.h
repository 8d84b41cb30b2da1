#pragma once

#include "engine/value/Value.h"

#include <vector>

namespace engine {

// An ordered list of values. Copies share one list.
class ValueList {
public:
    ValueList();
    ValueList(std::initializer_list<Value> values);
    explicit ValueList(std::vector<Value> values);
    ValueList(const ValueList &other) noexcept;
    ValueList &operator=(const ValueList &other) noexcept;
    ~ValueList();

    std::size_t size() const { return _content->values.size(); }
    bool empty() const { return size() == 0; }
    // None beyond the end.
    Value operator[](std::size_t index) const;
    // Beyond the end nothing is set or removed, and what is inserted becomes the last.
    void set(std::size_t index, Value value);
    void add(Value value);
    void insert(std::size_t index, Value value);
    void remove(std::size_t index);
    void clear();
    void reserve(std::size_t count);

    // For reading; good until the list changes.
    const Value *begin() const { return _content->values.data(); }
    const Value *end() const { return begin() + size(); }

    // Whether both are the same list, not merely equal ones.
    friend bool operator==(const ValueList &left, const ValueList &right) { return left._content == right._content; }

private:
    friend class Value;

    struct Content : Value::Shared {
        std::vector<Value> values;
    };

    explicit ValueList(Content *content);

    Content *_content;
};

} // namespace engine
