/*
 * Keeps keys and values apart: the keys tell a position, and the value stands at that position in
 * a vector. Both must therefore change together and keep the same order. Several maps may share
 * one set of keys, so adding or removing a key goes through `ownKeys`, while replacing a value
 * leaves the keys alone.
 */
#include "engine/value/ValueMap.h"

#include "engine/value/MapKeys.h"

namespace engine {

ValueMap::ValueMap() : _content(new Content) {}

ValueMap::ValueMap(std::initializer_list<std::pair<std::string_view, Value>> entries) : ValueMap() {
    _content->values.reserve(entries.size());
    // Of two entries with the same key the later value wins, in the place of the first: a 1, b 2,
    // a 3 becomes a 3, b 2.
    for (const auto &[key, value] : entries)
        set(key, value);
}

ValueMap::ValueMap(std::shared_ptr<MapKeys> keys, std::vector<Value> values) : ValueMap() {
    _content->keys = std::move(keys);
    _content->values = std::move(values);
}

ValueMap::ValueMap(Content *content) : _content(content) {
    ++_content->holders;
}

ValueMap::ValueMap(const ValueMap &other) noexcept : ValueMap(other._content) {}

ValueMap &ValueMap::operator=(const ValueMap &other) noexcept {
    ValueMap copy(other);
    std::swap(_content, copy._content);
    return *this;
}

ValueMap::~ValueMap() {
    if (--_content->holders == 0)
        delete _content;
}

Value ValueMap::operator[](std::string_view key) const {
    const Value *value = find(key);
    return value ? *value : Value();
}

const Value *ValueMap::find(std::string_view key) const {
    // An empty map may have no keys object yet, or none any more after `clear`.
    const std::size_t position = _content->keys ? _content->keys->find(key) : MapKeys::none;
    return position == MapKeys::none ? nullptr : &_content->values[position];
}

void ValueMap::set(std::string_view key, Value value) {
    const std::size_t position = _content->keys ? _content->keys->find(key) : MapKeys::none;
    if (position != MapKeys::none) {
        // The old value leaves with the parameter and dies after the new one is in place.
        std::swap(_content->values[position], value);
        return;
    }
    ownKeys().add(key);
    _content->values.push_back(std::move(value));
}

bool ValueMap::remove(std::string_view key) {
    const std::size_t position = _content->keys ? _content->keys->find(key) : MapKeys::none;
    if (position == MapKeys::none)
        return false;
    const Value removed = _content->values[position]; // what it frees may look at this map
    // The position stays right even if the keys are copied here, since the copy has the same
    // order.
    ownKeys().remove(position);
    _content->values.erase(_content->values.begin() + std::ptrdiff_t(position));
    return true;
}

void ValueMap::clear() {
    _content->keys.reset();
    std::vector<Value>().swap(_content->values);
}

ValueMap ValueMap::deepCopy() const {
    std::vector<Value> values;
    values.reserve(size());
    for (const Value &value : _content->values)
        values.push_back(value.deepCopy());
    // The keys are shared, not copied; the first map to add or remove one gets its own.
    return {_content->keys, std::move(values)};
}

MapKeys &ValueMap::ownKeys() {
    auto &keys = _content->keys;
    if (!keys)
        keys = std::make_shared<MapKeys>();
    else if (keys.use_count() > 1)
        keys = std::make_shared<MapKeys>(*keys);
    return *keys;
}

ValueMap::Entry ValueMap::Iterator::operator*() const {
    return {(*_content->keys)[_position], _content->values[_position]};
}

} // namespace engine
