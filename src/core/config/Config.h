#pragma once

#include "contract/Addresses.h"
#include "core/config/Platforms.h"

#include <map>
#include <memory>
#include <optional>
#include <string>
#include <string_view>
#include <vector>

class MarrowenAuthority;
class MarrowenObject;
enum class ModalScaleMode;

// The fixed values of this build, and the few that are settled while it starts.
class Config {
public:
    // How good a connection is simulated for developers.
    enum class Reliability { Australia, Slow, Spotty, Perfect };
    // What the game can't do without. An authority that is disabled signs nobody in.
    enum class Requirement { Optional, Required };
    enum class AuthorityState { Disabled, Optional, Required };
    // Whether the server keeps a copy of the device's data.
    enum class CloudSaveState { Enabled, Disabled };

    static constexpr int Version = 1;
    static constexpr int SubVersion = 7;
    static constexpr int Build = 1;
    static std::string FullVersion(); // such as "1.7.1"

    static constexpr const char *AppName = "Pellwick";
    static constexpr const char *HostName = Addresses::GameServer;
    static constexpr const char *ContentServer = "https://content.pellwick.example/";
    static constexpr const char *DevChatServer = "wss://dev-chat.pellwick.example/"; // for developers who wish it
    static constexpr const char *AppPackage = "com.pellwickgames.pellwick";
    static constexpr const char *ProductKey = "pellwick";   // among the maker's games
    static constexpr const char *AppStoreId = "1600000000"; // in Apple's store

    static constexpr auto ServerAuthorityState = AuthorityState::Required;
    static constexpr auto DeviceAuthorityState = AuthorityState::Disabled;
    static constexpr auto InternetRequirement = Requirement::Required;
    static constexpr bool DevMode = false;
    static constexpr Reliability ConnectionReliability = Reliability::Perfect; // unless a developer wishes another

    static const ModalScaleMode ModalScalingDefault;
    // Whether a receiver of bound data may name a key of its own instead of going by its object's name.
    static constexpr bool SimplifiedTieInReceivers = false;

    // The types of data objects that have a class of their own, and what makes one.
    using MakeObject = std::shared_ptr<MarrowenObject> (*)(const std::string &id, const std::string &type,
                                                           MarrowenAuthority &authority);
    static const std::map<std::string, MakeObject> &MarrowenObjectMap();
    // By game table, the columns by which `TypeTable::alt` finds a row. No table has any so far.
    static std::map<std::string, std::vector<std::string>> &MarrowenTypeAlts();

    static ::DistributionPlatform DistributionPlatform();
    // Plays the game as that distribution has it, whatever it runs on.
    static void setDistributionPlatform(::DistributionPlatform distribution);
    static ::HardwarePlatform HardwarePlatform();

    // Another game server than the usual one, such as "http://localhost:8080". False when that is no address.
    static bool setServer(const std::string &address);
    // Composed anew at every call: staff may have been moved to another server.
    static std::string ApiEndpoint();
    static std::string AuthEndpoint();
    static std::string CrossPromotionEndpoint(); // lists the maker's other games
    static std::string ArtFolder();              // the address of the pictures that the server has for everybody

    // Whether commands that wait together travel as one. Set at the start from a setting.
    static bool BatchServerRequests();
    static void setBatchServerRequests(bool batch);

    // Groups of messages that are printed for a player whose row asks for messages, but not for all of them.
    static inline const std::vector<std::string_view> ActiveLogGroups;

    static CloudSaveState CloudSave() { return CloudSaveState::Disabled; }
    // Goes into the digests of the device's files, the same for as long as players have such files.
    static const char *DeviceFileSalt() { return "dusk"; }
    // Go into the name by which the game server knows a device. With others, every player would have to start anew.
    static constexpr const char *DeviceIdentitySalts[] = {"saddle7bag", "mesa"};

    // What the game would like to know from the social network, and to write there.
    static inline const std::vector<std::string> FacebookScopeRead{"public_profile", "email"};
    static inline const std::vector<std::string> FacebookScopeWrite;
};

// Questions about the running game that the player's own row may answer differently.
namespace Helpers {

std::string UrlPrefix(); // of the game server's host: "staging-", "dev-" or nothing
bool DevMode();          // a developer who plays on the development server
bool DevChat();          // a developer who uses the development chat
Config::Reliability ConnectionReliability();

bool InternetAvailable();
bool IsBigScreen(); // dialogs may be smaller there
// Whether this build is that version, such as "1.7", or a later one.
bool IsAtLeastVersion(std::string_view version);
inline std::string Version() {
    return Config::FullVersion();
}
std::string_view AttributionToken(); // of this distribution, for the service that tells where players come from
// A text of the file "userConfig.json" beside the program, with which a developer changes this copy of the game.
std::optional<std::string> UserConfig(std::string_view key);

} // namespace Helpers
