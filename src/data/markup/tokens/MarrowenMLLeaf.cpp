/*
 * Builds the token that a map describes and gives it what the kinds share: a target, a comparison
 * with it and reports of change. Make chooses the class by "type", and the constructor reads the
 * operator and a plain target in advance, while other targets go through getSpecial whenever they
 * are needed. The kinds' listeners call sendProgress, which raises onProgress on the token and
 * then on its node, and slows down while changes keep coming.
 */
#include "data/markup/tokens/MarrowenMLLeaf.h"

#include "contract/GrowthFunctions.h"
#include "core/reporting/Logging.h"
#include "core/time/ServerTime.h"
#include "data/markup/CircleGuard.h"
#include "data/markup/MarrowenMLExpression.h"
#include "data/markup/tokens/MarrowenMLLeafAbstract.h"
#include "data/markup/tokens/MarrowenMLLeafCell.h"
#include "data/markup/tokens/MarrowenMLLeafChanceDrop.h"
#include "data/markup/tokens/MarrowenMLLeafMethod.h"
#include "data/markup/tokens/MarrowenMLLeafRow.h"
#include "data/markup/tokens/MarrowenMLLeafRowSet.h"
#include "data/markup/tokens/MarrowenMLLeafTime.h"
#include "data/markup/tokens/MarrowenMLLeafTimeUnlock.h"
#include "data/rows/MarrowenObject.h"
#include "data/rows/Reading.h"
#include "data/tables/TypeSelect.h"
#include "data/tables/ValueLookup.h"
#include "engine/object/Waiting.h"
#include "engine/value/Convert.h"

#include <cmath>
#include <map>

using namespace engine;

namespace {

using Maker = std::shared_ptr<MarrowenMLLeaf> (*)(const ValueMap &data, const MarrowenMLLeaf::Scope &scope);

// Gives the constructors one common signature, so that plain function pointers can stand in the
// table below.
template <class Leaf> std::shared_ptr<MarrowenMLLeaf> make(const ValueMap &data, const MarrowenMLLeaf::Scope &scope) {
    return std::make_shared<Leaf>(data, scope);
}

const std::map<std::string_view, Maker> kinds = {
    {"cell", make<MarrowenMLLeafCell>},
    {"rowSet", make<MarrowenMLLeafRowSet>},
    {"row", make<MarrowenMLLeafRow>},
    {"time", make<MarrowenMLLeafTime>},
    {"timeUnlock", make<MarrowenMLLeafTimeUnlock>},
    {"chanceDrop", make<MarrowenMLLeafChanceDrop>},
    {"expression", make<MarrowenMLExpression>},
    {"method", make<MarrowenMLLeafMethod>},
    {"abstract", make<MarrowenMLLeafAbstract>},
};

double number(const Value &value) {
    return reading::number(value).value_or(0);
}

// Near follows the floating-point rounding mode, which by default takes halves to the even
// neighbour: 2.5 becomes 2 and 3.5 becomes 4. Without one of the three roundings the number keeps
// its fraction.
double rounded(double number, MarrowenML::Rounding rounding) {
    switch (rounding) {
    case MarrowenML::Rounding::Near:
        return std::nearbyint(number);
    case MarrowenML::Rounding::Floor:
        return std::floor(number);
    case MarrowenML::Rounding::Ceil:
        return std::ceil(number);
    default:
        return number;
    }
}

} // namespace

// The result may be null, so callers have to test it.
std::shared_ptr<MarrowenMLLeaf> MarrowenMLLeaf::Make(const ValueMap &data, const Scope &scope) {
    const std::string type = convert::toText(data["type"]);
    const auto kind = kinds.find(type);
    if (kind != kinds.end())
        return kind->second(data, scope);
    Helpers::Log("Invalid Token Type: " + type);
    return nullptr;
}

MarrowenMLLeaf::MarrowenMLLeaf(ValueMap data, Scope scope)
    : _data(std::move(data)), _scope(std::move(scope)), _hasReq(_data.has("req")), _hasRelative(_data.has("relative")) {
    const std::string operation = text("operator");
    // Operators that only make sense for paying, such as "+", end as None, for which compare is
    // false whatever the progress.
    _comparison = operation == ">"    ? Comparison::More
                  : operation == ">=" ? Comparison::AtLeast
                  : operation == "<"  ? Comparison::Less
                  : operation == "<=" ? Comparison::AtMost
                  : operation == "="  ? Comparison::Equal
                                      : Comparison::None;
    readTarget();
}

