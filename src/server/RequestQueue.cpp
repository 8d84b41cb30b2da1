/*
 * Keeps commands in order and lets them out singly or as a run of batchable neighbours. Both add
 * and release lead to runNext, which does nothing while the queue is held. It doesn't hold the
 * queue itself: whoever sends a command has to call hold, and release after the answer, or the
 * next ones won't wait.
 */
#include "server/RequestQueue.h"

#include "core/Config.h"
#include "core/Logging.h"
#include "engine/base/Static.h"
#include "engine/object/Waiting.h"
#include "server/BatchServerRequest.h"

#include <deque>

using namespace engine;

namespace {

struct State {
    std::deque<ServerRequest::Ref> waiting;
    bool isHeld = false;
    int active = 0;
};
Static<State> state;

} // namespace

void RequestQueue::add(ServerRequest::Ref request) {
    state->waiting.push_back(std::move(request));
    // A frame later all commands of this frame can leave together.
    if (Config::BatchServerRequests())
        nextFrame(runNext);
    else
        runNext();
}

bool RequestQueue::isEmpty() {
    return state->waiting.empty();
}

void RequestQueue::hold() {
    state->isHeld = true;
}

void RequestQueue::release() {
    state->isHeld = false;
    runNext();
}

void RequestQueue::runNext() {
    if (state->isHeld || state->waiting.empty())
        return;
    const auto isBatchable = [](const ServerRequest::Ref &request) {
        return request->_options.batchability == ServerRequest::Batchability::Batchable;
    };
    auto &waiting = state->waiting;
    // The first always leaves, and others join only if it is batchable. From batchable, batchable,
    // alone, batchable, the first call takes two, the second one and the third one.
    auto end = waiting.begin() + 1;
    if (isBatchable(waiting.front()))
        end = std::find_if_not(end, waiting.end(), isBatchable);
    // Taken out before anything is sent, so that sending may add to the queue or release it.
    const std::vector<ServerRequest::Ref> taken(waiting.begin(), end);
    waiting.erase(waiting.begin(), end);

    if (taken.size() > 1 && Config::BatchServerRequests())
        BatchServerRequest::Send(taken);
    else
        for (const auto &request : taken)
            request->run();
}

void RequestQueue::countBegun() {
    ServerRequest::OnActiveRequestCountChanged().raise(++state->active);
}
void RequestQueue::countEnded() {
    ServerRequest::OnActiveRequestCountChanged().raise(--state->active);
}

void RequestQueue::retry(const IServerRequest &request, std::function<void()> again) {
    Helpers::Log("SOCKLET ERROR!", Helpers::LogServer);
    // The first failure waits a frame, the second 1, the third 4. After that the event's listeners
    // receive the function and decide when to call it.
    switch (request.runCount()) {
    case 1:
        return nextFrame(std::move(again));
    case 2:
        after(1, nobody, std::move(again));
        return;
    case 3:
        after(4, nobody, std::move(again));
        return;
    default:
        ServerRequest::OnSocketError().raise(again);
    }
}
