/*
 * Keeps one screen context open and carries the player, the session flag and the events across
 * scene loads in a process-wide store. On each load created() counts it and makes the new Game the
 * singleton; started() then runs BootStrap on the first load and goes to ready() at once on later
 * ones. ready() picks the context, and toContext() finds its path for open(), which replaces the
 * old one. reloadScene() leaves the next context's name and the follow-up in the store, where the
 * next Game finds them.
 */
#include "core/contexts/Game.h"

#include "core/start/BootStrap.h"
#include "data/player/User.h"
#include "data/rows/Marrowen.h"
#include "engine/base/Static.h"
#include "engine/object/Register.h"
#include "engine/object/Scene.h"
#include "engine/object/Template.h"
#include "engine/object/Waiting.h"

#include <algorithm>

using namespace engine;

namespace {

// What outlives the scene's loads.
struct Process {
    int runCount = 0; // scene loads so far
    Ref<Game> singleton;
    std::shared_ptr<User> me;
    std::shared_ptr<User> deviceMe;

    std::string reloadContext;
    std::function<void()> reloadAndThen;

    bool sessionExpired = false;
    Event<> onSessionExpired;
    Event<Game::Object, Game::Object> onContextChange;
    Event<> onBeforeSceneReload;
};
Static<Process> process;

// Without a slash rfind gives npos, and npos + 1 is 0, so the whole path is the name;
// "events/contextHarvest" gives "contextHarvest".
std::string_view nameOf(std::string_view path) {
    return path.substr(path.rfind('/') + 1);
}

} // namespace

REGISTER(Game, Component) {
    field("_contexts", &Game::_contexts);
    field("_initialContext", &Game::_initialContext);
}

Ref<Game> Game::Singleton() {
    return process->singleton;
}

Game::Object Game::Context() {
    return process->singleton ? process->singleton->_context : nullptr;
}

std::shared_ptr<User> Game::Me() {
    return process->me;
}
void Game::setMe(std::shared_ptr<User> me) {
    process->me = std::move(me);
}
std::shared_ptr<User> Game::DeviceMe() {
    return process->deviceMe;
}
void Game::setDeviceMe(std::shared_ptr<User> me) {
    process->deviceMe = std::move(me);
}
std::shared_ptr<User> Game::PreferredMe() {
    return process->deviceMe ? process->deviceMe : process->me;
}

void Game::WaitOneFrame(std::function<void()> callback) {
    nextFrame(std::move(callback));
}
void Game::DelayedCallback(std::function<void()> callback, float delay) {
    after(delay, nobody, std::move(callback));
}

Event<Game::Object, Game::Object> &Game::OnContextChange() {
    return process->onContextChange;
}
Event<> &Game::OnBeforeSceneReload() {
    return process->onBeforeSceneReload;
}
Event<> &Game::onSessionExpired() {
    return process->onSessionExpired;
}

bool Game::sessionExpired() {
    return process->sessionExpired;
}

void Game::setSessionExpired() {
    // Set first, so listeners that ask sessionExpired() already get true.
    process->sessionExpired = true;
    process->onSessionExpired.raise();
}

void Game::created() {
    ++process->runCount;
    process->singleton = this;
}

void Game::started() {
    if (process->runCount == 1) {
        BootStrap::Begin([] {
            // Looks the Game up again, since the one that began may be gone when the start-up
            // ends.
            if (const auto game = Singleton())
                game->ready();
        });
        return;
    }
    ready();
    // Taken out before it runs: it may ask for the next reload, with a follow-up of its own.
    if (process->reloadAndThen)
        WaitOneFrame([andThen = std::exchange(process->reloadAndThen, nullptr)] { andThen(); });
}

void Game::beginWith(const std::string &path) {
    // At the front it also wins over a listed context of the same name, because toContext() takes
    // the first match.
    _contexts.insert(_contexts.begin(), path);
    _initialContext = nameOf(path);
}

void Game::ready() {
    if (_contexts.empty())
        log::error("NO CONTEXTS HAVE BEEN CONFIGURED!");
    else
        toContext(process->runCount == 1 ? _initialContext : process->reloadContext);
}

Game::Object Game::toContext(std::string_view contextName) {
    const auto found = std::ranges::find(_contexts, contextName, nameOf);
    if (found != _contexts.end())
        return open(*found);
    clearContext();
    return nullptr;
}

Game::Object Game::toContext(int contextIndex) {
    if (contextIndex >= 0)
        return open(_contexts.at(std::size_t(contextIndex)));
    clearContext();
    return nullptr;
}

Game::Object Game::open(const std::string &path) {
    // Kept for the event, as clearContext() empties _context. When the template is missing, the
    // old context is gone already and no event is raised.
    const Object old = _context;
    clearContext();
    const Ref<Template> authored = Template::load(path);
    if (!authored) {
        log::error("there is no context " + path);
        return nullptr;
    }
    const Object opened = _context = authored->make(&object());
    opened->setName(nameOf(path));
    // Raised after _context is set, so listeners that call Context() get the new one.
    process->onContextChange.raise(old, opened);
    return opened;
}

void Game::clearContext() {
    if (_context)
        _context->destroy();
    _context = nullptr;
}

void Game::reloadScene(std::string_view toContext, std::function<void()> andThen) {
    // Stored before the event and the load, because this Game goes with its scene and the next one
    // reads them once it starts.
    process->reloadContext = toContext;
    process->reloadAndThen = std::move(andThen);
    process->onBeforeSceneReload.raise();
    Scene::load();
}

void Game::applicationPaused(bool) {
    Marrowen::onAppPause();
}

void Game::applicationQuits() {
    Marrowen::onAppQuit();
}
