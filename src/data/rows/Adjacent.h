#pragma once

#include <algorithm>
#include <memory>
#include <vector>

// The rows beside one in a list, round its ends. A row that isn't there lies between the last and the first; an empty
// list has none.
namespace adjacent {

template <class Row> std::shared_ptr<Row> next(const std::vector<std::shared_ptr<Row>> &rows, const Row *current) {
    if (rows.empty())
        return nullptr;
    const auto found = std::ranges::find_if(rows, [&](const auto &row) { return row.get() == current; });
    return found == rows.end() || found + 1 == rows.end() ? rows.front() : found[1];
}

template <class Row> std::shared_ptr<Row> prev(const std::vector<std::shared_ptr<Row>> &rows, const Row *current) {
    return next(std::vector(rows.rbegin(), rows.rend()), current);
}

} // namespace adjacent
