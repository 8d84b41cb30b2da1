#pragma once

#include <functional>
#include <string>

// Pictures from the web.
class RemoteImageLoader {
public:
    static void Preload(const std::string &, std::function<void()>, bool) {}
};
