/*
 * Calls the given function at once, before Begin returns; an empty one throws
 * std::bad_function_call.
 */
#pragma once
#include <functional>
class BootStrap {
public:
    static void Begin(std::function<void()> ready) { ready(); }
};
