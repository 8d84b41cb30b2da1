#include "gameserver/rules/Tokens.h"

#include "contract/GrowthFunctions.h"
#include "engine/value/Convert.h"
#include "engine/value/Json.h"
#include "engine/value/Pattern.h"
#include "engine/value/ValueMap.h"

#include <algorithm>
#include <cmath>
#include <limits>
#include <optional>
#include <stdexcept>

namespace gameserver {

using engine::Value;
using engine::ValueList;
using engine::convert::toText;

namespace {

std::string targetText(const Value &token) {
    const Value target = token["target"];
    return toText(target["func"].isNone() || target["type"].text() == "mlProgress" ? target : target["func"]);
}

// Nothing for what the server refuses: a function that it doesn't know or that lacks a number, and "range" and "index".
std::optional<double> calculate(const Value &token, int level) {
    // It never goes back: that would take seconds for a long text.
    static const engine::Pattern function("^(linear|expo|triangular|static|points|set)(/[-+.0-9eE]++)++$");
    const std::string text = targetText(token);
    if (const auto number = engine::convert::parseNumber(text); number || !function.matches(text))
        return number;
    try {
        return Functions::run(text, level);
    } catch (const engine::convert::Failure &) {
        return {};
    }
}

void flatten(const Value &list, ValueList &tokens) {
    for (const Value &entry : list.list())
        entry.isList() ? flatten(entry, tokens) : tokens.add(entry);
}

Value decoded(const Value &markup) {
    return markup.isText() ? engine::json::decode(markup.text()) : markup;
}

} // namespace

ValueList tokens::read(const Value &markup) {
    ValueList tokens;
    flatten(decoded(markup), tokens);
    return tokens;
}

std::int64_t tokens::target(const Value &token, int level) {
    constexpr double most = std::numeric_limits<std::int32_t>::max();
    const double number = calculate(token, level).value_or(0);
    return std::isnan(number) ? 0 : std::llround(std::clamp(number, -most, most));
}

ValueList tokens::readChecked(const Value &markup) {
    if (!toText(markup).empty() && !markup.isNumber() && !decoded(markup).isList())
        throw std::invalid_argument(
            "this is neither words such as \"needs 3 wins\" or \"gives 40 coins\" nor a list of tokens");
    return read(markup);
}

void tokens::checkTarget(const Value &token) {
    if (!calculate(token, 1))
        notUnderstood("amount", targetText(token));
}

void tokens::checkAmount(const Value &token, int level) {
    const auto count = calculate(token, level);
    // What is held as another number is a fraction, or too large.
    if (!count || *count < 0 || *count != double(target(token, level)))
        notUnderstood(level == 1 ? "amount" : "amount at level " + std::to_string(level) + " of", targetText(token));
}

void tokens::checkCell(const Value &token) {
    if (!token["rowSet"].isText() || !token["column"].isText() ||
        !(token["rowKey"].isText() || token["rowKey"].isNumber()))
        notUnderstood("cell", token);
}

void tokens::notUnderstood(std::string_view what, const Value &value) {
    throw std::invalid_argument("the server doesn't understand the " + std::string(what) + " \"" + toText(value) + '"');
}

} // namespace gameserver
