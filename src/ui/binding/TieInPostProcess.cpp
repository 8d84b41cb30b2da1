/*
 * Carries out the single steps that turn a receiver's data source into a shown value, and reads
 * them from their written form. parse or the long form fills the operation and its arguments; run
 * then switches on the operation and returns the input of the next step. The small helpers above
 * run unpack the input and throw when it has the wrong kind, which the receiver's process catches
 * for each step. A null object becomes none, which a later step may still handle.
 */
#include "ui/binding/TieInPostProcess.h"

#include "contract/GrowthFunctions.h"
#include "core/contexts/Game.h"
#include "core/time/ServerTime.h"
#include "core/values/Conversion.h"
#include "core/values/Formatting.h"
#include "data/player/User.h"
#include "data/rows/Marrowen.h"
#include "data/rows/MarrowenAuthority.h"
#include "data/tables/TypeSelect.h"
#include "data/tables/ValueLookup.h"
#include "engine/object/Register.h"
#include "engine/text/Translations.h"
#include "ui/binding/TieInTargets.h"

#include <iomanip>
#include <sstream>

using namespace engine;
using PostProcess = TieInReceiver::PostProcess;

REGISTER(TieInReceiver::PostProcess, Registered) {
    field("_operation", &PostProcess::_operation);
    field("_prop1", &PostProcess::_prop1);
    field("_prop2", &PostProcess::_prop2);
    field("_prop3", &PostProcess::_prop3);
    field("_oper1", &PostProcess::_oper1);
}

namespace {

// Null becomes none, so that the receiver leaves its object alone.
template <class T> Value loose(const std::shared_ptr<T> &object) {
    return object ? Value::of(object) : Value();
}

// Null when the value is something else.
template <class T> T *held(const Value &value) {
    const auto *object = value.as<std::shared_ptr<T>>();
    return object ? object->get() : nullptr;
}

// Turns a null into an exception with a readable reason, so that the cases in run can be single
// expressions.
template <class T> T &require(T *object, const char *what) {
    if (!object)
        throw convert::Failure(std::string("there is no ") + what);
    return *object;
}

// A pointer is found only under the type it was stored as, so a User has to be asked for
// separately from its base.
MarrowenObject &dataObject(const Value &value) {
    MarrowenObject *user = held<User>(value);
    return require(user ? user : held<MarrowenObject>(value), "data object");
}

MarrowenRowSet &rowSet(const Value &value) {
    return require(held<MarrowenRowSet>(value), "row set");
}

// Goes by the text form, so the number 5 and the text "5" both pass, while "abc" throws. The
// reference from require points into the local optional and is copied out by the return.
std::int64_t wholeNumber(const Value &value) {
    const auto number = convert::parseInteger(convert::toText(value));
    return require(number ? &*number : nullptr, "whole number");
}

bool flag(const Value &value) {
    const auto read = TieInTargets::toFlag(value);
    return require(read ? &*read : nullptr, "flag");
}

// An argument as a result: it may be a text's key or a lookup cell.
Value authored(const std::string &argument) {
    return ValueLookup::Lookup(Translations::authored(argument));
}

// The comparison is exact: the empty text, "no" and "FALSE" all count as true.
bool isTrueWord(const std::string &text) {
    return text != "0" && text != "false" && text != "False";
}

} // namespace

