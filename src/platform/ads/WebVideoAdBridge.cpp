/*
 * Sends a view request to the host page as a script call, and turns the page's report into one
 * `PlayVideoResult` for the waiting callback. `init` has to store the account before `PlayVideo`
 * encodes it into the call. A single `pending` slot joins the request with either way of
 * reporting, and both ways search the same table.
 */
#include "platform/ads/WebVideoAdBridge.h"

#include "core/config/Config.h"
#include "engine/services/HostPage.h"
#include "engine/services/Service.h"
#include "engine/value/Json.h"
#include "engine/value/Unicode.h"
#include "engine/value/ValueMap.h"

#include <algorithm>

using namespace engine;
using enum WebVideoAdBridge::PlayVideoResult;

namespace {

struct Report {
    std::string_view text;
    int code;
    WebVideoAdBridge::PlayVideoResult result;
};
constexpr int codeOfStart = 9;
constexpr Report reports[] = {
    {"ad-watched", 1, AD_WATCHED},         {"network-error", 2, NETWORK_ERROR},     {"ad-blocker", 3, AD_BLOCKER},
    {"ad-interrupted", 4, AD_INTERRUPTED}, {"ad-fallback", 6, AD_FALLBACK},         {"cors-error", 7, CORS_ERROR},
    {"no_zoneid", 8, NO_ZONEID},           {"ad-started", codeOfStart, AD_STARTED}, {"sys-closing", 10, SYS_CLOSING},
};

Static<ValueMap> account;
Static<WebVideoAdBridge::Callback> pending;

// Emptying the slot before the call lets the callback start another view, and makes a repeated
// report do nothing. A report that the table lacks, such as code 5, comes in as the end pointer
// and becomes `ADS_UNAVAILABLE`.
void answer(const Report *report) {
    if (const auto callback = std::exchange(*pending, nullptr))
        callback(report == std::end(reports) ? ADS_UNAVAILABLE : report->result);
}

} // namespace

void WebVideoAdBridge::init(int devId, int gameId, int zoneId, bool fallback) {
    *account = ValueMap{{"devId", devId}, {"gameId", gameId}, {"zoneId", zoneId}, {"fallback", fallback}};
}

void WebVideoAdBridge::PlayVideo(Callback callback) {
    if (Config::HardwarePlatform() != HardwarePlatform::WebGL)
        return callback(ADS_UNAVAILABLE);
    *pending = std::move(callback);
    Service<HostPage>::get().run("playVideoAd(" + json::encode(*account) + ")");
}

void WebVideoAdBridge::onPlayVideoResultString(std::string_view result) {
    answer(std::ranges::find(reports, unicode::lowerAscii(unicode::trimmed(result)), &Report::text));
}

void WebVideoAdBridge::VideoCompletedHandler(int code) {
    // A start isn't a result here, so the callback keeps waiting for a later code.
    if (code != codeOfStart)
        answer(std::ranges::find(reports, code, &Report::code));
}
