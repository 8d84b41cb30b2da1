#pragma once

#include <functional>

// Purchases in the phone's store. Nothing is for sale so far.
class PublishingIAP {
public:
    static void Initialize(const std::function<void()> &callback) { callback(); }
};
