/*
 * Keeps the outcome of a request and tells those who wait for it. end() records the result but
 * calls nobody; that is left to callBack(), which empties the list as it goes, so each callback
 * runs at most once.
 */
#include "engine/net/HttpExchange.h"

#include "engine/base/Log.h"

namespace engine {

void HttpExchange::end(int withStatus, std::string withError) {
    status = withStatus;
    error = std::move(withError);
    if (error.empty() && (status < 200 || status > 299))
        error = "the server answered with status " + std::to_string(status);
    progress = 1;
    isDone = true;
}

void HttpExchange::giveUp(std::string reason) {
    if (isDone)
        return;
    // The transfer goes first, so that it can add nothing to the cleared answer.
    transfer.reset();
    answer.clear();
    end(0, std::move(reason));
}

void HttpExchange::then(Owner owner, std::function<void(const HttpRequest &)> callback) {
    if (callback)
        _callbacks.push_back({std::move(owner), std::move(callback)});
}

void HttpExchange::callBack() {
    const HttpRequest request(shared_from_this());
    // One at a time: a callback may abort the exchange, which drops the others.
    while (!_callbacks.empty()) {
        // Moved out of the list, since an abort inside the callback clears the list while the
        // function still runs.
        const Callback callback = std::move(_callbacks.front());
        _callbacks.erase(_callbacks.begin());
        if (callback.owner.exists()) {
            const auto held = callback.owner.hold();
            guarded([&] { callback.function(request); });
        }
    }
}

} // namespace engine
