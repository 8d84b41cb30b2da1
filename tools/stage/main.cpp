#include "core/config/Config.h"
#include "core/contexts/Game.h"
#include "engine/device/Device.h"
#include "engine/device/Folder.h"
#include "engine/device/Screen.h"
#include "engine/draw/Canvas.h"
#include "engine/net/Network.h"
#include "engine/object/Scene.h"
#include "engine/object/Template.h"
#include "engine/value/Convert.h"
#include "engine/value/Enum.h"
#include "engine/value/Random.h"
#include "gameserver/hosting/LocalPlay.h"
#include "tests/support/Driver.h"

#include <cstdio>
#include <iostream>
#include <limits>
#include <sstream>

using namespace engine;

namespace {

// How the way to the game server is. All but the first two need the server inside the game.
enum class Connection { Good, Gone, Late, Silent, Failing, Refusing, Nonsense };
Connection connection = Connection::Good;

bool setConnection(std::string_view name) {
    const auto wanted = parseAuthoredEnum<Connection>(name);
    if (!wanted || enumName(*wanted).empty())
        return false;
    connection = *wanted;
    Network::setReachable(connection != Connection::Gone);
    return true;
}

HttpAnswer answerOver(const Network::Handler &server, const HttpMessage &request) {
    switch (connection) {
    case Connection::Failing:
        return {.status = 503, .content = {}};
    case Connection::Refusing:
        return {.content = R"({"code": 0})"};
    case Connection::Nonsense:
        return {.content = "<html>Welcome to our hotel</html>"};
    default:
        break;
    }
    // The server does its work all the same.
    HttpAnswer answer = server(request);
    if (connection == Connection::Late)
        answer.delay = 5;
    if (connection == Connection::Silent)
        answer.delay = std::numeric_limits<float>::infinity();
    return answer;
}

void serveInside() {
    gameserver::servePlayersOfThisDevice(Config::HostName);
    if (const Network::Handler *server = Network::server(Config::HostName))
        Network::serve(Config::HostName,
                       [server = *server](const HttpMessage &request) { return answerOver(server, request); });
}

struct Options {
    std::string scene = "scene";
    glm::ivec2 size{1920, 1080};
    std::string data; // empty: a new folder that goes with the process
    std::uint64_t seed = 1;
    std::string server;                                             // empty: the one inside the game
    std::optional<PublishingEngine::DistributionPlatform> platform; // none: that of the device
};

// What the player types after a command's first word.
class Line {
public:
    explicit Line(const std::string &text) : _words(text) {}

    std::string word() {
        std::string next;
        _words >> next;
        return next;
    }
    double number(double otherwise = 0) { return convert::parseNumber(word()).value_or(otherwise); }
    glm::vec2 point() {
        const double x = number();
        return {x, number()};
    }
    std::string rest() {
        std::string text;
        std::getline(_words >> std::ws, text);
        return text;
    }

private:
    std::istringstream _words;
};

bool fail(const std::string &line, const std::string &why, const Driver &driver) {
    std::printf("failed: %s\n%s; this was on the screen:\n%s", line.c_str(), why.c_str(), driver.tree().c_str());
    return false;
}

bool perform(const std::string &text, Driver &driver) {
    Line line(text);
    const std::string command = line.word();
    if (command.empty() || command[0] == '#')
        return true;
    if (command == "until") {
        const std::string name = line.word();
        return driver.until(name, line.number(10)) || fail(text, "it never appeared", driver);
    }
    if (command == "tap") {
        const std::string name = line.word();
        if (const auto x = convert::parseNumber(name)) {
            driver.tap({float(*x), float(line.number())});
            return true;
        }
        return driver.tap(name) || fail(text, "there is no such object", driver);
    }
    if (command == "drag") {
        const glm::vec2 from = line.point(), to = line.point();
        driver.drag(from, to, line.number(0.3));
    } else if (command == "key") {
        driver.key(line.word());
    } else if (command == "type") {
        driver.type(line.rest());
    } else if (command == "network") {
        return setConnection(line.word()) || fail(text, "there is no such network", driver);
    } else if (command == "wait") {
        driver.step(line.number(1));
    } else if (command == "shot") {
        return driver.shot(line.rest()) || fail(text, "the picture can't be written", driver);
    } else if (command == "tree") {
        std::printf("%s", driver.tree(line.word()).c_str());
    } else if (command == "expect") {
        const std::string name = line.word(), words = line.rest();
        return driver.shows(name, words) || fail(text, "the text isn't shown there", driver);
    } else {
        return fail(text, "there is no such command", driver);
    }
    return true;
}

// A piece of a screen that brings no canvas gets one, with the sunset behind it.
void open(const Template &scene) {
    if (scene.prototype()->componentBelow<Canvas>() || scene.prototype()->componentBelow<Game>()) {
        scene.make();
        return;
    }
    const Ref<SceneObject> canvas = SceneObject::make("stage");
    canvas->add<Canvas>();
    Template::load("scenery/sunset")->make(canvas);
    scene.make(canvas);
}

bool readOptions(int count, char **arguments, Options &options) {
    for (int i = 1; i + 1 < count; i += 2) {
        const std::string_view name = arguments[i];
        const std::string value = arguments[i + 1];
        if (name == "--template")
            options.scene = value;
        else if (name == "--data")
            options.data = value;
        else if (name == "--seed" && convert::parseInteger(value))
            options.seed = std::uint64_t(*convert::parseInteger(value));
        else if (name == "--server" && Config::setServer(value))
            options.server = value;
        else if (name == "--platform" && parseEnum<PublishingEngine::DistributionPlatform>(value))
            options.platform = parseEnum<PublishingEngine::DistributionPlatform>(value);
        else if (name == "--network" && setConnection(value))
            continue;
        else if (name == "--size" && std::sscanf(value.c_str(), "%dx%d", &options.size.x, &options.size.y) == 2)
            continue;
        else
            return false;
    }
    return count % 2 == 1;
}

} // namespace

int main(int count, char **arguments) {
    Options options;
    if (!readOptions(count, arguments, options)) {
        std::fprintf(
            stderr,
            "usage: stage [--template PATH] [--size WIDTHxHEIGHT] [--data DIR] [--seed N] [--server ADDRESS] "
            "[--network NAME] [--platform GooglePlay|AppleAppStore|AmazonApps|FacebookCanvas|Dev] < commands\n");
        return 2;
    }
    Driver driver;
    if (!options.data.empty())
        Folder::setPersistent(options.data);
    if (options.platform)
        Config::setDistributionPlatform(*options.platform);
    if (options.server.empty())
        serveInside();
    else
        driver.keepRealTime();
    Random::global() = Random(options.seed);
    // A tap in a script opens no browser.
    Device::setOpener([](const std::string &address) { std::printf("opened %s\n", address.c_str()); });
    Screen::setSize(options.size);
    const Ref<Template> scene = Template::load(options.scene);
    if (!scene) {
        std::fprintf(stderr, "there is no template %s\n", options.scene.c_str());
        return 2;
    }
    Scene::setContent([scene] { open(*scene); });
    Scene::load();
    driver.step(0.1);

    bool good = true;
    for (std::string line; good && std::getline(std::cin, line);)
        good = perform(line, driver);
    std::fflush(stdout);
    return good ? 0 : 1;
}
