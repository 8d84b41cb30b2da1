#pragma once

#include "data/rows/MarrowenRow.h"

// The base of classes that give one row of the player a meaning; `MarrowenRowSet::wrap` makes one for each row.
class MarrowenRowWrapper {
public:
    explicit MarrowenRowWrapper(std::shared_ptr<MarrowenRow> row) : _row(std::move(row)) {}

    const std::shared_ptr<MarrowenRow> &row() const { return _row; }
    std::shared_ptr<TypeRow> type() const { return _row->type(); }

private:
    std::shared_ptr<MarrowenRow> _row;
};
