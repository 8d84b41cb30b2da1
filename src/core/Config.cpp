/*
 * Answers questions about the build, the platform and the servers. The platform is detected once
 * and kept in a shared state, together with the batching switch. Server addresses, developer modes
 * and the simulated connection are instead read from the signed-in player's row at each call, so
 * they can change while the game runs. Before the sign-in there is no row, and the answers fall
 * back to the ordinary server and a perfect connection.
 */
#include "core/Config.h"

#include "core/Game.h"
#include "data/User.h"
#include "engine/base/Static.h"
#include "engine/value/Enum.h"

using namespace engine;

namespace {

struct State {
    bool batchServerRequests = false;
    PublishingEngine::DistributionPlatform distribution = PublishingEngine::DetectDistributionPlatform();
};
Static<State> state;

// None before the sign-in.
std::shared_ptr<MarrowenRow> myRow() {
    const auto me = Game::Me();
    return me ? me->defaultRow() : nullptr;
}

// The wish in the row isn't enough: the player must also be a developer. A row implies a signed-in
// player, so Me() is asked again without a null check.
bool isDeveloperWith(std::string_view wish) {
    const auto row = myRow();
    return row && row->getBool(wish) && Game::Me()->isDev();
}

} // namespace

std::string Config::FullVersion() {
    return std::to_string(Version) + "." + std::to_string(SubVersion) + "." + std::to_string(Build);
}

PublishingEngine::DistributionPlatform Config::DistributionPlatform() {
    return state->distribution;
}

// Derived from the store, not from the device. Dev leaves the switch and counts as the editor.
PublishingEngine::HardwarePlatform Config::HardwarePlatform() {
    switch (DistributionPlatform()) {
    case PublishingEngine::DistributionPlatform::GooglePlay:
    case PublishingEngine::DistributionPlatform::AmazonApps:
        return PublishingEngine::HardwarePlatform::Android;
    case PublishingEngine::DistributionPlatform::AppleAppStore:
        return PublishingEngine::HardwarePlatform::iOS;
    case PublishingEngine::DistributionPlatform::FacebookCanvas:
        return PublishingEngine::HardwarePlatform::WebGL;
    case PublishingEngine::DistributionPlatform::Dev:
        break;
    }
    return PublishingEngine::HardwarePlatform::Editor;
}

std::string Config::ApiEndpoint() {
    return "https://" + Helpers::UrlPrefix() + HostName + "/index.php";
}
std::string Config::AuthEndpoint() {
    return "https://" + Helpers::UrlPrefix() + HostName + "/authPE.php";
}

bool Config::BatchServerRequests() {
    return state->batchServerRequests;
}
void Config::setBatchServerRequests(bool batch) {
    state->batchServerRequests = batch;
}

// Staging wins when both flags are set. The flags alone decide here, while DevMode also asks for a
// developer; a player can thus be on the "dev-" host with DevMode false.
std::string Helpers::UrlPrefix() {
    const auto row = myRow();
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
    if (!row || !Game::Me()->isDev())
        return Config::Reliability::Perfect;
    // A value that parses but has no name in the enum is treated like a text that doesn't parse:
    // both give Perfect.
    const auto named = parseEnum<Config::Reliability>(row->getString("connection_speed"));
    return named && !enumName(*named).empty() ? *named : Config::Reliability::Perfect;
}
