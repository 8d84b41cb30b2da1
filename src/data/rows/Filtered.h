#pragma once

#include <memory>

// What a filter gives: a new game table or row set, which lives as long as this pointer or a copy of it. Walk it as it
// is, or its `rows()`:
//
//     for (const auto &row : TypeSelect::Select("levels")->where("active", "=", 1))
template <class Rows> class Filtered : public std::shared_ptr<Rows> {
public:
    Filtered(std::nullptr_t = nullptr) {}
    explicit Filtered(Rows *rows) : std::shared_ptr<Rows>(rows) {}

    auto begin() const { return this->get()->begin(); }
    auto end() const { return this->get()->end(); }

    Rows &operator*() const & { return *this->get(); }
    // A loop over `*table->where(…)` would begin after the result has been freed.
    Rows &operator*() const && = delete;
};
