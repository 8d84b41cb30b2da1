#pragma once

#include "data/markup/tokens/MarrowenMLLeaf.h"

class MarrowenRowSet;

// One column of one of the player's rows, or of a row of the player's club: coins, a level, a number of wins.
class MarrowenMLLeafCell final : public MarrowenMLLeaf {
public:
    MarrowenMLLeafCell(const engine::ValueMap &data, const Scope &scope);

    const std::string &rowSet() const { return _rowSet; }
    std::string rowKey() { return _rowKey ? *_rowKey : rowKeyText(); }
    const std::string &column() const { return _column; }
    // Made when it is missing; none without its row set.
    std::shared_ptr<MarrowenRow> row();

    double progress() override;
    void charge() override;
    void pay() override;
    void merge(const ML &with) override;
    bool isSimilarTo(const ML &token) override;
    Who who() override { return _object ? _object : MarrowenMLLeaf::who(); }

    void addEventListeners() override;
    void removeEventListeners() override;

private:
    std::string _rowSet;
    std::string _column;
    std::optional<std::string> _rowKey; // none when it must be found anew each time
    Who _object;                        // the club
    std::shared_ptr<MarrowenRowSet> _rows;
    std::vector<engine::Subscription> _watched;
};