// The input is converted to text only in the cases that call the lambda, so objects never go
// through it needlessly.
Value PostProcess::run(const Value &input) const {
    const auto text = [&] { return convert::toText(input); };
    switch (_operation) {
    case Operation::DataSourceValue: {
        const TieInDataSource &source = require(input.as<TieInDataSource>(), "data source");
        // Going through the receiver lets it report a key that nothing fills, and keeps players'
        // texts unresolved for a Text receiver.
        return parent ? parent->read(source, _prop1) : source.getObject(_prop1);
    }
    case Operation::Wrap:
        // Only the two arguments may be text keys; the input is joined as it stands. With "(" and
        // ")" an input of 3 gives "(3)".
        return Translations::authored(_prop1) + text() + Translations::authored(_prop2);
    case Operation::MarrowenObjectToRowSet:
        return loose(dataObject(input).getRowSet(_prop1));
    case Operation::RowSetCount:
        return int(rowSet(input).count());
    case Operation::GetRowFromKey:
        // A missing player or row set is a failure, but a key without a row merely gives none.
        // RowValue turns that none into "0", so a count of something never owned can still be
        // shown.
        return loose(require(require(Game::Me().get(), "player").getRowSet(_prop1).get(), "row set").find(text()));
    case Operation::RowValue:
        return held<MarrowenRow>(input) ? held<MarrowenRow>(input)->getString(_prop1) : "0";
    case Operation::InvertBool:
        return !flag(input);
    case Operation::RowSetToRow:
        return loose(rowSet(input).find(_prop1));
    case Operation::GameDotMe:
        // Stored under the base type, because dataObject looks for that one.
        return loose<MarrowenObject>(Game::Me());
    case Operation::GetMarrowenObject:
        return loose(Marrowen::GetAuthority(Marrowen::AuthorityType::Server).get(text(), _prop1));
    case Operation::TypeSelect:
        return loose(TypeSelect::Select(_prop1, input));
    case Operation::TypeRowValue:
        return require(held<TypeRow>(input), "type row").getString(_prop1);
    case Operation::RunFunction:
        // By this step the input is the function, so its argument comes from the data source that
        // the receiver started with. The parent must be set, as process does before each run.
        return Functions::run(input,
                              require(parent->initialValue().as<TieInDataSource>(), "data source").getFloat(_prop1));
    case Operation::TimeUntil:
        // The subtraction is done in 64 bits and narrowed afterwards. For an input of 1000 at
        // server time 940 the result is 60, and TimeSince gives -60; it turns negative once the
        // moment has passed.
        return Helpers::ToInt32(std::int64_t(Helpers::ToInt32(input)) - ServerTime::get());
    case Operation::TimeSince:
        return Helpers::ToInt32(ServerTime::get() - std::int64_t(Helpers::ToInt32(input)));
    case Operation::TimeToHuman:
        return Helpers::TimeToHuman(input, 2, true);
    case Operation::BoolConditional:
        // Stricter than InvertBool: a number or a text such as "true" fails here, so ConvertToBool
        // has to come before this step for those.
        if (input.kind() != Value::Kind::Bool)
            throw convert::Failure("there is no flag");
        return authored(input.flag() ? _prop1 : _prop2);
    case Operation::IntConditional:
        // For "IntConditional GreaterThan 0 @PLAY @WAIT", an input of 3 picks @PLAY and 0 picks
        // @WAIT.
        return authored(compare(wholeNumber(input)) ? _prop2 : _prop3);
    case Operation::MultiplyBy:
        return Helpers::ConvertToSingle(input) * Helpers::ConvertToSingle(_prop1);
    case Operation::ConvertToFloat:
        return Helpers::ConvertToSingle(input);
    case Operation::ConvertToDataSource: {
        const auto source = TieInDataSource::From(input);
        // What can't become a data source is passed on unchanged and isn't a failure.
        return source ? Value(*source) : input;
    }
    case Operation::ConvertToColor:
        return input.as<Colour>() ? input : Value::of(Helpers::stringToColor(text()));
    case Operation::ConvertToInt:
        return Helpers::ToInt32(wholeNumber(input));
    case Operation::ConvertToString:
        return text();
    case Operation::ConvertToBool:
        return isTrueWord(text());
    case Operation::RowSetSum:
    case Operation::ConvertToTypeRow:
        break;
    }
    return input;
}

// The input stands on the left and _prop1 on the right, so LessThan 5 holds for inputs below 5.
// Throws if _prop1 isn't a whole number.
bool PostProcess::compare(std::int64_t number) const {
    const std::int64_t other = wholeNumber(_prop1);
    switch (_oper1) {
    case Operator::Equal:
        return number == other;
    case Operator::LessThan:
        return number < other;
    case Operator::LessThanOrEqual:
        return number <= other;
    case Operator::GreaterThan:
        return number > other;
    case Operator::GreaterThanOrEqual:
        return number >= other;
    }
    return false;
}

// The other steps need a value that was already taken out of the data source.
// TieInReceiver::problem asks this of the first step.
bool PostProcess::mayComeFirst() const {
    return _operation == Operation::DataSourceValue || _operation == Operation::GameDotMe ||
           _operation == Operation::ConvertToDataSource;
}

std::string PostProcess::toString() const {
    return std::string(enumName(_operation)) + " (" + _prop1 + " " + _prop2 + " " + _prop3 + " " +
           std::string(enumName(_oper1)) + ")";
}

std::optional<PostProcess> PostProcess::parse(std::string_view text) {
    std::istringstream stream{std::string(text)};
    std::vector<std::string> words;
    // Reading with quotes keeps 'a b' as one word and '' as an empty one, which plain splitting at
    // spaces would lose.
    for (std::string word; stream >> std::quoted(word, '\'');)
        words.push_back(word);
    const auto operation = words.empty() ? std::nullopt : parseEnum<Operation>(words[0]);
    if (!operation || enumName(*operation).empty())
        return {};

    PostProcess step;
    step._operation = *operation;
    auto argument = words.begin() + 1;
    // The operator may be left out, and Equal then stays. Asking for its exact name keeps the
    // number in "IntConditional 0 a b" from being taken for an operator.
    if (*operation == Operation::IntConditional && argument != words.end())
        if (const auto comparison = parseEnum<Operator>(*argument); comparison && enumName(*comparison) == *argument) {
            step._oper1 = *comparison;
            ++argument;
        }
    for (std::string *prop : {&step._prop1, &step._prop2, &step._prop3})
        if (argument != words.end())
            *prop = *argument++;
    // Arguments beyond the third make the whole step invalid; missing ones stay empty.
    return argument == words.end() ? std::optional(step) : std::nullopt;
}

// A map is the long form, a text the short one. A text that can't be parsed leaves out as it was.
bool FieldType<PostProcess>::read(const Value &value, FieldContext &context, PostProcess &out) {
    if (value.isMap())
        return readFields(out, value.map(), context);
    const auto step = PostProcess::parse(value.text());
    if (step)
        out = *step;
    return step.has_value();
}
