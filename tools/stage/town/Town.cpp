/*
 * Runs several games against one game server held in this process. Each Device starts a child
 * process and keeps an Intercom to it; script lines go out through ask(), and while the game works
 * on one, its requests, row look-ups and time steps come back as questions to Device::answer().
 * When one game makes a step, passTime() moves the shared clock and has the other devices make the
 * same step before that game goes on. A device may be killed at a chosen command and switched on
 * again later; its folder, books and ledger outlive the process.
 */
#include "tools/stage/town/Town.h"

#include "core/config/Config.h"
#include "engine/base/Static.h"
#include "engine/device/Folder.h"
#include "engine/value/Convert.h"
#include "engine/value/Json.h"
#include "engine/value/Random.h"
#include "gameserver/GameServer.h"
#include "tools/stage/DeviceFolder.h"
#include "tools/stage/Options.h"
#include "tools/stage/checks/Ledger.h"
#include "tools/stage/town/OwnServer.h"
#include "tools/stage/town/TownLine.h"

#include <algorithm>
#include <array>
#include <csignal>
#include <cstdio>
#include <map>
#include <spawn.h>
#include <sys/socket.h>
#include <sys/wait.h>
#include <unistd.h>
#include <utility>

using namespace engine;
using Message = stage::Intercom::Message;

namespace stage {

namespace {

// Starts the program `stage`, and gives our end of the line to it, which is its standard input.
int startProcess(pid_t &process) {
    int ends[2];
    // Close-on-exec keeps each game from inheriting the lines of the others, which would hold them
    // open after their owner has ended; the copy made as standard input doesn't have the flag.
    if (::socketpair(AF_UNIX, SOCK_STREAM | SOCK_CLOEXEC, 0, ends) != 0)
        throw Failure("there is no line to another device");
    const std::string program = Folder::installation().path("stage");
    const char *const arguments[] = {program.c_str(), TownLine::option, nullptr};
    posix_spawn_file_actions_t actions;
    posix_spawn_file_actions_init(&actions);
    posix_spawn_file_actions_adddup2(&actions, ends[1], STDIN_FILENO);
    const int error = posix_spawn(&process, arguments[0], &actions, nullptr, const_cast<char **>(arguments), environ);
    // Our copy of the child's end must go as well, or a read here would never notice that the
    // child has ended.
    posix_spawn_file_actions_destroy(&actions);
    ::close(ends[1]);
    if (error == 0)
        return ends[0];
    ::close(ends[0]);
    throw Failure("the program stage can't be started for another device");
}

} // namespace

// The town's end of the line to one game. It answers what `TownLine` asks.
class Town::Device {
public:
    Device(Town &town, std::string name, Options options)
        : name(std::move(name)),
          _town(town),
          _options(std::move(options)),
          _folder(_options.data),
          _chance(_options.seed) {}
    ~Device() {
        // Hanging up comes first: it ends the game's serve(), and without that the wait would
        // never return.
        _line.reset();
        if (_process)
            ::waitpid(_process, nullptr, 0);
    }

    bool isOn() const { return _process; }
    // Starts the game with these options, beside those of its earlier starts.
    void switchOn(const std::string &options) {
        // The words pile up, so a game that was killed starts again with its first options and the
        // new ones after them.
        _start += " " + options;
        // Replacing the line closes the old one, which kill() leaves open because an ask() may
        // still be running on it.
        _line.emplace(startProcess(_process), [this](const Message &question) { return answer(question); });
        ask({"line", "options" + _start + " --data \"" + _folder.path() + '"'});
        ask({"line", "wait 0"});
    }

    // A device that is off says nothing.
    Message ask(const Message &question) {
        if (!isOn())
            return {};
        try {
            return _line->ask(question);
        } catch (const Failure &) {
            // A game that was killed while it worked on the question ends the line too, and that
            // is no complaint. From a game still on, the Failure is passed along.
            if (isOn())
                throw;
            return {};
        }
    }

