#pragma once

#include <functional>

// Purchases in the phone's store.
// Stand-in: nothing is for sale.
class PublishingIAP {
public:
    static void Initialize(const std::function<void()> &callback) { callback(); }
};
