/*
 * Turns a lookup cell into the value it stands for. Lookup has lookupCell tell a cell from an
 * ordinary text or map, picks a function from the rules table by the cell's type and runs it under
 * CircleGuard. A rule gets both the value as it was given and the cell read from it, so that some
 * can hand the given value back when they find nothing. Several rules pass what they find to
 * Lookup again, so cells may be nested.
 */
#include "data/tables/ValueLookup.h"

#include "contract/GrowthFunctions.h"
#include "data/markup/CircleGuard.h"
#include "data/markup/Expressions.h"
#include "data/markup/MarrowenMLNode.h"
#include "data/tables/LocalizationLoader.h"
#include "data/tables/TypeSelect.h"
#include "engine/value/Convert.h"
#include "engine/value/Json.h"

using namespace engine;

namespace {

std::string text(const ValueMap &cell, std::string_view key, std::string_view otherwise = {}) {
    const Value *value = cell.find(key);
    return value ? convert::toText(*value) : std::string(otherwise);
}

// The map of a lookup cell; none for anything else. Most texts are told apart without being read as JSON.
Value lookupCell(const Value &value) {
    Value cell = value;
    if (value.isText()) {
        const std::string_view characters = value.text();
        const std::size_t first = characters.find_first_not_of(" \t\r\n");
        // A cheap test first: decoding is spent only on a text that opens with a brace and holds
        // the word lookup_type.
        if (first == characters.npos || characters[first] != '{' || characters.find("lookup_type") == characters.npos)
            return {};
        cell = json::decode(characters);
    }
    // The word may have stood deeper in the text, as in {"a": "lookup_type"}, so the key itself is
    // still checked after decoding.
    return cell.isMap() && cell.map().has("lookup_type") ? cell : Value();
}

Value localized(const Value &, const ValueMap &cell) {
    // A language without an entry falls back to English.
    const Value *entry = cell.find(LocalizationLoader::MyLanguageCode());
    return ValueLookup::Lookup(entry ? *entry : cell["en"]);
}

Value replaceTexts(const Value &, const ValueMap &cell) {
    std::string result = convert::toText(ValueLookup::Lookup(cell["value"]));
    for (const auto &[name, replacement] : cell["vars"].map()) {
        const std::string with = convert::toText(replacement);
        // The search goes on behind the inserted text, so a replacement that contains its own name
        // cannot loop: with "a" to "aa", "ba" becomes "baa" and ends there. An empty name would
        // match everywhere and is skipped.
        for (std::size_t at = result.find(name); !name.empty() && at != result.npos;
             at = result.find(name, at + with.size()))
            result.replace(at, name.size(), with);
    }
    return result;
}

Value fromNamingService(const Value &given, const ValueMap &cell) {
    const std::string table = text(cell, "table", "naming_service");
    const std::string name = text(cell, cell.has("lookup") ? "lookup" : "name");
    if (table == "naming_service")
        return ValueLookup::Lookup(Helpers::NamingService(name, table));
    const auto rows = TypeSelect::Select(table);
    const auto row = rows ? rows->where(text(cell, "lookup_column", "name"), "=", name)->first() : nullptr;
    return row ? (*row)[text(cell, "column", "value")] : given;
}

Value fromTable(const Value &, const ValueMap &cell) {
    const auto expression = MarrowenML::Make(text(cell, "id"));
    const auto tokens = expression->tokens();
    // The row's key is a number worked out from the expression: the progress of its first token,
    // or of the whole expression if it has no tokens.
    const auto row =
        TypeSelect::Select(text(cell, "table"), tokens.empty() ? expression->progress() : tokens[0]->progress());
    return row ? Value(row->getString(text(cell, "column"))) : Value();
}

Value progress(const Value &given, const ValueMap &cell) {
    if (!cell.has("ml"))
        return given;
    const double progress = MarrowenML::Make(text(cell, "ml"))->progress();
    // Only a function's result is rounded. In the default rounding mode halves go to the even
    // number, so 2.5 gives 2.
    return cell.has("func") ? double(std::nearbyint(float(Functions::run(cell["func"], progress)))) : progress;
}

Value affordable(const Value &given, const ValueMap &cell) {
    return cell.has("ml") ? Value(double(MarrowenML::Make(text(cell, "ml"))->canAfford())) : given;
}

Value firstAffordable(const Value &, const ValueMap &cell) {
    // The keys of "mls" are the prices. The first one met that the player can afford decides, and
    // its value is returned without another Lookup.
    for (const auto &[price, value] : cell["mls"].map())
        if (MarrowenML::Make(price)->canAfford())
            return value;
    return cell.has("default_value") ? cell["default_value"] : "";
}

Value firstAllowed(const Value &given, const ValueMap &cell) {
    if (text(cell, "expression_type") == "or")
        for (const Value &choice : cell["values"].list())
            if (!choice.map().has("_req_ml") || MarrowenML::Make(text(choice.map(), "_req_ml"))->canAfford())
                return ValueLookup::Lookup(choice);
    return given;
}

using Rule = Value (*)(const Value &given, const ValueMap &cell);
const std::map<std::string_view, Rule> rules = {
    {"localized", localized},
    {"str_replace", replaceTexts},
    {"naming_service", fromNamingService},
    {"typeSelect", fromTable},
    {"ml_progress_func", progress},
    {"ml_can_afford", affordable},
    {"ml_can_afford_value", firstAffordable},
    {"expression", firstAllowed},
};

} // namespace

Value ValueLookup::Lookup(const Value &value) {
    if (!value.isText() && !value.isMap())
        return value;
    const Value cell = lookupCell(value);
    const auto rule = rules.find(cell["lookup_type"].text());
    if (rule == rules.end())
        return value;
    Value found;
    // The rule may come back to Lookup, hence the guard around it. The result stays empty unless
    // the guard runs the function.
    CircleGuard::run(value, [&] { found = rule->second(value, cell.map()); });
    return found;
}