    const std::string name;

private:
    Message answer(const Message &question) {
        // With 3 left, two more questions are answered and the third kills the game, so its answer
        // goes nowhere.
        if (_questionsLeft > 0 && --_questionsLeft == 0) {
            kill();
            return {};
        }
        const std::string &kind = question[0];
        if (kind == "step" || kind == "skip")
            _town.passTime(*this, kind, std::stod(question[1]));
        else if (kind == "time")
            return {Intercom::exactly(Time::utc())};
        else if (kind == "request")
            return serve(TownLine::requestIn(question));
        else if (kind == "connect")
            connect(question[1]);
        else if (kind == "say" && _guests.contains(question[1]))
            _town._server->chat().hear(*_guests[question[1]], question[2]);
        else if (kind == "leave")
            _guests.erase(question[1]);
        else if (kind == "cell")
            return {books().cell(question[1], question[2], question[3])};
        else if (kind == "setAmount")
            books().setAmount(question[1], question[2], std::stoi(question[3]));
        else if (kind == "rows")
            return {json::encode(books().rows(question[1]))};
        else if (kind == "keyColumns")
            return {json::encode(books().keyColumns(question[1]))};
        else if (kind == "checkLedger")
            ledger().check({.taken = convert::parseInteger(question[2]), .undelivered = std::stoi(question[1])});
        return {};
    }

    Message serve(const HttpMessage &request) {
        const HttpAnswer answer =
            _ledger && request.path == "/index.php" ? passCommand(request) : _town._server->answer(request);
        // Holds for the first sign-in only: after a restart the player keeps his books and isn't
        // prepared again.
        if (!_books && request.path == "/authPE.php")
            if (const Value player = json::decode(answer.content)["userId"]; !player.isNone())
                welcome(convert::toInt32(player));
        return {std::to_string(answer.status), answer.content};
    }

    // The server knows the player from the first sign-in on; the game hasn't asked for a row yet.
    void welcome(int player) {
        // The books come first, as the steps below use them. The name is set after the file's
        // rows, so it replaces one given there.
        _books.emplace(_town._server, player);
        if (!_options.player.empty()) {
            _books->prepare(_options.player);
            _books->setCell("users", "", "name", name);
        }
        if (!_options.tutorials)
            _books->skipTutorials();
        if (_options.level)
            _books->chooseLevel(*_options.level);
        // A last command needs the ledger too: without one, serve() never calls passCommand().
        if (_options.ledger || _options.last.isSet())
            _ledger.emplace(
                _folder.path(), [this](const HttpMessage &request) { return _town._server->answer(request); }, *_books);
    }

    // At its last command the game is killed before that has left, before the answer arrives, or some frames later.
    HttpAnswer passCommand(const HttpMessage &command) {
        constexpr int mostQuestions = 100; // nearly all of them are frames
        enum When { Before, Between, After, Never };
        const std::string sent(command.field("c"));
        const When when = _options.last.isReached(sent) ? When(_chance.whole(Before, Never)) : Never;
        if (when != Never) {
            std::printf("%s is killed %s the command %s\n", name.c_str(), std::array{"before", "in", "after"}[when],
                        sent.c_str());
            ask({"settle"}); // to write a file takes less time than to send a command
        }
        if (when == Before) {
            _ledger->lose(command);
            kill();
            return {};
        }
        HttpAnswer answer = _ledger->pass(command);
        // The server has carried out the command, but the game dies without the answer.
        if (when == Between)
            kill();
        // The game gets its answer and then dies at one of its next questions, which answer()
        // counts down.
        if (when == After)
            _questionsLeft = int(_chance.whole(1, mostQuestions));
        return answer;
    }

    // Setting the process to 0 marks the device as off, which lets ask() tell this death from a
    // failure. The wait collects the ended process.
    void kill() {
        ::kill(_process, SIGKILL);
        ::waitpid(std::exchange(_process, 0), nullptr, 0);
        _guests.clear();
    }

