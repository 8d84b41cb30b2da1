/*
 * Tells the game which build and distribution it is, and which server it talks to. The answers
 * come from constants of the build, from one shared state that holds what can be set while the
 * program runs, and from the row of the signed-in player. Without a row, the questions that depend
 * on it fall back to the build's defaults. Settings take effect at the next question, because
 * addresses and the hardware platform are worked out at each call.
 */
#include "core/config/Config.h"

#include "clubs/membership/Alliance.h"
#include "contract/Requests.h"
#include "core/contexts/Game.h"
#include "core/reporting/Logging.h"
#include "data/player/User.h"
#include "engine/base/Static.h"
#include "engine/device/Folder.h"
#include "engine/device/Screen.h"
#include "engine/net/Network.h"
#include "engine/net/WebAddress.h"
#include "engine/value/Convert.h"
#include "engine/value/Enum.h"
#include "engine/value/Json.h"
#include "platform/signin/PublishingEngine.h"
#include "ui/modals/ModalScaleMode.h"

#include <ranges>

using namespace engine;

namespace {

struct State {
    bool batchServerRequests = false;
    // Detected when the state is made; setDistributionPlatform() may replace it later.
    DistributionPlatform distribution = PublishingEngine::DetectDistributionPlatform();
    std::string server;                 // empty: the usual one
    std::optional<ValueMap> userConfig; // read when it is first asked for
    std::map<std::string, std::vector<std::string>> typeAlts;
};
Static<State> state;

// None before the sign-in.
std::shared_ptr<MarrowenRow> myRow() {
    const auto me = Game::Me();
    return me ? me->defaultRow() : nullptr;
}

// The wish in the row counts for developers only. There is a row only if there is a player, so
// testing the row first keeps Game::Me() from being used when it is null.
bool isDeveloperWith(std::string_view wish) {
    const auto row = myRow();
    return row && row->getBool(wish) && Game::Me()->isDev();
}

// A server that was set replaces the scheme, the prefix and the host together, so "staging-" and
// "dev-" have no effect on it.
std::string server(const std::string &prefix = {}) {
    return state->server.empty() ? "https://" + prefix + Config::HostName : state->server;
}

// Gives each class a plain function of the one signature that MakeObject asks for.
template <class T> std::shared_ptr<MarrowenObject> makeObject(const std::string &id, const std::string &type,
                                                              MarrowenAuthority &authority) {
    return std::make_shared<T>(id, type, authority);
}

} // namespace

const ModalScaleMode Config::ModalScalingDefault = ModalScaleMode::ScaleNone;

std::string Config::FullVersion() {
    return std::to_string(Version) + "." + std::to_string(SubVersion) + "." + std::to_string(Build);
}

const std::map<std::string, Config::MakeObject> &Config::MarrowenObjectMap() {
    static const std::map<std::string, MakeObject> classes{{"user", makeObject<User>},
                                                           {"alliance", makeObject<Alliance>}};
    return classes;
}

// Returned by reference, so what a caller changes here is changed for everybody.
std::map<std::string, std::vector<std::string>> &Config::MarrowenTypeAlts() {
    return state->typeAlts;
}

DistributionPlatform Config::DistributionPlatform() {
    return state->distribution;
}

// Within the class the bare name means the method, so the type needs its leading colons.
void Config::setDistributionPlatform(::DistributionPlatform distribution) {
    state->distribution = distribution;
}

HardwarePlatform Config::HardwarePlatform() {
    // Follows from the distribution and not from the device, so setting another distribution
    // changes this answer too.
    return PublishingEngine::DistributionHardwareMap(DistributionPlatform());
}

bool Config::setServer(const std::string &address) {
    // An address that is turned down leaves the server as it was.
    if (!WebAddress::parse(address, {"http", "https"}))
        return false;
    state->server = address.substr(0, address.find_last_not_of('/') + 1);
    return true;
}

