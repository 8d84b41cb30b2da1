/*
 * Reads and writes one column of a row and reports when it changes. Progress, charge and pay all
 * reach the row through row(), which keeps the row set but looks the row up on each call, so a
 * replaced row is picked up. The amounts come from target(), already multiplied and rounded.
 */
#include "data/markup/tokens/MarrowenMLLeafCell.h"

#include "core/time/ServerTime.h"
#include "data/rows/Marrowen.h"
#include "data/rows/MarrowenAuthority.h"
#include "engine/value/Convert.h"

#include <cmath>

using namespace engine;

MarrowenMLLeafCell::MarrowenMLLeafCell(const ValueMap &data, const Scope &scope)
    : MarrowenMLLeaf(data, scope), _rowSet(data["rowSet"].text()), _column(data["column"].text()) {
    // "rowKey" goes before "typeRow". A key that is a map may give another answer later, so it
    // isn't kept.
    const Value key = data.has("rowKey") ? data["rowKey"] : data["typeRow"];
    if (!key.isMap())
        _rowKey = rowKeyText();
    // From here on who() answers with the club, so row() searches the club's row sets.
    if (const Who player = scope->who; player && data["object"].text() == "alliance")
        _object = Marrowen::GetAuthority(Marrowen::AuthorityType::Server)
                      .get(std::to_string(player->getInt("alliance")), "alliance");
}

std::shared_ptr<MarrowenRow> MarrowenMLLeafCell::row() {
    if (!_rows) // an object keeps its row sets for good
        if (const Who object = who())
            _rows = (*object)[_rowSet];
    if (!_rows)
        return nullptr;
    if (!_rowKey)
        return _rows->getOrCreate({rowKeyText()});
    auto found = _rows->find(*_rowKey);
    return found ? found : _rows->getOrCreate({*_rowKey});
}

double MarrowenMLLeafCell::progress() {
    const auto found = row();
    return found ? found->getDouble(_column) : 0;
}

void MarrowenMLLeafCell::charge() {
    if (const auto charged = row())
        charged->set(_column, charged->getDouble(_column) - target());
}

void MarrowenMLLeafCell::pay() {
    const auto paid = row();
    if (!paid)
        return;
    // The operator of a condition also serves for a reward: ">=" with a target of 5 turns 20 into
    // 25. For "time_extend" the later of the stored time and now counts: with 30 at time 160, a
    // stored 100 becomes 190 and a stored 200 becomes 230. An operator not listed changes nothing.
    const std::string operation = text("operator");
    const double amount = target();
    if (operation == ">" || operation == ">=" || operation == "+" || operation == "+=")
        paid->set(_column, paid->getDouble(_column) + amount);
    else if (operation == "<" || operation == "<=" || operation == "-" || operation == "-=")
        paid->set(_column, paid->getDouble(_column) - amount);
    else if (operation == "time_extend")
        paid->set(_column, convert::toInt32(std::max(paid->getInt(_column), ServerTime::Now()) + std::trunc(amount)));
    else if (operation == "=")
        paid->set(_column, convert::toInt32(std::trunc(amount)));
}

void MarrowenMLLeafCell::merge(const ML &with) {
    setData("target", target() + with->target());
}

bool MarrowenMLLeafCell::isSimilarTo(const ML &token) {
    // Tokens of another kind give null here and are not similar. Comparing the rows themselves
    // tells a player's cell from a club's with the same names.
    const auto cell = std::dynamic_pointer_cast<MarrowenMLLeafCell>(token);
    // Without their row sets both have no row, which doesn't make them the same.
    return cell && _column == cell->_column && _rowSet == cell->_rowSet && text("operator") == cell->text("operator") &&
           rowKey() == cell->rowKey() && row() == cell->row();
}

void MarrowenMLLeafCell::addEventListeners() {
    // Lets the method be called again without registering twice.
    removeEventListeners();
    const auto watch = [this](const std::shared_ptr<MarrowenRow> &watched) {
        if (watched)
            _watched.push_back(watched->onUpdate.add(this, [this](const auto &) { sendProgress(); }));
    };
    // row() also fills _rows, which is tested further down.
    watch(row());
    if (hasRelativeProgress())
        watch(relativeRow());
    // The server may take the row away and bring another in its place.
    if (_rows)
        _watched.push_back(_rows->onAdd.add(this, [this](const std::shared_ptr<MarrowenRow> &added) {
            // Other rows join the set too; only the one with this key makes the token move its
            // listeners and report.
            if (added != _rows->find(rowKey()))
                return;
            addEventListeners();
            sendProgress();
        }));
}

void MarrowenMLLeafCell::removeEventListeners() {
    _watched.clear();
}
