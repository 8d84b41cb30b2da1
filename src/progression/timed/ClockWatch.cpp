#include "progression/timed/ClockWatch.h"

#include "core/time/ServerTime.h"
#include "engine/object/Register.h"
#include "server/commands/catalogue/SessionCommands.h"

using namespace engine;

REGISTER(ClockWatch, Component) {}

static constexpr int smallCorrection = 60; // seconds, such as an answer's

static void tellServer() {
    const auto answered = [sent = Time::utc()](const auto &) {
        // The answer has set the game's clock to a time from before the device slept.
        if (const double slept = Time::utc() - sent; slept > smallCorrection)
            ServerTime::set(std::int64_t(ServerTime::getAccurate() + slept));
    };
    ServerBase::Null{answered};
    ServerRequest::RunNext(); // not in a later frame: the server goes by the moment of its arrival
}

void ClockWatch::update() {
    const int now = ServerTime::Now();
    if (std::exchange(_last, now) - now > smallCorrection)
        tellServer();
}
