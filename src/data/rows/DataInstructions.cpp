/*
 * Carries out the changes that come with a server's answer. apply walks the instructions in their
 * order, and applyOne passes each to the server's or the device's authority or to the game tables,
 * after metaOf or nameOf has checked its address. The purge of row sets frames the whole: it is
 * prepared before the first instruction and carried out after the last.
 */
#include "data/rows/DataInstructions.h"

#include "core/reporting/Logging.h"
#include "data/rows/MarrowenAuthorityDevice.h"
#include "data/rows/MarrowenAuthorityServer.h"
#include "data/tables/TypeSelect.h"
#include "engine/value/Convert.h"
#include "engine/value/Json.h"
#include "engine/value/ValueList.h"
#include "server/requests/RowSetPurger.h"

#include <stdexcept>

using namespace engine;

namespace {

[[noreturn]] void refuse(const Value &malformed) {
    throw std::runtime_error("a malformed data instruction: " + json::encode(malformed));
}

// All four entries must be there before an instruction touches a row; otherwise the missing one
// would be read as an empty value and address something else.
ValueMap metaOf(const ValueMap &instruction) {
    const ValueMap meta = instruction["meta"].map();
    for (const char *entry : {"object", "object_id", "row_set", "key"})
        if (!meta.has(entry))
            refuse(instruction);
    return meta;
}

std::string nameOf(const ValueMap &instruction, std::string_view entry) {
    // A number is a valid name too and is turned into text. Absent or empty names are refused.
    const Value name = instruction[entry];
    if (name.text().empty() && !name.isNumber())
        refuse(instruction);
    return convert::toText(name);
}

void define(MarrowenAuthority &authority, const ValueMap &instruction) {
    if (!instruction["rowSets"].isMap())
        refuse(instruction);
    authority.addDef(nameOf(instruction, "object"), instruction["rowSets"].map());
}

void keep(const ValueMap &meta) {
    const auto object =
        MarrowenAuthorityServer::Singleton().get(convert::toText(meta["object_id"]), convert::toText(meta["object"]));
    const auto rowSet = object->getRowSet(convert::toText(meta["row_set"]));
    // Takes the row's purge mark away, so this must happen before purge() runs. A row that isn't
    // there needs no keeping.
    if (const auto row = rowSet ? rowSet->find(convert::toText(meta["key"])) : nullptr)
        row->setPurgeTaget(false);
}

void applyOne(const ValueMap &instruction) {
    // The instruction's name stands under the key "0", beside its named entries.
    const std::string name = convert::toText(instruction["0"]);
    const ValueMap data = instruction["data"].map();
    if (name == "update")
        MarrowenAuthorityServer::Singleton().update(metaOf(instruction), data);
    else if (name == "delete")
        MarrowenAuthorityServer::Singleton().remove(metaOf(instruction));
    else if (name == "keep")
        keep(metaOf(instruction));
    else if (name == "TypeSet")
        TypeSelect::registerTable(std::make_shared<TypeTable>(nameOf(instruction, "table"), data));
    else if (name == "TypeAppend")
        TypeSelect::append(nameOf(instruction, "table"), data);
    else if (name == "ObjDef")
        define(MarrowenAuthorityServer::Singleton(), instruction);
    else if (name == "DeviceObjDef")
        define(MarrowenAuthorityDevice::Singleton(), instruction);
    else
        Helpers::Log("Instruction unknown " + name);
}

} // namespace

void DataInstructions::apply(const ValueMap &answer) {
    // Must exist before the instructions run, since they decide which rows survive.
    std::optional<ServerRequest::RowSetPurger> purger;
    if (const Value targets = answer["rowSets"]; !targets.isNone())
        purger.emplace(targets);
    // "ins" may be absent, and the purge still takes place. If it is there, it must be a list of
    // maps.
    if (const Value instructions = answer["ins"]; !instructions.isNone()) {
        if (!instructions.isList())
            refuse(instructions);
        for (const Value &instruction : instructions.list()) {
            if (!instruction.isMap())
                refuse(instruction);
            applyOne(instruction.map());
        }
    }
    // Reached only when no instruction threw, so a malformed answer doesn't get as far as this
    // purge.
    if (purger)
        purger->purge();
}
