#include "server/requests/ServerAnswer.h"

#include "core/config/Config.h"
#include "core/reporting/Logging.h"
#include "core/time/ServerTime.h"
#include "engine/base/Log.h"
#include "engine/base/Static.h"
#include "engine/base/Time.h"
#include "engine/value/Convert.h"
#include "engine/value/Json.h"
#include "server/requests/AnswerRows.h"
#include "server/requests/CommandTraits.h"
#include "server/requests/Secrets.h"
#include "server/requests/ServerRequest.h"

#include <algorithm>
#include <stdexcept>
#include <vector>

using namespace engine;

// The answers that came while others were under way, with their revisions: those others may be older.
static Static<std::vector<std::pair<std::int64_t, AnswerRows>>> newest;

// The device may have slept since it asked, and the server has looked at its clock at some moment in between. What the
// game believes stays if it can be true, so that no countdown goes back.
static void setClock(std::int64_t time, double askedAt) {
    constexpr double quick = 2; // seconds
    const double passed = Time::utc() - askedAt;
    if (passed > quick)
        time = std::clamp(std::int64_t(ServerTime::getAccurate()), time, time + std::int64_t(passed));
    ServerTime::set(time);
}

ValueMap ServerAnswer::parse(const std::string &text) {
    std::string error;
    const Value answer = json::decode(text, &error);
    if (!answer.isMap())
        throw std::runtime_error(error.empty() ? "the answer is no map" : error);
    return answer.map();
}

bool ServerAnswer::callsForRepeat(const std::string &text, std::string_view command) {
    return CommandTraits::of(command).needsAnswer && !json::decode(text).isMap();
}

bool ServerAnswer::receive(const ValueMap &answer, double askedAt) {
    if (answer.has("old_version")) {
        ServerRequest::DispatchOldVersion();
        return false;
    }
    if (const Value *until = answer.find("user_banned")) {
        const auto time = convert::parseNumber(convert::toText(*until)).value_or(-1); // for ever
        ServerRequest::DispatchUserBanned(convert::toText(answer["ban_reason"]), convert::toInt32(time));
        return false;
    }
    if (const Value *time = answer.find("time"))
        setClock(convert::toInt64(*time), askedAt);
    return true;
}

void ServerAnswer::apply(const ValueMap &answer, bool waitsForPayout) {
    ValueMap news = answer;
    if (const Value *revision = answer.find("revision")) {
        const std::int64_t age = convert::toInt64(*revision);
        for (const auto &[newerAge, rows] : *newest)
            if (newerAge > age)
                news = rows.part(news).ofOthers;
        if (ServerRequest::HasOthersUnderWay())
            newest->emplace_back(age, AnswerRows(news));
        else
            newest->clear();
    }
    ServerRequest::ProcessResponsesQueue(news, waitsForPayout);
}

void ServerAnswer::logUnreadable(const std::string &why) {
    if (Config::HardwarePlatform() == HardwarePlatform::Editor)
        log::error("Error parsing server response: " + Secrets::blank(why));
    else
        Helpers::Log("Error parsing server response", Helpers::LogServer);
}