std::string Config::ApiEndpoint() {
    return server(Helpers::UrlPrefix()) + ServerPath::commands;
}
std::string Config::AuthEndpoint() {
    return server(Helpers::UrlPrefix()) + ServerPath::signIn;
}
std::string Config::CrossPromotionEndpoint() {
    // Takes no prefix, as ArtFolder() doesn't either: a player moved to staging or development
    // still gets these two from the main host.
    return server() + ServerPath::crossPromotion;
}
std::string Config::ArtFolder() {
    return server() + ServerPath::art;
}

bool Config::BatchServerRequests() {
    return state->batchServerRequests;
}
void Config::setBatchServerRequests(bool batch) {
    state->batchServerRequests = batch;
}

std::string Helpers::UrlPrefix() {
    const auto row = myRow();
    // Staging wins if both columns are set.
    if (row && row->getBool("staging_server"))
        return "staging-";
    return row && row->getBool("dev_server") ? "dev-" : "";
}

bool Helpers::DevMode() {
    return isDeveloperWith("dev_server");
}
bool Helpers::DevChat() {
    return isDeveloperWith("dev_chat");
}

Config::Reliability Helpers::ConnectionReliability() {
    const auto row = myRow();
    if (!row || !row->nativeData().has("connection_speed") || !Game::Me()->isDev())
        return Config::ConnectionReliability; // a missing column would read as 0, the first member
    const auto named = parseEnum<Config::Reliability>(row->getString("connection_speed"));
    // The value must also have a name in the enum; for other texts the build's default holds.
    return named && !enumName(*named).empty() ? *named : Config::ConnectionReliability;
}

bool Helpers::InternetAvailable() {
    return Network::isReachable();
}

bool Helpers::IsBigScreen() {
    const glm::vec2 size = Screen::size();
    const float aspect = size.x / size.y;
    // 2048 by 1536 gives 1.33 and counts as big; 1920 by 1080 gives 1.78 and doesn't, nor does a
    // screen higher than wide. WebGL counts whatever its size.
    return Config::HardwarePlatform() == HardwarePlatform::WebGL || (aspect >= 1 && aspect <= 1.7f);
}

bool Helpers::IsAtLeastVersion(std::string_view version) {
    std::vector<std::int64_t> parts;
    for (const auto part : std::views::split(version, '.')) {
        const auto number = convert::parseInteger(std::string_view(part.begin(), part.end()));
        // One part that isn't a number, as in "1.x", makes the whole answer false.
        if (!number)
            return false;
        parts.push_back(*number);
    }
    // An empty text splits into no parts at all.
    if (parts.empty())
        return false;
    parts.resize(3); // what is missing counts as 0, what follows doesn't count
    // Compares number by number from the left. For build 1.7.1, "1.7" becomes 1, 7, 0 and is
    // reached, while "1.10" isn't, since 10 is more than 7; as texts they would compare the other
    // way.
    return parts <= std::vector<std::int64_t>{Config::Version, Config::SubVersion, Config::Build};
}

std::string_view Helpers::AttributionToken() {
    const bool isAmazon = Config::DistributionPlatform() == DistributionPlatform::AmazonApps;
    // The distributions other than Amazon's share one token.
    return isAmazon ? "pw7amzn2ride" : "pw7mesa4dusk";
}

std::optional<std::string> Helpers::UserConfig(std::string_view key) {
    // The file is read once, at the first question, so later changes to it show after a restart. A
    // file that can't be read counts as an empty map and isn't logged.
    if (!state->userConfig) {
        const auto file = Folder::installation().read("userConfig.json");
        const Value content = json::decode(file.value_or("{}"));
        if (!content.isMap())
            LogError("Invalid userConfig.json file!", LogSystem);
        state->userConfig = content.map();
    }
    const Value value = (*state->userConfig)[key];
    // A value that isn't a text, such as a number, is treated as no answer.
    return value.isText() ? std::optional<std::string>(value.text()) : std::nullopt;
}
