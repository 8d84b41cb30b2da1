/*
 * Shows one value of a dispatched data source on its own object. The receiver registers once with
 * its dispatcher; each dispatch then reaches run, which stores the source and calls tick, and tick
 * may repeat on a timer. From there fill sends the source through process, either a plain read by
 * key or the chain of steps, and hands the result to TieInTargets. Failures end in report and
 * don't reach the dispatcher.
 */
#include "ui/binding/TieInReceiver.h"

#include "core/config/Config.h"
#include "core/reporting/Logging.h"
#include "core/time/TickingTimer.h"
#include "data/tables/ValueLookup.h"
#include "engine/base/StackTrace.h"
#include "engine/base/Static.h"
#include "engine/object/Register.h"
#include "engine/object/Waiting.h"
#include "ui/binding/TieInDispatcher.h"
#include "ui/binding/TieInPostProcess.h"
#include "ui/binding/TieInTargets.h"

#include <set>

using namespace engine;

REGISTER(TieInReceiver, Component) {
    field("dispatcher", &TieInReceiver::dispatcher);
    field("_applyTo", &TieInReceiver::_applyTo);
    field("_postProcesses", &TieInReceiver::_postProcesses);
    field("_refreshRate", &TieInReceiver::_refreshRate);
    field("_datasourceKey", &TieInReceiver::_datasourceKey);
}

// A player's row has a column only when it was written.
static bool lacks(const TieInDataSource &dataSource, std::string_view key) {
    // With a player's row present, an absent column may just be unwritten, so nothing counts as
    // lacking then.
    return !dataSource.marrowenRow() && !dataSource.hasColumn(key);
}

TieInReceiver::TieInReceiver() = default;
TieInReceiver::~TieInReceiver() = default;

void TieInReceiver::created() {
    // One that comes after the first dispatch, in a template that was added later, finds its dispatcher by itself.
    const Ref<TieInDispatcher> source = ownDispatcher();
    // A receiver that names its dispatcher needn't lie below it, where the search could find it,
    // so it registers right away. Any other waits for the first dispatch, unless that has already
    // happened.
    if (source && (dispatcher || (source->lastDataSource() && source->serves(this))))
        addListener(source);
}

void TieInReceiver::destroyed() {
    // The timer's callback holds a bare pointer to this receiver, so it has to stop here.
    if (_timer)
        _timer->dispose();
}

Ref<TieInDispatcher> TieInReceiver::ownDispatcher() const {
    return dispatcher ? dispatcher : object().componentAbove<TieInDispatcher>();
}

void TieInReceiver::addListener(const Ref<TieInDispatcher> &source) {
    // The dispatcher may offer itself on every dispatch; the flag keeps the receiver from being
    // registered, and then filled, more than once. A null source leaves the flag down, so a later
    // call can still succeed.
    if (source && !std::exchange(_listening, true))
        source->register_(this, [this](const TieInDataSource &dataSource) { run(dataSource); });
}

void TieInReceiver::run(const TieInDataSource &dataSource) {
    if (_refreshRate > 0) {
        // Without this, each new dispatch would add another timer beside the old one.
        if (_timer)
            _timer->dispose();
        _timer = TickingTimer::Make(this, _refreshRate, [this] { tick(); });
    }
    _initialValue = dataSource;
    tick();
}

// Starts again from the stored source, not from the last result, so changed rows and steps such as
// TimeUntil show their new values.
void TieInReceiver::tick() {
    fill(Value(_initialValue));
}

void TieInReceiver::fill(const Value &value) {
    // Reported but not the end: a chain that starts with GameDotMe works without any input.
    if (value.isNone())
        report("NULL value initial input for Tie In Custom", Helpers::LogDefault);
    try {
        const Value result = process(value);
        // A text may be a player's. Those that aren't were resolved where they were read.
        if (!result.isNone())
            TieInTargets::apply(_applyTo, object(), result.isText() ? result : ValueLookup::Lookup(result));
    } catch (const TieInTargets::Mistake &mistake) {
        report(mistake.what(), Helpers::LogTieInReceiver);
    } catch (const std::exception &failure) {
        const std::string what = failure.what();
        const bool inFull = Helpers::isLogged(Helpers::LogTieInReceiver);
        report(inFull ? "Message:\n" + what + "\nStackTrace:\n" + thrownStack() : what, Helpers::LogTieInReceiver);
    }
}

Value TieInReceiver::process(Value value) {
    if (_postProcesses.empty()) {
        const auto *dataSource = value.as<TieInDataSource>();
        // Without steps, an object named "title" reads the key "title", unless the setting is on
        // and a key of its own is given.
        const bool hasOwnKey = Config::SimplifiedTieInReceivers && !_datasourceKey.empty();
        return dataSource ? read(*dataSource, hasOwnKey ? _datasourceKey : object().name()) : Value();
    }
    for (PostProcess &step : _postProcesses)
        try {
            // DataSourceValue and RunFunction reach back to the receiver through this.
            step.parent = this;
            // If the step throws, value keeps what it was and the chain goes on. With
            // "DataSourceValue name, ConvertToInt, Wrap '(' ')'" and the name "abc", the middle
            // step fails and the result is "(abc)".
            value = step.run(value);
        } catch (const std::exception &failure) {
            report("Failed to executed custom tie in: " + std::string(object().name()) +
                       "\nParent: " + step.toString() + "\nException: " + failure.what(),
                   Helpers::LogTieInReceiver);
        }
    return value;
}

Value TieInReceiver::read(const TieInDataSource &dataSource, std::string_view key) {
    // The check waits a frame, so that keys added right after the dispatch still count. By then
    // the receiver may be gone and the caller's key too, hence the Ref and the copied string.
    if (lacks(dataSource, key))
        nextFrame([self = Ref(this), key = std::string(key)] {
            if (self)
                self->reportIfEmpty(key);
        });
    return _applyTo == ApplyTo::Text ? dataSource.getPlain(key) : dataSource.getObject(key);
}

// What stays hidden needs no data, and some screens are filled in several steps.
void TieInReceiver::reportIfEmpty(const std::string &key) const {
    const auto *last = _initialValue.as<TieInDataSource>();
    if (last && lacks(*last, key) && object().isActive())
        report("nothing fills the key " + key + " of " + std::string(ownDispatcher()->object().name()),
               Helpers::LogTieInReceiver);
}

// A player who asked for the whole log gets every failure. Otherwise one line tells of all cells of a list.
void TieInReceiver::report(std::string message, std::string_view group) const {
    static Static<std::set<std::string>> told;
    if (Helpers::isLogged(group))
        return Helpers::LogError(message, group);
    // Kind of target and object name form the key for telling only once. Fifty cells whose "title"
    // fails give one warning, and a different failure under the same key stays quiet as well.
    const std::string receiver =
        "The " + std::string(enumName(_applyTo)) + " receiver \"" + std::string(object().name()) + "\" failed: ";
    std::ranges::replace(message, '\n', ' ');
    if (told->insert(receiver).second)
        log::warning(receiver + message);
}

// Describes the first trouble found in the setup, worded to follow the receiver's name; empty when
// there is none.
std::string TieInReceiver::problem() const {
    if (const std::string_view target = TieInTargets::missing(_applyTo, object()); !target.empty())
        return "needs " + std::string(target) + " on its object";
    if (!_postProcesses.empty() && !_postProcesses.front().mayComeFirst())
        return "begins with a step that can't take a data source";
    if (!_datasourceKey.empty() && !Config::SimplifiedTieInReceivers)
        return "goes by its object's name or the step DataSourceValue, never by _datasourceKey";
    return {};
}
