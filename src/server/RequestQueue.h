#pragma once

#include "server/ServerRequest.h"

// The order in which commands leave the device: one after another, each waiting for the answer to the one before.
// Neighbours that may be batched leave together. Commands that are sent immediately pass by.
class RequestQueue {
public:
    static void add(ServerRequest::Ref request);
    static bool isEmpty(); // nothing waits; something may be under way
    static void hold();    // something from the queue is under way
    static void release(); // its answer has been dealt with

    // Everything that was begun and hasn't ended, from the queue or not.
    static void countBegun();
    static void countEnded();

    // What follows a failed attempt: the next one, later and later, and in the end whenever the player says so.
    static void retry(const IServerRequest &request, std::function<void()> again);

private:
    static void runNext();
};