// Must run after each change to _data, or target() goes on with the old number. An absent target
// is a fixed 0; an empty _fixedTarget sends target() through getSpecial.
void MarrowenMLLeaf::readTarget() {
    const Value *target = _data.find("target");
    // A text that is no number may be a lookup, whose answer changes.
    if (!target)
        _fixedTarget = 0;
    else if (target->isMap())
        _fixedTarget.reset();
    else
        _fixedTarget = reading::number(*target);
}

void MarrowenMLLeaf::setData(std::string_view key, const Value &value) {
    // Writing without this copy would also change the map for others that share it. The operator,
    // and whether there is a requirement or a baseline, stay as the constructor read them.
    _data = _data.deepCopy();
    _data.set(key, value);
    readTarget();
}

void MarrowenMLLeaf::removeData(std::string_view key) {
    _data = _data.deepCopy();
    _data.remove(key);
    readTarget();
}

MarrowenML::Node MarrowenMLLeaf::req() const {
    if (!_hasReq)
        return nullptr;
    const Value req = _data["req"];
    // A requirement that isn't a list is replaced by an empty one, so the caller gets an
    // expression in either case.
    return MarrowenML::Make(req.isList() ? req : Value(ValueList()));
}

// Needs _hasReq, since req() is null without it; isActive tests that first. The guard is there
// because a requirement can lead back to this same token.
bool MarrowenMLLeaf::meetsReq() const {
    bool isMet = true; // a mistake in the requirement makes no price go away
    CircleGuard::run(_data, [&] { isMet = req()->canAfford(); });
    return isMet;
}

double MarrowenMLLeaf::relativeProgress() {
    const auto row = relativeRow();
    return row ? row->getDouble("value") : 0;
}

std::shared_ptr<MarrowenRow> MarrowenMLLeaf::relativeRow() {
    const Who object = who();
    const auto rowSet = object ? (*object)["marrowen_ml_relative"] : nullptr;
    // Asking for a baseline that was not recorded yet creates its row.
    return rowSet ? rowSet->getOrCreate({text("relative")}) : nullptr;
}

std::string MarrowenMLLeaf::typeValue(std::string_view column) {
    const auto row = TypeSelect::Select(text("rowSet"), rowKeyText());
    return row ? row->getString(column) : std::string();
}

bool MarrowenMLLeaf::canAfford() {
    return compare(progress());
}

// Works out the target anew for the one comparison made. With 10 against a target of 10, ">=" and
// "<=" hold while ">" and "<" don't; "=" wants the two doubles exactly equal.
bool MarrowenMLLeaf::compare(double progress) {
    switch (_comparison) {
    case Comparison::More:
        return progress > target();
    case Comparison::AtLeast:
        return progress >= target();
    case Comparison::Less:
        return progress < target();
    case Comparison::AtMost:
        return progress <= target();
    case Comparison::Equal:
        return progress == target();
    default:
        return false;
    }
}

// The baseline is added after multiplying, so it isn't scaled, and rounding comes last. A target
// of 2.5 with multiplier 3 and baseline 4 is 11.5, which Floor makes 11 and Ceil 12.
double MarrowenMLLeaf::target() {
    const double asked = _fixedTarget ? *_fixedTarget : number(getSpecial(_data["target"]));
    return rounded(asked * double(_scope->multiplier) + relativeOffset(), _scope->rounding);
}

std::string MarrowenMLLeaf::text(std::string_view key) const {
    return convert::toText(_data[key]);
}

std::string MarrowenMLLeaf::rowKeyText() {
    const Value *key = _data.find("rowKey");
    if (!key)
        key = _data.find("typeRow");
    // Text is returned as it stands, because getSpecial turns plain values into numbers and a name
    // would be lost.
    if (!key || key->isText())
        return key ? std::string(key->text()) : std::string();
    return convert::toText(getSpecial(*key));
}

