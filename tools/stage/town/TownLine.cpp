/*
 * Connects one game process with the town that holds its server and clock. serve() performs what
 * the town asks, and while a script line runs, the game's time steps, requests, chat texts and row
 * look-ups go back as questions over the same line, each waiting for its answer. attach() ties
 * these to a driver and to the network of a host, and detach() lets go of the driver and the chat
 * sockets. serve() sets the stage before it reads, since the answers use it.
 */
#include "tools/stage/town/TownLine.h"

#include "engine/device/Folder.h"
#include "engine/net/LocalSocket.h"
#include "engine/value/Json.h"
#include "engine/value/ValueList.h"
#include "tools/stage/Stage.h"

#include <unistd.h>

using namespace engine;
using Message = stage::Intercom::Message;

namespace stage {

namespace {

// The method and the path; then a kind, a name and a content for each field and header.
Message questionOf(const HttpMessage &request) {
    Message question{"request", request.method, request.path};
    // Three texts for each entry, which requestIn() relies on: a request with one field and one
    // header makes 3 + 6 = 9 texts.
    for (const HttpField &field : request.fields)
        question.insert(question.end(), {field.isFile ? "file" : "field", field.name, field.content});
    for (const auto &[name, content] : request.headers)
        question.insert(question.end(), {"header", name, content});
    return question;
}

} // namespace

HttpMessage TownLine::requestIn(const Message &question) {
    HttpMessage request;
    request.method = question[1];
    request.path = question[2];
    for (std::size_t at = 3; at < question.size(); at += 3)
        if (question[at] == "header")
            request.headers.emplace_back(question[at + 1], question[at + 2]);
        else
            request.fields.push_back({question[at + 1], question[at + 2], question[at] == "file"});
    return request;
}

TownLine::TownLine() : _line(STDIN_FILENO, [this](const Message &question) { return answer(question); }) {}

void TownLine::serve(Stage &stage) {
    _stage = &stage;
    _line.serve();
    _sockets.clear(); // nobody is left to be told
}

double TownLine::utc() {
    return std::stod(_line.ask({"time"})[0]);
}

void TownLine::attach(Driver &driver, std::string_view host) {
    _driver = &driver;
    driver.onTimePassing = [this](double seconds, bool isSkipped) {
        // Time made by keepUp() isn't reported: it came from the town, and the games would send it
        // to each other without end.
        if (!_isKeepingUp)
            _line.ask({isSkipped ? "skip" : "step", Intercom::exactly(seconds)});
    };
    Network::serve(host, [this](const HttpMessage &request) {
        const Message answer = _line.ask(questionOf(request));
        return HttpAnswer{.status = std::stoi(answer[0]), .content = answer[1]};
    });
    Network::greet(host, [this](const std::shared_ptr<LocalSocket> &socket) { connect(socket); });
}

void TownLine::detach() {
    _driver = nullptr;
    // The map is emptied before the loop, since a question from the town during an ask may look
    // into _sockets or change it.
    for (const auto &[name, socket] : std::exchange(_sockets, {}))
        _line.ask({"leave", name});
}

std::string TownLine::cell(const std::string &rowSet, const std::string &key, const std::string &column) {
    // A Failure in the town's books arrives here as a Failure too, with the same text.
    return _line.ask({"cell", rowSet, key, column})[0];
}

void TownLine::setAmount(const std::string &rowSet, const std::string &key, int amount) {
    _line.ask({"setAmount", rowSet, key, std::to_string(amount)});
}

ValueMap TownLine::rows(std::string_view object) {
    return json::decode(_line.ask({"rows", std::string(object)})[0]).map();
}

ValueList TownLine::keyColumns(std::string_view rowSet) {
    return json::decode(_line.ask({"keyColumns", std::string(rowSet)})[0]).list();
}

void TownLine::checkLedger(const Payments &payments) {
    _line.ask({"checkLedger", std::to_string(payments.undelivered),
               payments.taken ? std::to_string(*payments.taken) : std::string()});
}

Message TownLine::answer(const Message &question) {
    const std::string &kind = question[0];
    if (kind == "line")
        _stage->perform(question[1]);
    else if (kind == "screen")
        return {_stage->screen()};
    else if (kind == "end")
        _stage->end();
    else if (kind == "settle")
        Folder::persistent().remove("nothing"); // returns when the disk has everything
    else if (kind == "step" || kind == "skip")
        keepUp(kind, std::stod(question[1]));
    else if (const auto socket = _sockets.find(question[1]); socket != _sockets.end())
        kind == "hear" ? socket->second->send(question[2]) : socket->second->close();
    // Reached too when a socket is already gone: its text is dropped, and the town still gets the
    // answer it waits for.
    return {};
}

// The frame that follows a skip comes as a step of its own.
void TownLine::keepUp(const std::string &manner, double seconds) {
    // Without a driver attached there is no game to move along.
    if (!_driver)
        return;
    _isKeepingUp = true;
    manner == "skip" ? _driver->jump(seconds) : _driver->step(seconds);
    _isKeepingUp = false;
}

void TownLine::connect(const std::shared_ptr<LocalSocket> &socket) {
    // Counted up and never reused, so a late text can't reach a newer socket.
    const std::string name = std::to_string(++_connections);
    _sockets[name] = socket;
    socket->onMessage = [this, name](const std::string &bytes) { _line.ask({"say", name, bytes}); };
    socket->onClose = [this, name] {
        _sockets.erase(name);
        _line.ask({"leave", name});
    };
    // Asked last, as the chat may already send texts while it lets the guest in; by then the name
    // must be known here.
    _line.ask({"connect", name});
}

} // namespace stage
