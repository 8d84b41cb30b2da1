#include "gameserver/rules/Amount.h"

#include "engine/value/Convert.h"
#include "engine/value/Json.h"
#include "engine/value/ValueList.h"

#include <algorithm>
#include <cmath>

namespace gameserver {

using engine::Value;

namespace {

// Value functions as in "linear/50/25": the kind, then its numbers.
double valueFunction(std::string_view text, int level) {
    const std::string_view kind = text.substr(0, text.find('/'));
    std::vector<double> p;
    for (std::size_t slash = text.find('/'); slash != text.npos; slash = text.find('/', slash + 1)) {
        const std::string_view rest = text.substr(slash + 1);
        p.push_back(engine::convert::parseNumber(rest.substr(0, rest.find('/'))).value_or(0));
    }
    if (p.empty())
        return engine::convert::parseNumber(text).value_or(0);
    if (kind == "set" || kind == "points")
        return p[std::size_t(std::clamp(kind == "set" ? level : level - 1, 0, int(p.size()) - 1))];
    p.resize(3);
    if (kind == "linear")
        return p[0] + p[1] * level;
    if (kind == "expo")
        return p[0] + p[1] * std::pow(level, p[2]);
    if (kind == "triangular")
        return p[0] + p[1] * 0.5 * level * (level + 1);
    return p[0]; // "static"
}

std::int64_t readCount(const Value &target, int level) {
    if (target.isMap())
        return std::llround(valueFunction(engine::convert::toText(target["func"]), level));
    return std::llround(engine::convert::parseNumber(engine::convert::toText(target)).value_or(0));
}

} // namespace

std::vector<Amount> readAmounts(const Value &tokens, int level) {
    std::vector<Amount> amounts;
    for (const Value &token : (tokens.isText() ? engine::json::decode(tokens.text()) : tokens).list())
        if (token["type"].text() == "cell")
            amounts.push_back({engine::convert::toText(token["rowSet"]), engine::convert::toText(token["rowKey"]),
                               engine::convert::toText(token["column"]), readCount(token["target"], level)});
    return amounts;
}

} // namespace gameserver
