// How long a player waits after tapping the game's icon: a new process, up to the first frame on the screen, and up to
// a welcome screen that takes taps.
#include "benchmarks/Figure.h"
#include "core/config/Config.h"
#include "engine/base/Time.h"
#include "engine/device/Folder.h"
#include "engine/device/Window.h"
#include "engine/draw/rendering/Renderer.h"
#include "engine/net/Network.h"
#include "engine/object/Loop.h"
#include "engine/object/Scene.h"
#include "engine/object/Template.h"
#include "gameserver/hosting/LocalPlay.h"
#include "tests/support/Sight.h"

#include <GLES3/gl3.h>
#include <cstdlib>
#include <spawn.h>
#include <sys/wait.h>
#include <unistd.h>

using namespace engine;

namespace {

// The variables tell the new process what it is for, and where to keep the files that it leaves behind.
constexpr const char *purpose = "PELLWICK_START_UNTIL";
constexpr const char *files = "PELLWICK_START_FILES";

// Ends the process once that is on the screen.
void startUntil(bool (*isThere)()) {
    Window::open("Pellwick", {1600, 900});
    Scene::setContent([] { Template::load("scene")->make(); });
    Scene::load();
    while (!isThere())
        Loop::frame(Time::measureFrame());
    glFinish();
    std::_Exit(Window::isShown() ? 0 : 1);
}

// The game's own server, without the pause that makes it feel like a network.
void serveAtOnce() {
    gameserver::servePlayersOfThisDevice(Config::HostName);
    Network::serve(Config::HostName, [server = *Network::server(Config::HostName)](const HttpMessage &request) {
        HttpAnswer answer = server(request);
        answer.delay = 0;
        return answer;
    });
}

void timeNewProcesses(benchmark::State &state, const char *goal) {
    setenv(purpose, goal, 1);
    setenv("SDL_VIDEODRIVER", "offscreen", 1);
    char program[] = "/proc/self/exe";
    char *const arguments[] = {program, nullptr};
    for (auto _ : state) {
        static int devices = 0;
        setenv(files, Folder::persistent().path("device" + std::to_string(++devices)).c_str(), 1);
        pid_t child = 0;
        int status = 1;
        if (posix_spawn(&child, program, nullptr, nullptr, arguments, environ) != 0 ||
            waitpid(child, &status, 0) != child || status != 0)
            state.SkipWithError("the game doesn't start");
    }
    unsetenv(purpose);
    unsetenv(files);
    unsetenv("SDL_VIDEODRIVER");
}

void firstFrame(benchmark::State &state) {
    timeNewProcesses(state, "frame");
}
FIGURE(firstFrame, 300);

void welcomeTakesTaps(benchmark::State &state) {
    timeNewProcesses(state, "welcome");
}
FIGURE(welcomeTakesTaps, 500);

} // namespace

void figures::beChild() {
    const char *goal = std::getenv(purpose);
    if (!goal)
        return;
    Folder::setPersistent(std::getenv(files));
    if (std::string_view(goal) == "frame")
        startUntil([] { return Renderer::drawCalls() > 0; });
    serveAtOnce();
    startUntil([] { return !sight::find("buttonGuest", sight::isWithinReach).empty(); });
}
