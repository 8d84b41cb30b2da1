#pragma once

#include "data/MarrowenWrite.h"
#include "platform/PublishingEngine.h"

#include <string>
#include <string_view>
#include <vector>

// The fixed values of this build, and the few that are settled while it starts.
class Config {
public:
    // How good a connection is simulated for developers.
    enum class Reliability { Australia, Slow, Spotty, Perfect };

    static constexpr int Version = 1;
    static constexpr int SubVersion = 7;
    static constexpr int Build = 1;
    static std::string FullVersion(); // such as "1.7.1"

    static constexpr const char *HostName = "play.pellwick.example";
    static constexpr const char *DevChatServer = "wss://dev-chat.pellwick.example/"; // for developers who wish it
    static constexpr const char *AppPackage = "com.pellwickgames.pellwick";

    static PublishingEngine::DistributionPlatform DistributionPlatform();
    static PublishingEngine::HardwarePlatform HardwarePlatform();

    // Composed anew at every call: staff may have been moved to another server.
    static std::string ApiEndpoint();
    static std::string AuthEndpoint();

    // Whether commands that wait together travel as one. Set at the start from a setting.
    static bool BatchServerRequests();
    static void setBatchServerRequests(bool batch);

    // Groups of messages that are printed for a player whose row asks for messages, but not for all of them.
    static inline const std::vector<std::string_view> ActiveLogGroups;

    static MarrowenWrite::CloudSave CloudSave() { return MarrowenWrite::CloudSave::Disabled; }
    // Goes into the digests of the device's files, the same for as long as players have such files.
    static const char *DeviceFileSalt() { return "dusk"; }
};

// Questions about the running game that the player's own row may answer differently.
namespace Helpers {

std::string UrlPrefix(); // of the game server's host: "staging-", "dev-" or nothing
bool DevMode();          // a developer who plays on the development server
bool DevChat();          // a developer who uses the development chat
Config::Reliability ConnectionReliability();

} // namespace Helpers
