/*
 * Handles to a vector in a heap block that counts its holders. Copying a handle raises the count
 * and shares the vector, and the handle that brings the count to zero deletes the block. Elements
 * that are replaced or removed die only after the vector has its new state.
 */
#include "engine/value/ValueList.h"

namespace engine {

ValueList::ValueList() : _content(new Content) {}

ValueList::ValueList(std::initializer_list<Value> values) : ValueList(std::vector<Value>(values)) {}

ValueList::ValueList(std::vector<Value> values) : ValueList() {
    _content->values = std::move(values);
}

ValueList::ValueList(Content *content) : _content(content) {
    // A new block already counts its maker as holder, so only a handle to an existing block adds
    // one.
    ++_content->holders;
}

ValueList::ValueList(const ValueList &other) noexcept : ValueList(other._content) {}

ValueList &ValueList::operator=(const ValueList &other) noexcept {
    // Taking hold first keeps the block alive when a list is assigned to itself; `copy` then lets
    // go of the old one.
    ValueList copy(other);
    std::swap(_content, copy._content);
    return *this;
}

ValueList::~ValueList() {
    if (--_content->holders == 0)
        delete _content;
}

Value ValueList::operator[](std::size_t index) const {
    return index < size() ? _content->values[index] : Value();
}

void ValueList::set(std::size_t index, Value value) {
    if (index < size())
        std::swap(_content->values[index], value);
}

void ValueList::add(Value value) {
    _content->values.push_back(std::move(value));
}

void ValueList::insert(std::size_t index, Value value) {
    auto &values = _content->values;
    // In a list of 3, index 9 becomes 3, which is the end.
    values.insert(values.begin() + std::ptrdiff_t(std::min(index, values.size())), std::move(value));
}

void ValueList::remove(std::size_t index) {
    if (index >= size())
        return;
    const Value removed = _content->values[index]; // what it frees may look at this list
    _content->values.erase(_content->values.begin() + std::ptrdiff_t(index));
}

void ValueList::clear() {
    // Swapping also gives back the storage, and the old elements die when the list is already
    // empty.
    std::vector<Value>().swap(_content->values);
}

void ValueList::reserve(std::size_t count) {
    _content->values.reserve(count);
}

} // namespace engine
