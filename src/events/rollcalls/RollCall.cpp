/*
 * Decides whether one table row may pop up, shows it, and reports back through one of two
 * callbacks. An attempt first checks the row's own conditions, then asks the server if the row has
 * limits, and call() shows what the row names. Every way out goes through end(), which empties
 * both callbacks, so whatever reports later finds nothing to run. The object must be held by a
 * shared_ptr, because pending answers and dialogs keep it alive through shared_from_this.
 */
#include "events/rollcalls/RollCall.h"

#include "core/creation/Creation.h"
#include "core/states/Continuation.h"
#include "data/markup/MarrowenMLNode.h"
#include "data/tables/TypeRow.h"
#include "engine/base/Static.h"
#include "events/rollcalls/RollCallModal.h"
#include "server/commands/catalogue/EventCommands.h"
#include "ui/modals/OpenModal.h"

using namespace engine;

static Static<std::map<std::string, int>> SessionsPops; // showings since the program started, by key
static Static<std::map<std::string, RollCall::Kind>> kinds;

std::map<std::string, RollCall::Kind> &RollCall::Kinds() {
    return *kinds;
}

RollCall::RollCall(std::shared_ptr<TypeRow> row)
    : _row(std::move(row)), _callData(_row->getJsonDictionary("roll_call_data").map()) {}

int RollCall::priority() const {
    // A priority in the call data wins over the row's own column.
    return _callData.has("priority") ? reading::integer(_callData["priority"]) : _row->getInt("priority");
}

std::string RollCall::getKey() const {
    return std::to_string(_row->id());
}

bool RollCall::isAvailable() const {
    return _row->getMML("active")->canAfford();
}

void RollCall::dispose() {
    // Emptied before the object is destroyed: its going would otherwise count as the player being
    // done and run the callback.
    _continueCallback = _callCallback = nullptr;
    if (_shownObject)
        _shownObject->destroy();
}

// --- Whether it shows ---

void RollCall::rollCallAttempt(const Object &rollCallObject, Action callback, Action callCallback) {
    _locationObject = rollCallObject;
    _continueCallback = std::move(callback);
    _callCallback = std::move(callCallback);
    if (!isAvailable() || isHeldBack())
        return end(_continueCallback);
    if (!hasLimits())
        return call();
    ServerBase::RollCall(_row->id(), [self = shared_from_this()](const ServerRequest::Ref &request) {
        // An empty callback means that dispose() came before the answer, which is then ignored.
        if (self->_continueCallback)
            request->succeeded() ? self->call() : self->end(self->_continueCallback);
    });
}

bool RollCall::isHeldBack() const {
    const int most = _row->getInt("max_roll_calls_session");
    // With a limit of 2, the third attempt finds a count of 2 and is held back. Limits of 0 and
    // below hold nothing back here.
    return (most > 0 && (*SessionsPops)[getKey()] >= most) || !_row->getMML("req_ml")->canAfford();
}

bool RollCall::hasLimits() const {
    // Pairs each column with the value that means no limit. A cooldown_time of 60 differs from 0,
    // so the server is asked.
    constexpr std::pair<const char *, int> unlimited[] = {{"cooldown_time", 0},     {"force_time", -1},
                                                          {"cooldown_attempts", 0}, {"force_attempts", -1},
                                                          {"max_roll_calls", -1},   {"max_roll_calls_session", -1}};
    return std::ranges::any_of(unlimited, [&](const auto &none) { return _row->getInt(none.first) != none.second; });
}

// --- Showing ---

void RollCall::call() {
    ++(*SessionsPops)[getKey()];
    // Set before show(), which hands this data to the dialog.
    _callData.set("row_id", _row->id());
    if (show())
        return;
    log::error("Roll call " + getKey() + " names nothing that can be shown");
    // Goes on as if held back, so that a bad row doesn't stop those after it.
    end(_continueCallback);
}

bool RollCall::show() {
    const auto self = shared_from_this();
    const Action done = [self] { self->end(self->_callCallback); };
    const auto named = [this](std::string_view key) { return reading::as<std::string>(_callData[key]); };
    const auto type = parseEnum<RollCallTypes>(_row->getString("roll_call_type"));

    if (type == RollCallTypes::Make && kinds->contains(named("class"))) {
        watch(kinds->at(named("class"))(_callData, done, _locationObject));
        return true;
    }
    if (type == RollCallTypes::Prefab) {
        _shownObject = Helpers::CreateSceneObject(named("prefab"));
        const auto modal = _shownObject ? _shownObject->component<RollCallModal>() : nullptr;
        if (modal) {
            watch(_shownObject);
            modal->init(_callData, done, _locationObject);
        } else if (_shownObject) {
            // A prefab without a RollCallModal could never report that it is done.
            _shownObject->destroy();
        }
        // init() may have finished at once and taken its object with it. The emptied _callCallback
        // tells that apart from a failure.
        return _shownObject.exists() || !_callCallback;
    }
    if (type == RollCallTypes::PrefabKey && OpenModal::Find(named("prefab_key"))) {
        MonoModal::Make([done](const Ref<MonoModal> &modal) { modal->then(nobody, done); }, named("prefab_key"));
        return true;
    }
    return false;
}

// A dialog that goes without a word is done too.
void RollCall::watch(const Object &shown) {
    _shownObject = shown;
    // Without an object there is nothing to watch, and only `done` can end the roll call.
    if (shown)
        Continuation::Make(*shown, nobody, [self = shared_from_this()] { self->end(self->_callCallback); });
}

void RollCall::end(Action &with) {
    // `with` is one of the two fields cleared next, so it is moved out first. Clearing before the
    // call also lets the callback start another attempt without losing its new callbacks.
    const Action next = std::move(with);
    _continueCallback = _callCallback = nullptr;
    if (next)
        next();
}
