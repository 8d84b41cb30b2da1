/*
 * Evaluates small formulas written as text. Both entry points split the text at its slashes into a
 * kind and parameters. run looks the kind up in a table of functions and passes x to the match,
 * while runInverse compares the kind by name and solves only the power formula. A parameter is
 * converted when a formula asks for it, so a malformed one goes unnoticed until then.
 */
#include "contract/GrowthFunctions.h"

#include "engine/value/Convert.h"
#include "engine/value/Random.h"

using namespace engine;

namespace {

class Method {
public:
    // The loop still runs when begin equals the size, so an empty text gives one empty part and
    // kind() has something to return. "set/" gives the kind and one empty parameter.
    explicit Method(const std::string &text) {
        for (std::size_t begin = 0; begin <= text.size();) {
            const std::size_t end = std::min(text.find('/', begin), text.size());
            _parts.push_back(text.substr(begin, end - begin));
            begin = end + 1;
        }
    }

    const std::string &kind() const { return _parts[0]; }
    int count() const { return int(_parts.size()) - 1; }
    double number(int parameter) const { return convert::toDouble(part(parameter)); }
    int whole(int parameter) const { return convert::toInt32(part(parameter)); }

private:
    // Parameters count from 1, since place 0 holds the kind.
    const std::string &part(int parameter) const {
        if (parameter < 1 || parameter > count())
            throw convert::Failure("\"" + kind() + "\" has no value number " + std::to_string(parameter));
        return _parts[std::size_t(parameter)];
    }

    std::vector<std::string> _parts;
};

double linear(const Method &method, const Value &x) {
    return method.number(1) + method.number(2) * convert::toDouble(x);
}

double expo(const Method &method, const Value &x) {
    return method.number(1) + method.number(2) * std::pow(convert::toDouble(x), method.number(3));
}

// "triangular/10/5" at 3 gives 3 * 4 * 0.5 * 5 + 10 = 40.
double triangular(const Method &method, const Value &x) {
    const double steps = convert::toDouble(x);
    return steps * (steps + 1) * 0.5 * method.number(2) + method.number(1);
}

double constant(const Method &method, const Value &) {
    return method.number(1);
}

// x itself is the place, so 0 throws.
double points(const Method &method, const Value &x) {
    return method.number(convert::toInt32(x));
}

// With "set/5/7/9", -2 gives 5, 1 gives 7 and 10 gives 9.
double set(const Method &method, const Value &x) {
    return method.number(std::clamp(convert::toInt32(x), 0, std::max(method.count() - 1, 0)) + 1);
}

// Widened before 1 is added, so that the largest int doesn't overflow.
double range(const Method &method, const Value &) {
    return double(Random::global().whole(method.whole(1), std::int64_t(method.whole(2)) + 1));
}

// Walks pairs of threshold and value. With "index/1/10/5/20/9/30", 6 lies between 5 and 9 and
// gives 20; 0 fits no pair, so the walk stops at the last one and gives 30.
double index(const Method &method, const Value &x) {
    if (method.count() < 2)
        return -1;
    const int wanted = convert::toInt32(x);
    int threshold = 1;
    for (; threshold + 2 <= method.count(); threshold += 2)
        if (method.whole(threshold) <= wanted && wanted < method.whole(threshold + 2))
            break;
    return method.whole(threshold + 1);
}

using Kind = double (*)(const Method &, const Value &);
const std::map<std::string_view, Kind> kinds = {
    {"linear", linear}, {"expo", expo}, {"triangular", triangular}, {"static", constant},
    {"points", points}, {"set", set},   {"range", range},           {"index", index},
};

} // namespace

double Functions::run(const Value &text, const Value &x) {
    if (text.isNumber())
        return text.number();
    const Method method(convert::toText(text));
    // A plain "12" becomes a kind that the table lacks, and is then parsed as a number.
    const auto kind = kinds.find(method.kind());
    return kind == kinds.end() ? convert::parseNumber(convert::toText(text)).value_or(0) : kind->second(method, x);
}

// "expo/10/2/2" for 60 gives ((60 - 10) / 2)^(1/2) = 5.
double Functions::runInverse(const Value &text, const Value &y) {
    const Method method(convert::toText(text));
    if (method.kind() == "expo")
        return std::pow((convert::toDouble(y) - method.number(1)) / method.number(2), 1 / method.number(3));
    const bool hasNone = method.kind() == "linear" || method.kind() == "static" || method.kind() == "points";
    return hasNone ? -1 : convert::toDouble(y);
}
