/*
 * Sets up one run of the game on a pretended device and takes it down again. start prepares the
 * device, then the server, then the scene, and steps the clock until the wanted page is open; open
 * goes to another page in the same game. The game talks to a town shared with others, to a server
 * inside this process, or to one at a given address. books() reaches the first two and throws for
 * the third.
 */
#include "tools/stage/Run.h"

#include "core/config/Config.h"
#include "core/contexts/Game.h"
#include "data/tables/LocalizationLoader.h"
#include "engine/base/Log.h"
#include "engine/base/Static.h"
#include "engine/device/Device.h"
#include "engine/device/Folder.h"
#include "engine/device/Screen.h"
#include "engine/draw/Canvas.h"
#include "engine/object/Scene.h"
#include "engine/object/Template.h"
#include "engine/services/HostPage.h"
#include "engine/services/SocialNetwork.h"
#include "engine/value/Enum.h"
#include "engine/value/Random.h"
#include "platform/signin/PublishingEngine.h"
#include "social/network/DesktopServices.h"
#include "tools/stage/town/TownLine.h"

#include <cstdio>
#include <cstdlib>
#include <ctime>

using namespace engine;

namespace stage {

namespace {

std::string contextName(const std::string &page) {
    // "contexts/contextPlay" gives "contextPlay". Without a slash, npos + 1 wraps to 0 and the
    // whole name stays.
    return page.substr(page.rfind('/') + 1);
}

void requireTemplate(const std::string &page) {
    if (!Template::load(page))
        throw Failure("there is no template " + page);
}

// A page with a canvas of its own gets the whole screen; a piece of a screen gets the sunset behind it. Table and
// lobby stay as they are.
void frame(SceneObject &page) {
    if (page.name() == "contextPlay" || page.name() == "contextMain")
        return;
    if (page.component<Canvas>()) {
        page.transform().setAnchors({0, 0}, {1, 1});
        page.transform().setOffsets({0, 0}, {0, 0});
    } else {
        Template::load("scenery/sunset")->make(page.parent())->toBack();
    }
}

} // namespace

// Only stores things; the game begins with start. The town may be null and must outlive the run,
// whose destructor still uses it.
Run::Run(const Options &options, TownLine *town)
    : _options(options), _driver(options.time ? SteppedClock(*options.time) : SteppedClock()), _town(town) {}

Run::~Run() {
    // The order matters: the scene's objects go while a server is still there, the ledger goes
    // before the server it refers to, and the static state goes last because the steps above still
    // use it.
    Scene::clear();
    _ledger.reset();
    _server.reset();
    if (_town)
        guarded([this] { _town->detach(); });
    Folder::persistent().remove("nothing"); // returns when the disk has everything
    StaticState::resetAll();
}

void Run::start() {
    prepareDevice();
    prepareServer();
    if (!_options.page.empty())
        requireTemplate(_options.page);
    // Listens before the scene is loaded, so as not to miss the first context. The page is read
    // from the options at each change, so this also serves the pages that open() asks for later.
    Game::OnContextChange().listen(nobody, [this](const Game::Object &, const Game::Object &opened) {
        if (opened && opened->name() == contextName(_options.page))
            frame(*opened);
    });
    Scene::setContent([this] { makeScene(); });
    Scene::load();
    _driver.step(0.1);
    if (!_options.page.empty())
        awaitPage();
}

void Run::open(const std::string &page) {
    requireTemplate(page);
    // A reload needs a game that has come as far as its first context; it gets 60 seconds for
    // that.
    if (!_driver.stepUntil([] { return bool(Game::Context()); }, 60))
        throw Failure("the game doesn't get through its start");
    // Set before the reload, because the listener from start() compares the new context with it.
    _options.page = page;
    Game::Singleton()->reloadScene(contextName(page));
    _driver.step(Driver::frameLength);
    awaitPage();
}

void Run::setScreen(glm::ivec2 size, Notch notch) {
    // What the notch leaves: 1920x1080 with 100 at the left and 30 at the bottom gives 1820x1050.
    // It is checked before anything changes, so a refused notch leaves the old screen in place.
    const Rect safe{notch.left, notch.bottom, float(size.x) - notch.left - notch.right,
                    float(size.y) - notch.bottom - notch.top};
    if (safe.width <= 0 || safe.height <= 0)
        throw Failure("the notch leaves nothing of the screen");
    _options.size = size;
    _options.notch = notch;
    Screen::setSize(size);
    Screen::setSafeArea(safe);
}

void Run::connect(Connection connection) {
    // Called only for its Failure, which comes when the server is neither the town's nor inside
    // this game. Good and Gone work with any server.
    if (connection != Connection::Good && connection != Connection::Gone)
        books(); // no other one can be made to misbehave
    setConnection(connection);
}

OwnServer &Run::server() {
    if (!_server)
        throw Failure("that needs the game server inside the game");
    return *_server;
}

Books &Run::books() {
    return _town ? static_cast<Books &>(*_town) : server();
}

void Run::checkLedger() {
    // With a town, the town does the checking, and a ledger of this run isn't asked.
    if (_town)
        _town->checkLedger(Payments::ofThisDevice());
    else if (_ledger)
        _ledger->check(Payments::ofThisDevice());
    else
        throw Failure(Ledger::none);
}

void Run::prepareDevice() {
    Folder::setPersistent(_options.data);
    setScreen(_options.size, _options.notch);
    // An unknown language shows as an empty map.
    if (LocalizationLoader::LanguageMap(_options.language).empty())
        throw Failure("there is no language " + _options.language + "; write it in English, such as German");
    Device::setLanguage(_options.language);
    // Dates read alike on every machine.
    setenv("TZ", "UTC", 1);
    // The C library takes up the changed TZ with this call.
    tzset();
    // The same seed gives the same course of random numbers in the next run.
    Random::global() = Random(_options.seed);
    // A tap in a script opens no browser.
    Device::setOpener([](const std::string &address) { std::printf("opened %s\n", address.c_str()); });
    setAds(_options.ads);
    Service<Checkout>::get().ending = _options.store;
    Service<HostPage>::get().where = _options.link;
    // Without the option, the platform that the build already has is kept. A name that can't be
    // parsed is refused below.
    const auto platform =
        _options.platform.empty() ? Config::DistributionPlatform() : parseEnum<DistributionPlatform>(_options.platform);
    if (!platform)
        throw Failure("there is no platform " + _options.platform);
    Config::setDistributionPlatform(*platform);
    // A development build ends here with the desktop's services, so the consent option has no
    // effect on it.
    if (platform == DistributionPlatform::Dev)
        return useDesktopServices();
    // Has to come before setConsent, which writes its answers into the services that are in place
    // by then.
    usePhoneServices();
    setConsent(_options.consent);
    if (platform == DistributionPlatform::FacebookCanvas)
        Service<SocialNetwork>::get().loggedIn = true; // the web build runs inside the network's page
}

void Run::prepareServer() {
    if (_town) {
        _town->attach(_driver, Config::HostName);
        connectTo(Config::HostName);
        return connect(_options.connection); // the town prepares the player
    }
    if (_options.server.empty()) {
        _server.emplace(Config::HostName);
        // A command to be killed at is counted by the ledger, so --killed brings one along even
        // without --ledger.
        if (_options.ledger || _options.last.isSet()) {
            // The present handler is fetched before the next line puts the ledger in its place;
            // afterwards the ledger would be handed itself to pass requests on to.
            _ledger.emplace(_options.data, *Network::server(Config::HostName), *_server).killAt(_options.last);
            Network::serve(Config::HostName, [this](const HttpMessage &request) { return _ledger->pass(request); });
        }
        connectTo(Config::HostName);
    } else if (Config::setServer(_options.server)) {
        // A server elsewhere doesn't follow the stepped clock, so the driver keeps to real time.
        _driver.keepRealTime();
    } else {
        throw Failure(_options.server + " is no address");
    }
    // Needs the server from above, since a bad connection asks for the books.
    connect(_options.connection);
    if (!_options.player.empty())
        server().prepare(_options.player);
    // Tutorials are off by default, so without the test for _server each run with a server
    // elsewhere would fail here.
    if (_server && !_options.tutorials)
        server().skipTutorials();
    if (_options.level)
        server().chooseLevel(*_options.level);
    // The rows written above came without any command. Accepting them makes them the state from
    // which the ledger goes on.
    if (_ledger)
        _ledger->accept();
}

void Run::makeScene() const {
    const Ref<Game> game = Template::load("scene")->make()->component<Game>();
    if (!_options.page.empty())
        game->beginWith(_options.page);
}

bool Run::isOpen(const std::string &page) {
    // There is no context yet while the game starts, which counts as not open. Only the last part
    // of the path is compared.
    return Game::Context() && Game::Context()->name() == contextName(page);
}

void Run::awaitPage() {
    // The context can be there while the loading screen still covers it, so both are waited for.
    if (!_driver.stepUntil([this] { return isOpen(_options.page); }, 60) || !_driver.gone("SharedLoading"))
        throw Failure("the game doesn't get as far as " + _options.page);
    _driver.step(0.1);
}

} // namespace stage
