/*
 * Remembers which rows a set of answers touches and splits another answer along that line. add
 * collects row sets and single rows under names built from object, id and row set; part sends what
 * touches them to `ofThese` and the rest to `ofOthers`. Where an answer replaces a whole row set
 * of which only some rows are known, part adds keep and delete instructions, so that both halves
 * applied in turn give the same rows as the undivided answer.
 */
#include "server/requests/AnswerRows.h"

#include "engine/value/Convert.h"
#include "engine/value/ValueList.h"

#include <set>

using namespace engine;

namespace {

std::string nameOf(const Value &object, const Value &id, const Value &rowSet) {
    return convert::toText(object) + "/" + convert::toText(id) + "/" + convert::toText(rowSet);
}

// Must build the same name as rowSetOfTarget, or a row would not be found in its set: both turn
// user, 7 and currencies into `user/7/currencies`.
std::string rowSetOf(const Value &meta) {
    return nameOf(meta["object"], meta["object_id"], meta["row_set"]);
}

std::string rowSetOfTarget(const Value &target) {
    return nameOf(target[0], target[1], target[2]);
}

// Two lists of one answer, without the empty ones.
ValueMap answerOf(const ValueList &rowSets, const ValueList &instructions) {
    ValueMap answer;
    if (!rowSets.empty())
        answer.set("rowSets", rowSets);
    if (!instructions.empty())
        answer.set("ins", instructions);
    return answer;
}

} // namespace

void AnswerRows::add(const ValueMap &answer) {
    // Sets and rows pile up over several calls, and a set once marked whole remains so.
    for (const Value &target : answer["rowSets"].list())
        _rowSets[rowSetOfTarget(target)].isWhole = true;
    for (const Value &instruction : answer["ins"].list())
        if (const Value meta = instruction["meta"]; meta.isMap())
            _rowSets[rowSetOf(meta)].rows.insert_or_assign(convert::toText(meta["key"]), meta);
}

AnswerRows::Parts AnswerRows::part(const ValueMap &answer) const {
    ValueList rowSets, instructions, rowSetsOfThese, instructionsOfThese;
    std::set<std::pair<std::string, std::string>> named;
    for (const Value &instruction : answer["ins"].list()) {
        const Value meta = instruction["meta"];
        // An instruction without a meta map names no row and goes to the others.
        const auto rowSet = meta.isMap() ? _rowSets.find(rowSetOf(meta)) : _rowSets.end();
        const std::string key = convert::toText(meta["key"]);
        if (rowSet == _rowSets.end() || !(rowSet->second.isWhole || rowSet->second.rows.contains(key))) {
            instructions.add(instruction);
            continue;
        }
        instructionsOfThese.add(instruction);
        // Noted for the second loop, which must know each row that the answer mentions; the
        // instructions therefore come first.
        named.emplace(rowSet->first, key);
    }
    for (const Value &target : answer["rowSets"].list()) {
        const auto rowSet = _rowSets.find(rowSetOfTarget(target));
        if (rowSet != _rowSets.end() && rowSet->second.isWhole) {
            rowSetsOfThese.add(target);
            continue;
        }
        rowSets.add(target);
        if (rowSet == _rowSets.end())
            continue;
        // What isn't named there has gone, but not before its turn.
        for (const auto &[key, meta] : rowSet->second.rows) {
            // Say rows 3 and 5 are known and the answer brings the set with an instruction for 3
            // alone. The others get the set with a keep for 3 and 5, so both survive for now.
            // These get the instruction for 3 and a delete for 5.
            instructions.add(ValueMap{{"0", "keep"}, {"meta", meta}});
            if (!named.contains({rowSet->first, key}))
                instructionsOfThese.add(ValueMap{{"0", "delete"}, {"meta", meta}});
        }
    }
    return {answerOf(rowSets, instructions), answerOf(rowSetsOfThese, instructionsOfThese)};
}
