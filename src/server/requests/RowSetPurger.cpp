/*
 * Flags each row of the given row sets when constructed and remembers it, then removes from its
 * set each remembered row that still carries the flag when purge() runs. Flags must therefore be
 * cleared between the two.
 */
#include "server/requests/RowSetPurger.h"

#include "contract/Currency.h"
#include "data/rows/MarrowenAuthorityServer.h"
#include "engine/value/Convert.h"
#include "engine/value/Json.h"
#include "engine/value/ValueList.h"

#include <algorithm>
#include <stdexcept>

using namespace engine;

ServerRequest::RowSetPurger::RowSetPurger(const Value &targets) {
    const auto isTarget = [](const Value &target) { return target.list().size() == 3; };
    // All targets are checked before the first is marked, so a malformed list throws with no row
    // flagged.
    if (!targets.isList() || !std::ranges::all_of(targets.list(), isTarget))
        throw std::runtime_error("a malformed list of row sets: " + json::encode(targets));
    for (const Value &target : targets.list())
        mark(target);
}

void ServerRequest::RowSetPurger::mark(const Value &target) {
    const auto object =
        MarrowenAuthorityServer::Singleton().get(convert::toText(target[1]), convert::toText(target[0]));
    const auto rowSet = object->getRowSet(convert::toText(target[2]));
    if (!rowSet)
        return;
    // The coins found in the game that is being played are known to this device alone.
    const auto onlyHere = rowSet->name() == "currencies" ? rowSet->get({Currency::CoinsFound}) : nullptr;
    for (const auto &row : rowSet->toList())
        if (row != onlyHere) {
            row->setPurgeTaget(true);
            _rows.push_back(row);
        }
}

void ServerRequest::RowSetPurger::purge() {
    // Goes through its own list rather than the row set's, so removing a row doesn't disturb the
    // loop.
    for (const auto &row : _rows)
        if (row->purgeTaget())
            row->rowSet().remove(row);
}
