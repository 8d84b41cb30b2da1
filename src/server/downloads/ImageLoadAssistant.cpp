/*
 * Keeps a queue of pictures to download and a count of the downloads under way. Load adds at the
 * end, and takeNext starts from the front while there is room; each answer makes room and calls
 * takeNext again, so the queue empties itself.
 */
#include "server/downloads/ImageLoadAssistant.h"

#include "core/config/Config.h"
#include "core/config/Settings.h"
#include "engine/base/Log.h"
#include "engine/base/Static.h"

#include <deque>
#include <limits>

using namespace engine;

namespace {

// Other players choose the addresses of their pictures: no server may keep its turn for ever, or fill the memory.
constexpr double mostSeconds = 30;
// 8 << 20 is 8 * 1,048,576 = 8,388,608 bytes.
constexpr std::size_t mostBytes = 8 << 20;

struct State {
    std::deque<std::pair<std::string, RemoteImageLoader::ImageLoadAssistant::Done>> pathsToLoad;
    int threadsActive = 0;
};
Static<State> state;

} // namespace

void RemoteImageLoader::ImageLoadAssistant::Load(std::string address, Done done) {
    state->pathsToLoad.emplace_back(std::move(address), std::move(done));
    takeNext();
}

int RemoteImageLoader::ImageLoadAssistant::Threads() {
    if (Config::HardwarePlatform() == HardwarePlatform::WebGL)
        return std::numeric_limits<int>::max(); // the browser has its own limit
    // With a setting of 0 or less nothing would ever start, hence at least 1.
    return std::max(1, Helpers::settingInt("concurrent_image_loads", 1));
}

int RemoteImageLoader::ImageLoadAssistant::ThreadsActive() {
    return state->threadsActive;
}

void RemoteImageLoader::ImageLoadAssistant::takeNext() {
    while (!state->pathsToLoad.empty() && ThreadsActive() < Threads()) {
        auto [address, done] = std::move(state->pathsToLoad.front());
        state->pathsToLoad.pop_front();
        ++state->threadsActive;
        HttpRequest request = HttpRequest::get(address).limit(mostBytes).timeLimit(mostSeconds);
        request.send().then(nobody, [done = std::move(done)](const HttpRequest &answer) {
            // Counted down before `done` runs, so that a Load from inside it finds the free place.
            --state->threadsActive;
            guarded([&] { done(answer); });
            takeNext();
        });
    }
}