// Plain values become numbers, with 0 for what can't be read as one. A map is told apart by its
// "type", and one that no branch knows ends as 0 too.
Value MarrowenMLLeaf::getSpecial(const Value &cell) {
    const Value value = ValueLookup::Lookup(cell);
    if (!value.isMap() || !value.map().has("type"))
        return number(value);
    const ValueMap special = value.map();
    const std::string type = convert::toText(special["type"]);
    if (type == "var")
        return number(vars()[std::size_t(convert::toInt32(special["index"]))]);
    if (type == "func" || type == "function")
        return Functions::run(special["func"], funcLevel());
    // Moves on with the clock: at time 1000 an offset of 60 gives 1060, and ten units later 1070.
    // This works because readTarget never fixes a target that is a map.
    if (type == "time")
        return double(ServerTime::Now()) + convert::toInt32(special["offset"]);
    if (type == "mlProgress")
        return progressOf(special);
    if (type == "weightedRandom") {
        auto table = TypeSelect::Select(convert::toText(special["table"]));
        // A condition is a list of column, operator and value, and its value may itself be
        // special. Once the table is null the remaining conditions are skipped.
        for (const Value &condition : special["where"].list())
            if (table)
                table = table->where(convert::toText(condition[0]), convert::toText(condition[1]),
                                     convert::toText(getSpecial(condition[2])));
        // The draw isn't kept here, so a second call may answer with another row.
        const auto row = table ? table->weightedRandom(convert::toText(special["column"])) : nullptr;
        return row ? row->id() : 0;
    }
    // The first matching row wins, and its column is returned as text, which target() then reads
    // as a number. Without a match control falls through to the 0 at the end.
    if (type == "lookup") {
        const Who object = who();
        const auto rowSet = object ? (*object)[convert::toText(special["rowSet"])] : nullptr;
        if (rowSet)
            for (const auto &row : *rowSet)
                if (row->getString(convert::toText(special["lookupColumn"])) == convert::toText(special["value"]))
                    return row->getString(convert::toText(special["returnColumn"]));
    }
    return 0;
}

// The first such value builds the expression that serves all later ones.
Value MarrowenMLLeaf::progressOf(const ValueMap &special) {
    double progress = 0;
    CircleGuard::run(special, [&] {
        if (!_targetMLProgress) {
            const ML inner = MarrowenML::Make(convert::toText(special["ml"]));
            inner->onProgress.listen(this, [this](const ML &) { targetMlModified(); });
            inner->activateEvents(0);
            // Stored as the last step, so that a build which throws midway leaves the member empty
            // and the next call begins again.
            _targetMLProgress = inner;
        }
        progress = _targetMLProgress->progress();
    });
    if (special.has("func"))
        progress = Functions::run(special["func"], progress);
    // The result is a whole number of at least 1: 0.3 and 0 both give 1, and 2.4 gives 2. Going
    // through float, whole numbers above 16777216 may come out slightly changed.
    const double whole = std::nearbyint(float(progress));
    return whole <= 0 ? 1 : whole;
}

// Tells the node and then the token's own callback that the target moved, which is separate from a
// report of progress. Either callback may be unset.
void MarrowenMLLeaf::targetMlModified() {
    if (_scope->node && _scope->node->onTargetChanged)
        _scope->node->onTargetChanged();
    if (onTargetChanged)
        onTargetChanged();
}

void MarrowenMLLeaf::report() {
    // shared_from_this needs a shared owner, so no report may be made from a constructor.
    onProgress.raise(shared_from_this());
    if (_scope->node)
        _scope->node->onProgress.raise(_scope->node->shared_from_this());
}

// The first change is told at once. Then the token looks again only after each interval, until one passes without a
// change.
void MarrowenMLLeaf::sendProgress() {
    report();
    // Without an interval, changes are reported as they come and the listeners stay. While a
    // follow-up is pending, the flag keeps a second timer from being started.
    if (eventFrequency() <= 0 || _eventsTemporarilyOff || _disposed)
        return;
    _offProgress = progress();
    _eventsTemporarilyOff = true;
    removeEventListeners();
    after(eventFrequency(), this, [this] { followUp(); });
}

void MarrowenMLLeaf::followUp() {
    if (_disposed)
        return;
    // If 5 was noted at the pause and 8 is found now, 8 is reported and noted; 8 again at the next
    // look brings the listeners back. A value that changed and returned between two looks goes
    // unnoticed.
    const double now = progress();
    if (now == _offProgress) {
        _eventsTemporarilyOff = false;
        addEventListeners();
        return;
    }
    after(eventFrequency(), this, [this] { followUp(); });
    _offProgress = now;
    report();
}

// The inner expression was built here and its listener holds a bare pointer to this token, so it
// is disposed of together with the token.
void MarrowenMLLeaf::dispose() {
    if (_targetMLProgress)
        _targetMLProgress->dispose();
    MarrowenML::dispose();
}

// For operations that a kind can't answer; it throws, so overrides that return a value need no
// return after it.
void MarrowenMLLeaf::refuse(std::string_view operation) const {
    throw std::logic_error("NotImplementedException: a token of type " + text("type") + " has no " +
                           std::string(operation));
}
