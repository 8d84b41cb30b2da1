/*
 * Starts all operations of one layer and counts them down as they end. Each gets an end function,
 * which it must call once, now or later; one that neither calls it nor throws holds the layer
 * open. _syncronous decides when the callback for the next step comes: if set, right after the
 * start of the operations, otherwise after the last has ended.
 */
#include "core/start/BootStrapLayer.h"

#include "core/reporting/Logging.h"
#include "core/start/BootStrap.h"
#include "core/start/StartOperations.h"
#include "engine/base/Log.h"
#include "engine/value/Enum.h"

#include <algorithm>

using namespace engine;

static void note(const std::string &message) {
    Helpers::Log(message, Helpers::LogBootStrap);
}

void BootStrapLayer::run(std::function<void()> callback, std::function<void()> asyncronousCallback) {
    _callback = std::move(callback);
    _asyncronousCallback = std::move(asyncronousCallback);
    // With three operations the count starts at 4; if all end at once it is 1 after the loop, and
    // the final endThread brings it to 0. A layer without operations ends the same way.
    _threads = int(_operations.size()) + 1; // one more, so that the layer can't end while it starts its operations
    for (const Operation operation : _operations) {
        note("Performing Operation: " + std::string(enumName(operation)));
        _bootStrap.addActiveOperation(operation);
        const auto end = [layer = shared_from_this(), operation] { layer->endThread(operation); };
        // One that fails must not keep the player out.
        if (!guarded([&] { startOperation(operation, end); }) && std::ranges::find(_ended, operation) == _ended.end())
            end();
    }
    // This comes before the last count is given up, so the callback runs ahead of
    // _asyncronousCallback.
    if (_syncronous)
        _callback();
    endThread(std::nullopt);
}

void BootStrapLayer::endThread(std::optional<Operation> operation) {
    const std::string name(operation ? enumName(*operation) : "");
    if (operation) {
        _bootStrap.removeActiveOperation(*operation);
        // A repeated end must not lower the count, or the layer would finish while others still
        // run. Operations are told apart by value alone, so each may stand in a layer only once.
        if (std::ranges::find(_ended, *operation) != _ended.end()) {
            Helpers::LogError("Operation " + name + " thread ended more than once!  This shouldn't happen!",
                              Helpers::LogBootStrap);
            return;
        }
        _ended.push_back(*operation);
    }
    --_threads;
    note("Done operation " + name + " Remaining: " + std::to_string(_threads));
    if (_threads > 0)
        return;
    // The next layer is started first, and only then is this one reported as ended.
    if (!_syncronous)
        _callback();
    _asyncronousCallback();
}
