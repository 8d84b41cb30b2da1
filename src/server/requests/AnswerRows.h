#pragma once

#include "engine/value/ValueMap.h"

#include <map>
#include <string>

// The rows that some answers change: single ones, and row sets that an answer brings whole.
class AnswerRows {
public:
    // The data instructions of another answer in two. Applied one after the other, both change what it does.
    struct Parts {
        engine::ValueMap ofOthers;
        engine::ValueMap ofThese;
    };

    AnswerRows() = default;
    explicit AnswerRows(const engine::ValueMap &answer) { add(answer); }

    void add(const engine::ValueMap &answer);
    bool empty() const { return _rowSets.empty(); }
    Parts part(const engine::ValueMap &answer) const;

private:
    struct RowSet {
        bool isWhole = false;
        std::map<std::string, engine::Value> rows; // what names the row in an instruction, by key
    };

    std::map<std::string, RowSet> _rowSets; // by names such as "user/7/currencies"
};
