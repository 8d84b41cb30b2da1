#include "gameserver/rules/Tokens.h"

#include "engine/value/Convert.h"
#include "engine/value/Json.h"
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

// Value functions as in "linear/50/25": the kind, then its numbers. Or just a number.
std::optional<double> valueFunction(std::string_view text, int level) {
    const std::string_view kind = text.substr(0, text.find('/'));
    std::vector<double> p;
    for (std::size_t slash = text.find('/'); slash != text.npos; slash = text.find('/', slash + 1)) {
        const std::string_view rest = text.substr(slash + 1);
        const auto number = engine::convert::parseNumber(rest.substr(0, rest.find('/')));
        if (!number)
            return {};
        p.push_back(*number);
    }
    if (p.empty())
        return engine::convert::parseNumber(text);
    if (kind == "set" || kind == "points")
        return p[std::size_t(std::clamp(kind == "set" ? level : level - 1, 0, int(p.size()) - 1))];
    p.resize(3);
    if (kind == "linear")
        return p[0] + p[1] * level;
    if (kind == "expo")
        return p[0] + p[1] * std::pow(level, p[2]);
    if (kind == "triangular")
        return p[0] + p[1] * 0.5 * level * (level + 1.0);
    return kind == "static" ? std::optional(p[0]) : std::nullopt;
}

std::string targetText(const Value &token) {
    const Value target = token["target"];
    return toText(target["func"].isNone() || target["type"].text() == "mlProgress" ? target : target["func"]);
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
    const double number = valueFunction(targetText(token), level).value_or(0);
    return std::isnan(number) ? 0 : std::llround(std::clamp(number, -most, most));
}

ValueList tokens::readChecked(const Value &markup) {
    if (!toText(markup).empty() && !markup.isNumber() && !decoded(markup).isList())
        throw std::invalid_argument(
            "this is neither words such as \"needs 3 wins\" or \"gives 40 coins\" nor a list of tokens");
    return read(markup);
}

void tokens::checkTarget(const Value &token) {
    if (!valueFunction(targetText(token), 1))
        notUnderstood("amount", targetText(token));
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
