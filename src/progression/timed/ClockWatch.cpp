#include "progression/timed/ClockWatch.h"

#include "core/time/ServerTime.h"
#include "engine/object/Register.h"
#include "server/commands/catalogue/SessionCommands.h"

using namespace engine;

REGISTER(ClockWatch, Component) {}

static constexpr int smallCorrection = 60; // seconds, such as an answer's

static void tellServer() {
    ServerBase::Null{nullptr};
    ServerRequest::RunNext(); // not in a later frame: the server goes by the moment of its arrival
}

void ClockWatch::update() {
    const int now = ServerTime::Now();
    if (std::exchange(_last, now) - now > smallCorrection)
        tellServer();
}