    void connect(const std::string &socket) {
        _guests[socket] = _town._server->chat().enter(
            [this, socket](const std::string &text) {
                ask({"hear", socket, text});
            },
            [this, socket] {
                ask({"close", socket});
            });
    }

    Ledger &ledger() {
        if (!_ledger)
            throw Failure(Ledger::none);
        return *_ledger;
    }

    OwnServer &books() {
        if (!_books)
            throw Failure("the player hasn't signed in yet");
        return *_books;
    }

    Town &_town;
    Options _options;
    std::string _start; // the options, in words
    DeviceFolder _folder;
    pid_t _process = 0; // 0 while the device is off
    std::optional<Intercom> _line;
    int _questionsLeft = 0; // until the game is killed; 0 while that isn't near
    Random _chance;
    std::optional<OwnServer> _books;
    std::optional<Ledger> _ledger;
    std::map<std::string, std::shared_ptr<gameserver::Chat::Guest>> _guests; // by the game's name for the socket
};

Town::Town(std::string options) : _fixedOptions(std::move(options)) {}

Town::~Town() {
    // The devices go before the server, since their books share it and their guests belong to its
    // chat. The clock is a member of this object, so it must be taken out of Time before it is
    // gone.
    _devices.clear();
    _server.reset();
    Time::setClock(nullptr);
    StaticState::resetAll();
}

void Town::pickUp(const std::string &name, Words &options) {
    const auto known = std::ranges::find(_devices, name, &Device::name);
    if (known != _devices.end()) {
        _inHand = known->get();
        if (!_inHand->isOn())
            _inHand->switchOn(options.atEnd() ? "" : options.rest());
        return;
    }
    const std::string all = options.atEnd() ? _fixedOptions : options.rest() + " " + _fixedOptions;
    Words words(all);
    Options read;
    read.read(words);
    words.finish();
    if (!read.server.empty())
        throw Failure("several devices share the stage's own server");
    // The first device opens the server, and its time sets the clock for all; that of a later one
    // is not used here.
    if (!_server)
        open(read.time.value_or(_clock.utc()));
    // It joins the list before it starts. The list holds pointers, so _inHand and the device's own
    // callbacks stay valid when it grows.
    _inHand = _devices.emplace_back(std::make_unique<Device>(*this, name, read)).get();
    _inHand->switchOn(all);
}

void Town::perform(std::string_view line) {
    if (!_inHand)
        throw Failure("no device is in hand");
    // A device that was killed skips its lines without a Failure until it is picked up again.
    _inHand->ask({"line", std::string(line)});
}

std::string Town::screen() {
    try {
        return _inHand && _inHand->isOn() ? _inHand->ask({"screen"}).at(0) : "";
    } catch (const Failure &failure) {
        return failure.what();
    }
}

void Town::end() {
    for (const auto &device : _devices) {
        // Taken in hand so that screen() shows the device that complains, should its ask() throw.
        _inHand = device.get();
        device->ask({"end"});
    }
}

void Town::open(double utc) {
    _clock = SteppedClock(utc);
    Time::setClock(&_clock);
    _server = std::make_shared<gameserver::GameServer>(
        gameserver::GameServer::Setup{.assets = Folder::resources().path("gameserver"),
                                      .players = {},
                                      .signature = {},
                                      .chat = "wss://" + std::string(Config::HostName),
                                      .isInsideGame = false});
    _server->trustOtherServices();
}

void Town::passTime(const Device &leader, const std::string &manner, double seconds) {
    const auto second = std::int64_t(_clock.utc());
    _clock.step(seconds);
    // The chat is told at most once for each step: from 10.9 to 11.1 once, from 10.2 to 10.3 not
    // at all, and after a skip of 60 seconds still once.
    if (std::int64_t(_clock.utc()) != second)
        _server->chat().passTime();
    // The leader has made this step itself and waits for the answer. The clock has moved already,
    // so the others read the new time.
    for (const auto &device : _devices)
        if (device.get() != &leader)
            device->ask({manner, Intercom::exactly(seconds)});
}

} // namespace stage
