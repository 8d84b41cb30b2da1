#include "engine/device/Window.h"

#include "engine/base/Log.h"
#include "engine/base/Time.h"
#include "engine/device/Screen.h"
#include "engine/draw/Renderer.h"
#include "engine/input/Input.h"
#include "engine/object/Loop.h"

#include <SDL.h>
#include <stdexcept>

namespace engine {

namespace {

// The window and the context last as long as the process: they hold nothing that a game could see.
struct State {
    SDL_Window *window = nullptr;
    SDL_GLContext context = nullptr;
    int contextLife = 0;
    bool visible = false;
    bool paused = false;
};
State state;

bool create(const char *title, glm::ivec2 size, unsigned flags) {
    SDL_GL_SetAttribute(SDL_GL_CONTEXT_PROFILE_MASK, SDL_GL_CONTEXT_PROFILE_ES);
    SDL_GL_SetAttribute(SDL_GL_CONTEXT_MAJOR_VERSION, 3);
    SDL_GL_SetAttribute(SDL_GL_DEPTH_SIZE, 0);
    state.window = SDL_CreateWindow(title, SDL_WINDOWPOS_CENTERED, SDL_WINDOWPOS_CENTERED, size.x, size.y,
                                    SDL_WINDOW_OPENGL | flags);
    state.context = state.window ? SDL_GL_CreateContext(state.window) : nullptr;
    if (state.context)
        ++state.contextLife;
    return state.context;
}

} // namespace

bool Window::makeContext() {
    if (state.context)
        return true;
    SDL_SetHint(SDL_HINT_VIDEODRIVER, "offscreen");
    if (SDL_InitSubSystem(SDL_INIT_VIDEO) == 0 && create("", {16, 16}, SDL_WINDOW_HIDDEN))
        return true;
    log::error(std::string("nothing can be drawn here: ") + SDL_GetError());
    return false;
}

int Window::contextLife() {
    return state.contextLife;
}

bool Window::isOpen() {
    return state.visible;
}

void Window::present() {
    SDL_GL_SwapWindow(state.window);
}

} // namespace engine
