#pragma once

#include "data/rows/MarrowenRowSet.h"
#include "server/requests/ServerRequest.h"

// The rows of the row sets that one answer brings whole. They are marked until an update names them; the others go.
class ServerRequest::RowSetPurger {
public:
    // The targets are lists of object type, object id and row set. Throws std::runtime_error at anything else.
    explicit RowSetPurger(const engine::Value &targets);

    void purge();

private:
    void mark(const engine::Value &target);

    std::vector<MarrowenRowSet::Row> _rows;
};
