/*
 * Lets commands leave in order, one group at a time. add queues a command and RunNext takes the
 * next group, either as one batch post or as single posts side by side, depending on the
 * configuration. hold and release count the posts under way, and the next group leaves when that
 * count is back at 0. The number of active requests is counted separately for listeners, and
 * DispatchSocketError decides when a failed request is tried again.
 */
#include "server/requests/RequestQueue.h"

#include "contract/Requests.h"
#include "core/config/Config.h"
#include "core/reporting/Logging.h"
#include "engine/base/Static.h"
#include "engine/object/Waiting.h"
#include "server/requests/BatchServerRequest.h"
#include "server/requests/CommandTraits.h"
#include "server/requests/HeldAnswers.h"

using namespace engine;

namespace {

struct State {
    std::deque<ServerRequest::Ref> waiting;
    // Counts posts and not commands: a batch of five is 1, five single posts are 5.
    int underWay = 0; // from the queue
    int active = 0;
    Event<int> onActiveRequestCountChanged;
    Event<std::function<void()>> onSocketError;
};
Static<State> state;

} // namespace

const std::deque<ServerRequest::Ref> &RequestQueue::Queue() {
    return state->waiting;
}

bool RequestQueue::Busy() {
    return state->underWay > 0;
}

void RequestQueue::add(ServerRequest::Ref request) {
    state->waiting.push_back(std::move(request));
    // A frame later all commands of this frame can leave together.
    if (Config::BatchServerRequests())
        nextFrame(RunNext);
    else
        RunNext();
}

void RequestQueue::hold(int posts) {
    state->underWay += posts;
}

void RequestQueue::release() {
    // Posts sent side by side must all have ended; the first to finish doesn't let the next group
    // go.
    if (--state->underWay == 0)
        RunNext();
}

void RequestQueue::RunNext() {
    if (Busy() || state->waiting.empty())
        return;
    const bool inOnePost = Config::BatchServerRequests();
    const auto takesCompany = [inOnePost](const ServerRequest::Ref &request) {
        // The rows of one post can't wait apart.
        const bool goesAlone = inOnePost ? HeldAnswers::waitsForPayout(request->method())
                                         : CommandTraits::of(request->method()).beginsOrEndsGame;
        return request->_options.batchability == ServerRequest::Batchability::Batchable && !goesAlone;
    };
    auto &waiting = state->waiting;
    // The first command leaves in any case; others join only up to the first that must go alone or
    // the largest batch. With separate posts, a queue of two batchable commands, GameQuit and
    // another leaves in three groups: two, one, one.
    auto end = waiting.begin() + 1;
    if (takesCompany(waiting.front()))
        end = std::find_if_not(end, waiting.begin() + std::min(std::ssize(waiting), Requests::largestBatch),
                               takesCompany);
    // Copied and removed before anything is sent, so the queue may change while the group is being
    // started.
    const std::vector<ServerRequest::Ref> taken(waiting.begin(), end);
    waiting.erase(waiting.begin(), end);

    const bool isBatch = inOnePost && taken.size() > 1;
    // Must come before sending, or a command added meanwhile could start a second group.
    hold(isBatch ? 1 : int(taken.size()));
    if (isBatch)
        BatchServerRequest::Send(taken);
    else
        for (const auto &request : taken)
            request->run();
}

void RequestQueue::ActiveRequestsIncrement() {
    state->onActiveRequestCountChanged.raise(++state->active);
}

void RequestQueue::ActiveRequestsDescrement() {
    state->onActiveRequestCountChanged.raise(--state->active);
}

Event<int> &RequestQueue::OnActiveRequestCountChanged() {
    return state->onActiveRequestCountChanged;
}

// A request that asks while it is active counts itself, hence more than 1.
bool RequestQueue::HasOthersUnderWay() {
    return state->active > 1;
}

void RequestQueue::DispatchSocketError(std::function<void()> retry, const IServerRequest &request) {
    Helpers::Log("SOCKLET ERROR!", Helpers::LogServer);
    const int runs = request.runCount();
    // The waits are one frame, 1 second and 4 seconds after the first three attempts. From the
    // fourth on, quiet requests go on every 4 seconds, while for others the listeners get `retry`
    // and decide when to call it.
    if (runs == 1)
        nextFrame(std::move(retry));
    else if (runs == 2)
        after(1, nobody, std::move(retry));
    else if (runs == 3 || request.retriesQuietly())
        after(4, nobody, std::move(retry));
    else
        state->onSocketError.raise(retry);
}

Event<std::function<void()>> &RequestQueue::OnSocketError() {
    return state->onSocketError;
}
