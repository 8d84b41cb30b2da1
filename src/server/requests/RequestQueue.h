#pragma once

#include "engine/base/Event.h"

#include <deque>
#include <functional>
#include <memory>

class ServerRequest;

// Whatever the retry ladder can send again.
class IServerRequest {
public:
    virtual ~IServerRequest() = default;
    virtual int runCount() const = 0;                     // attempts that were begun
    virtual bool retriesQuietly() const { return false; } // without ever asking the player
};

// The order in which commands leave the device: one after another, each waiting for the answer to the one before.
// Neighbours that may be batched leave together, in one post or side by side, and the next one waits for all of them.
// Commands that are sent immediately pass by. There is one queue, which all requests share as their base:
// `ServerRequest::RunNext()`.
class RequestQueue {
public:
    static const std::deque<std::shared_ptr<ServerRequest>> &Queue(); // what waits
    static bool Busy();                                               // something from the queue is under way

    // Sends what waits in front, unless the queue is busy.
    static void RunNext();
    static void hold(int posts = 1); // so many more from the queue are under way
    static void release();           // the answer to one of them has been dealt with
    static void EndBatchRequest() { release(); }

    // Everything that was begun and hasn't ended, from the queue or not. A batch counts once.
    static void ActiveRequestsIncrement();
    static void ActiveRequestsDescrement();
    static engine::Event<int> &OnActiveRequestCountChanged();
    static bool HasOthersUnderWay(); // beside the one whose answer is dealt with

    // What follows a failed attempt: the next one, later and later, and in the end whenever the player says so. One
    // that retries quietly goes on by itself.
    static void DispatchSocketError(std::function<void()> retry, const IServerRequest &request);
    static engine::Event<std::function<void()>> &OnSocketError(); // the action sends again

protected:
    static void add(std::shared_ptr<ServerRequest> request);
};
