#pragma once

#include "engine/net/HttpRequest.h"
#include "server/downloads/RemoteImageLoader.h"

// Downloads pictures in the order of asking, only so many at a time as the settings allow.
class RemoteImageLoader::ImageLoadAssistant {
public:
    using Done = std::function<void(const engine::HttpRequest &)>;

    static void Load(std::string address, Done done);

    static int Threads(); // the most at a time
    static int ThreadsActive();

private:
    static void takeNext();
};
