#pragma once

#include "engine/value/Value.h"

#include <memory>
#include <vector>

namespace engine {

class MapKeys;

// Values by text key, in the order of insertion; replacing a value keeps its place. Copies share one map.
class ValueMap {
public:
    struct Entry {
        std::string_view key;
        const Value &value;
    };
    class Iterator;

    ValueMap();
    ValueMap(std::initializer_list<std::pair<std::string_view, Value>> entries);
    // As many values as keys. Maps with the same keys may share them: the rows of a table do.
    ValueMap(std::shared_ptr<MapKeys> keys, std::vector<Value> values);
    ValueMap(const ValueMap &other) noexcept;
    ValueMap &operator=(const ValueMap &other) noexcept;
    ~ValueMap();

    std::size_t size() const { return _content->values.size(); }
    bool empty() const { return size() == 0; }
    bool has(std::string_view key) const { return find(key); }
    // None when there is no such key.
    Value operator[](std::string_view key) const;
    // For reading; good until the map changes.
    const Value *find(std::string_view key) const;
    void set(std::string_view key, Value value);
    bool remove(std::string_view key);
    void clear();

    // An independent map, down to its innermost values.
    ValueMap deepCopy() const;

    // Entries offer `key` (a text view) and `value`, for reading; good until the map changes.
    Iterator begin() const;
    Iterator end() const;

    // Whether both are the same map, not merely equal ones.
    friend bool operator==(const ValueMap &left, const ValueMap &right) { return left._content == right._content; }

private:
    friend class Value;

    struct Content : Value::Shared {
        std::shared_ptr<MapKeys> keys; // none while the map never had an entry
        std::vector<Value> values;
    };

    explicit ValueMap(Content *content);
    MapKeys &ownKeys();

    Content *_content;
};

class ValueMap::Iterator {
public:
    using value_type = Entry;
    using difference_type = std::ptrdiff_t;

    Iterator() = default;
    Iterator(const Content &content, std::size_t position) : _content(&content), _position(position) {}

    Entry operator*() const;
    Iterator &operator++() {
        ++_position;
        return *this;
    }
    Iterator operator++(int) { return {*_content, _position++}; }
    friend bool operator==(const Iterator &, const Iterator &) = default;

private:
    const Content *_content = nullptr;
    std::size_t _position = 0;
};

inline ValueMap::Iterator ValueMap::begin() const {
    return {*_content, 0};
}
inline ValueMap::Iterator ValueMap::end() const {
    return {*_content, size()};
}

} // namespace engine
