// How long a player waits after tapping the game's icon: a new process, up to the first frame on the screen.
#include "benchmarks/Figure.h"
#include "engine/device/Window.h"
#include "engine/draw/Renderer.h"
#include "engine/object/Loop.h"
#include "engine/object/Scene.h"
#include "engine/object/Template.h"

#include <cstdlib>
#include <epoxy/gl.h>
#include <spawn.h>
#include <sys/wait.h>
#include <unistd.h>

using namespace engine;

namespace {

// The variable tells the new process what it is for.
constexpr const char *purpose = "PELLWICK_FIRST_FRAME";

void drawFirstFrame() {
    Window::open("Pellwick", {1600, 900});
    Scene::setContent([] { Template::load("scene")->make(); });
    Scene::load();
    while (Renderer::drawCalls() == 0)
        Loop::frame(0);
    glFinish();
    std::_Exit(Window::isShown() ? 0 : 1);
}

void firstFrame(benchmark::State &state) {
    setenv(purpose, "1", 1);
    setenv("SDL_VIDEODRIVER", "offscreen", 1);
    setenv("GLIBC_TUNABLES", "glibc.malloc.hugetlb=1", 1); // as ./play does
    char program[] = "/proc/self/exe";
    char *const arguments[] = {program, nullptr};
    for (auto _ : state) {
        pid_t child = 0;
        int status = 1;
        if (posix_spawn(&child, program, nullptr, nullptr, arguments, environ) != 0 ||
            waitpid(child, &status, 0) != child || status != 0)
            state.SkipWithError("the game doesn't start");
    }
    unsetenv(purpose);
    unsetenv("SDL_VIDEODRIVER");
    unsetenv("GLIBC_TUNABLES");
}
FIGURE(firstFrame, 300);

} // namespace

void figures::beChild() {
    if (std::getenv(purpose))
        drawFirstFrame();
}
