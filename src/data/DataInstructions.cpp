/*
 * Carries out the instructions in an answer: rows are updated or deleted at the server's
 * authority, tables go to TypeSelect, and object definitions to one of the two authorities. Around
 * this, RowSetPurger marks the rows of the listed row sets beforehand and afterwards removes those
 * that are still marked. Malformed input throws, while an unknown instruction is only logged.
 */
#include "data/DataInstructions.h"

#include "core/Logging.h"
#include "data/MarrowenAuthorityDevice.h"
#include "data/MarrowenAuthorityServer.h"
#include "data/TypeSelect.h"
#include "engine/value/Convert.h"
#include "engine/value/Json.h"
#include "engine/value/ValueList.h"

#include <stdexcept>

using namespace engine;

namespace {

// Never returns, so code after a check can rely on the shape that was checked. The message carries
// the offending value as JSON.
[[noreturn]] void refuse(const Value &malformed) {
    throw std::runtime_error("a malformed data instruction: " + json::encode(malformed));
}

// The rows of the row sets that an answer brings whole, marked until an update names them.
class RowSetPurger {
public:
    explicit RowSetPurger(const Value &targets) {
        if (!targets.isList())
            refuse(targets);
        for (const Value &target : targets.list())
            mark(target);
    }

    void purge() {
        for (const auto &row : _rows)
            if (row->purgeTaget())
                row->rowSet().remove(row);
    }

private:
    void mark(const Value &target) {
        // A target has three entries. The first two find the object, and get takes them in reverse
        // order; the third names the row set.
        if (target.list().size() != 3)
            refuse(target);
        const auto object =
            MarrowenAuthorityServer::Singleton().get(convert::toText(target[1]), convert::toText(target[0]));
        const auto rowSet = object->getRowSet(convert::toText(target[2]));
        // A row set that doesn't exist has no rows to remove, so this is no error.
        if (!rowSet)
            return;
        // The coins found in the game that is being played are known to this device alone.
        const auto onlyHere = rowSet->name() == "currencies" ? rowSet->get({0}) : nullptr;
        // When nothing is held back, onlyHere is null and every row gets its mark.
        for (const auto &row : rowSet->toList())
            if (row != onlyHere) {
                row->setPurgeTaget(true);
                _rows.push_back(row);
            }
    }

    std::vector<MarrowenRowSet::Row> _rows;
};

ValueMap metaOf(const ValueMap &instruction) {
    const ValueMap meta = instruction["meta"].map();
    // All four entries are checked before the authority is called, so an incomplete instruction
    // changes no row.
    for (const char *entry : {"object", "object_id", "row_set", "key"})
        if (!meta.has(entry))
            refuse(instruction);
    return meta;
}

void define(MarrowenAuthority &authority, const ValueMap &instruction) {
    if (!instruction["rowSets"].isMap())
        refuse(instruction);
    authority.addDef(convert::toText(instruction["object"]), instruction["rowSets"].map());
}

void applyOne(const ValueMap &instruction) {
    // The name of the instruction is in the entry "0"; which of the other entries count depends on
    // it.
    const std::string name = convert::toText(instruction["0"]);
    const ValueMap data = instruction["data"].map();
    const std::string table = convert::toText(instruction["table"]);
    if (name == "update")
        MarrowenAuthorityServer::Singleton().update(metaOf(instruction), data);
    else if (name == "delete")
        MarrowenAuthorityServer::Singleton().remove(metaOf(instruction));
    else if (name == "TypeSet")
        TypeSelect::registerTable(std::make_shared<TypeTable>(table, data));
    else if (name == "TypeAppend")
        TypeSelect::append(table, data);
    else if (name == "ObjDef")
        define(MarrowenAuthorityServer::Singleton(), instruction);
    else if (name == "DeviceObjDef")
        define(MarrowenAuthorityDevice::Singleton(), instruction);
    else
        Helpers::Log("Instruction unknown " + name);
}

} // namespace

void DataInstructions::apply(const ValueMap &answer) {
    // Stays empty when the answer lists no row sets, and then nothing is purged.
    std::optional<RowSetPurger> purger;
    // Has to come before the instructions: it marks the rows that exist now, and the updates below
    // take marks away. Marked later, rows that the answer has just brought would be removed as
    // well.
    if (const Value targets = answer["rowSets"]; !targets.isNone())
        purger.emplace(targets);
    if (const Value instructions = answer["ins"]; !instructions.isNone()) {
        // A missing list is fine, but an entry of another kind is refused. Instructions run in
        // their order, and when one throws, those before it stay applied.
        if (!instructions.isList())
            refuse(instructions);
        for (const Value &instruction : instructions.list()) {
            if (!instruction.isMap())
                refuse(instruction);
            applyOne(instruction.map());
        }
    }
    if (purger)
        purger->purge();
}
