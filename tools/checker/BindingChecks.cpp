/*
 * Checks how templates are bound to data. checkReceiver asks whether a receiver is served by a
 * dispatcher and can do its work; it needs nothing but the template. checkDataNames compares the
 * keys, tables, row sets and columns that receivers and tray fillers name with those learned from
 * the sources, and is silent when none were learned. An empty name counts as not set and isn't
 * reported.
 */
#include "engine/object/SceneObject.h"
#include "engine/value/Enum.h"
#include "tools/checker/Checks.h"
#include "tools/checker/DataNames.h"
#include "ui/binding/TieInDispatcher.h"
#include "ui/binding/TieInReceiver.h"
#include "ui/lists/MonoTrayFiller.h"

#include <algorithm>

using namespace engine;

namespace {

// With no dispatcher above it, its template may be a part of another that has one.
bool isLeftOut(const Ref<TieInReceiver> &receiver) {
    // A receiver that has its dispatcher is fine, and one for which ownDispatcher() finds none
    // isn't counted as left out either.
    if (receiver->dispatcher || !receiver->ownDispatcher())
        return false;
    // The search starts at the outermost dispatcher and takes in those below it, since one further
    // up or in another branch may serve the receiver. A single one that does is enough.
    const auto outermost = receiver->object().outermostComponent<TieInDispatcher>();
    return std::ranges::none_of(outermost->object().componentsBelow<TieInDispatcher>(true),
                                [&](const auto &dispatcher) { return dispatcher->serves(receiver); });
}

// Like the two checks after it, this uses dataNames() without a test for null, so it may run only
// behind the test in checkDataNames.
void checkTable(const AuthoredComponent &authored, const std::string &field, const std::string &name) {
    if (!name.empty() && !dataNames()->tables().contains(name))
        authored.complain(field, "there is no table " + name);
}

void checkRowSet(const AuthoredComponent &authored, const std::string &field, const std::string &name) {
    if (!name.empty() && !dataNames()->rowSets().contains(name))
        authored.complain(field, "gameserver/objects.json has no row set " + name);
}

void checkKey(const AuthoredComponent &authored, const std::string &field, std::string_view key) {
    if (!key.empty() && !dataNames()->isFilled(key))
        authored.complain(field, "nothing fills the key " + std::string(key));
}

// A step is written as "RowValue (amount  Equal)".
void checkStep(const AuthoredComponent &authored, std::string_view step) {
    const std::string field = "_postProcesses";
    // In "RowValue (amount  Equal)" the bracket is found at 8 with its space, so the operation is
    // "RowValue", the rest "amount  Equal)" and the name, up to the first space, "amount".
    const std::size_t open = step.find(" (");
    const std::string_view operation = step.substr(0, open), rest = step.substr(open + 2);
    const std::string name(rest.substr(0, rest.find(' ')));
    // The operation decides what sort of name stands in the brackets: a key, a row set or a table.
    // Steps with other operations pass unchecked.
    if (operation == "DataSourceValue" || operation == "RowValue" || operation == "TypeRowValue")
        checkKey(authored, field, name);
    else if (operation == "MarrowenObjectToRowSet" || operation == "GetRowFromKey")
        checkRowSet(authored, field, name);
    else if (operation == "TypeSelect")
        checkTable(authored, field, name);
}

void checkReceiverKeys(const AuthoredComponent &authored, const TieInReceiver &receiver) {
    const ValueList steps = fieldOf(receiver, "_postProcesses").list();
    for (const Value &step : steps)
        checkStep(authored, step.text());
    // Without steps the name of the object itself is the key, so an object "coins" needs something
    // that fills "coins". No field holds that name, hence the empty one in the complaint.
    if (steps.empty())
        checkKey(authored, "", receiver.object().name());
}

// _tableName holds the name of a table or of a row set, depending on _fillType, and is looked up
// among the one or the other.
void checkFiller(const AuthoredComponent &authored, const MonoTrayFiller &filler) {
    const std::string table(fieldOf(filler, "_tableName").text());
    const bool isTable = fieldOf(filler, "_fillType").text() == "TypeTable";
    if (isTable)
        checkTable(authored, "_tableName", table);
    else
        checkRowSet(authored, "_tableName", table);
    // For a row set this stays null. Its columns aren't known as a list, so checkColumn then
    // treats their names as keys that something has to fill.
    const DataNames::Names *columns = isTable ? dataNames()->columnsOf(table) : nullptr;
    const auto checkColumn = [&](const std::string &field, std::string_view column) {
        if (columns && !column.empty() && !columns->contains(column))
            authored.complain(field, "the table " + table + " has no column " + std::string(column));
        else if (!columns)
            checkKey(authored, field, column);
    };
    checkColumn("_sortColumn", fieldOf(filler, "_sortColumn").text());
    // Each filter names a column of its own, and each wrong one is reported by itself.
    for (const Value &filter : fieldOf(filler, "_whereFilters").list())
        checkColumn("_whereFilters", filter["_column"].text());
}

} // namespace

void checkReceiver(const AuthoredComponent &authored) {
    const Ref<TieInReceiver> receiver = castComponent<TieInReceiver>(authored.component());
    if (!receiver)
        return;
    // An empty text means that all is well. The receiver is asked for its own problem only if it
    // isn't left out, so there is one complaint at most. The texts start with a verb because the
    // message puts the kind of receiver before them.
    const std::string problem = isLeftOut(receiver) ? "is in no dispatcher's _receivers" : receiver->problem();
    if (!problem.empty())
        authored.complain("_applyTo", "this " + std::string(enumName(receiver->applyTo())) + " receiver " + problem);
}

void checkDataNames(const AuthoredComponent &authored) {
    // Null when the checker was started without sources. This test guards all the checks of names
    // above.
    if (!dataNames())
        return;
    if (const Ref<TieInReceiver> receiver = castComponent<TieInReceiver>(authored.component()))
        checkReceiverKeys(authored, *receiver);
    else if (const Ref<MonoTrayFiller> filler = castComponent<MonoTrayFiller>(authored.component()))
        checkFiller(authored, *filler);
}
